using Velmoor.Engine.Ui;
using Velmoor.Game.Clock;
using Velmoor.Game.Hud;
using Velmoor.Game.Hud.Badges;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Shop.Offers.Views;

/// <summary>Keeps an active offer within reach on the HUD, and counts its time down.</summary>
public sealed class PopupBundleButton : PopUpUIHandler
{
    public required PopupBundleData Bundle { get; init; }

    /// <summary>Says the time left, or what kind of offer it is where that has no end.</summary>
    public required Label TimerLabel { get; init; }

    protected override void OnCreated() => PopupBundleManager.Instance?.Active.RegisterButton(this);

    protected override void OnActivated() => GameTimerManager.OnTicked += RefreshButton;

    protected override void OnDeactivated() => GameTimerManager.OnTicked -= RefreshButton;

    protected override void OnTeardown()
    {
        base.OnTeardown();
        PopupBundleManager.Instance?.Active.UnregisterButton(this);
    }

    public void RefreshButton()
    {
        var start = PopupBundleManager.ResolveSaveData(Bundle)?.GetMenuButtonStartTime() ?? 0;
        var timer = Bundle.MenuButtonTimer;
        Object.Active = PopupBundleManager.IsBundleActive(Bundle) && timer?.HasPassed(start) != true;
        if (timer is not null)
            TimerLabel.Text = GameTimeUtlity.SecondToTimeSpanString(timer.GetRemainingTime(start)).TrimEnd();
    }

    /// <summary>A press goes through the manager, which opens no second popup and tells the first its offer.</summary>
    public override void OpenPopUpView() => PopupBundleManager.Instance?.OpenBundlePopupForButton(Bundle.Key);

    internal static PopupBundleButton Add(SceneObject parent, PopupBundleData data)
    {
        var isFree = data.Product.TryGetPrice(out _, out var price) && price == 0;
        var (word, color) = data.MenuButtonStyle == PopupBundleMenuButtonStyle.ChapterBundle ? ("Offers/Button_Parcel", 0x2FB0A6u)
            : isFree ? ("Offers/Button_Gift", 0x5FBF45u)
            : ("Offers/Button_Offer", 0x9563E6u);
        var icon = PopupBundleContentBinder.ResolveBundleContentIcon(data);
        var tile = MissionLockedMenuButton.Add(parent, "PopupBundleButton_" + data.Key, data.MenuButtonTimer is null ? word : "", icon, color);
        tile.Icon.Sized(108f, 108f).At(Spot.Top, 0f, 3f);
        return tile.Object.Add(new PopupBundleButton
        {
            Bundle = data,
            TimerLabel = tile.Caption,
            PopupPath = data.PopupViewPath,
            Index = data.PopupViewLayer,
            FadeOtherUIs = data.FadeOtherUIs,
        });
    }
}
