using Velmoor.Engine.Storage;
using Velmoor.Engine.Ui;
using Velmoor.Game.Attacks.Feel;
using Velmoor.Game.Data;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Startup.Accounts;
using Velmoor.Game.Startup.Profile;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Startup.Settings;

/// <summary>The settings: what belongs to this device, the player's name and account, and the way home.</summary>
public sealed class SettingView : PopUpView
{
    private const string CameraShakePreferenceKey = "CameraShakeEnabled";
    private const int TownAreaID = 0;

    public required Switch CameraShake { get; init; }
    public required Switch Haptics { get; init; }
    public required Switch HighFrameRate { get; init; }

    protected override void OnActivated()
    {
        base.OnActivated();
        CameraShake.SetQuietly(IsCameraShakeEnabled());
        Haptics.SetQuietly(HapticPreference.AreHapticsEnabled());
        HighFrameRate.SetQuietly(Time.TargetFrameRate == FpsPreference.Fps60);
    }

    public static void Open() => UIController.PopupUI(Template.Named("SettingView"), UILayers.Prompts);

    public static bool IsCameraShakeEnabled() => Preferences.GetInt(CameraShakePreferenceKey) == 1;

    public static void SetCameraShakeEnabled(bool enabled)
    {
        Preferences.SetInt(CameraShakePreferenceKey, enabled ? 1 : 0);
        Preferences.Save();
        ApplySavedCameraShakePreference();
    }

    public static void ApplySavedCameraShakePreference() => CombatFeelSettings.Enabled = IsCameraShakeEnabled();

    /// <returns>False when the player has chosen already.</returns>
    public static bool ApplyAutomaticCameraShakePreferenceIfUnset(bool enabled)
    {
        if (Preferences.Has(CameraShakePreferenceKey))
            return false;
        SetCameraShakeEnabled(enabled);
        return true;
    }

    /// <summary>It has no button: a player could claim every reward of the passes again.</summary>
    public void ResetAccount()
    {
        CloseView();
        AccountTools.ResetAccount();
    }

    private void SetFrameRate(bool isHigh) => FpsPreference.SetPreferredFps(isHigh ? FpsPreference.Fps60 : FpsPreference.Fps30);

    private void OpenAccount() => UIController.PopupUI(Template.Named("AccountBind"), UILayers.Splash, fadeOtherUIs: true);

    private void ReturnToTown()
    {
        LevelManager.Instance?.BuildArea(GameDataManager.Instance.GetGameDataWithID<AreaData>(TownAreaID));
        CloseView();
    }

    [Template("SettingView")]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "Settings/Title");
        var player = window.ListRow("Player", "Hero", "");
        PlayerNameText.Show(player.Title);
        var rename = player.Button("Rename", "", Meaning.Plain, icon: "Edit").Sized(108f, 99f);
        AudioController.Add(window.Panel("Audio"));

        var device = window.Panel("Device");
        var view = window.AsPopup(new SettingView
        {
            HighFrameRate = device.Switch("FrameRate", "Settings/FrameRate"),
            CameraShake = device.Switch("CameraShake", "Settings/CameraShake"),
            Haptics = device.Switch("Haptics", "Settings/Haptics"),
        });
        view.HighFrameRate.OnChanged.Wire(view.SetFrameRate);
        view.CameraShake.OnChanged.Wire(SetCameraShakeEnabled);
        view.Haptics.OnChanged.Wire(HapticPreference.SetHapticsEnabled);
        rename.OnClick.Wire(NameChangeView.Open);

        var ways = window.Row("Ways");
        ways.Button("Account", "Account/Title", Meaning.Plain, icon: "Account").OnClick.Wire(view.OpenAccount);
        ways.Button("ReturnToTown", "Settings/ReturnToTown", Meaning.Go, icon: "Home").OnClick.Wire(view.ReturnToTown);
        window.Button("Community", "Settings/Community", Meaning.Magic, icon: "Chat").Object.Add<DiscordButton>();
        DeleteAccount.Add(window);
    }
}
