/*
 * Drives one pass button of the HUD, for the main pass or for the resource passes as IsMainPass
 * tells. ShownPassKey works out the pass anew on each use, so CanShow, SetView and Open follow the
 * current availability without a stored key. While active, the button redraws when a view closes,
 * the switches change or the month passes, and each tick renews only the time. Add builds the tile
 * and wires its click to Open.
 */
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Ui;
using Velmoor.Game.Clock;
using Velmoor.Game.Hud;
using Velmoor.Game.Hud.Badges;
using Velmoor.Game.Missions.Dailies;
using Velmoor.Game.Startup;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Shop.Passes.Views;

/// <summary>
/// Leads from the HUD to the main pass, or to the first resource pass that is on. It shows what the pass features, how long
/// the month lasts, and a dot while a reward waits.
/// </summary>
public sealed class BattlePassButton : Component
{
    public required bool IsMainPass { get; init; }
    public required MissionLockedMenuButton Button { get; init; }
    public required SceneObject Notification { get; init; }
    public required Label MonthlyTimeLeftText { get; init; }

    /// <summary>The HUD hides it without a pass to show.</summary>
    public bool CanShow => ShownPassKey is { } passKey && BattlePassManager.GetFeaturedRewardSprite(passKey) is not null;

    /// <summary>
    /// Null if no fitting pass is available. The main button does not fall back to a resource pass.
    /// </summary>
    private string? ShownPassKey => !IsMainPass ? BattlePassManager.GetFirstAvailableResourcePassKey()
        : BattlePassManager.IsPassAvailable(BattlePassManager.DefaultPassKey) ? BattlePassManager.DefaultPassKey
        : null;

    protected override void OnActivated()
    {
        // These events are static and outlive the button, so each handler added here must also be
        // removed in OnDeactivated.
        DailyMissionView.OnViewClosed += SetView;
        BattlePassView.OnViewClosed += SetView;
        BattlePassFeatureGate.OnAvailabilityChanged += FollowSwitches;
        RoutineManager.OnMonthPassed += SetView;
        GameTimerManager.OnTicked += ShowTimeLeft;
        // Changes made while the button was inactive were not heard, so it draws once now.
        SetView();
    }

    protected override void OnDeactivated()
    {
        DailyMissionView.OnViewClosed -= SetView;
        BattlePassView.OnViewClosed -= SetView;
        BattlePassFeatureGate.OnAvailabilityChanged -= FollowSwitches;
        RoutineManager.OnMonthPassed -= SetView;
        GameTimerManager.OnTicked -= ShowTimeLeft;
    }

    public void SetView()
    {
        // Without a loaded save or a pass the old look stays; hiding the button is left to the
        // HUD.
        if (!GameManager.HasCompletedSaveLoad || ShownPassKey is not { } passKey)
            return;

        ShowTimeLeft();
        Button.Icon.Sprite = BattlePassManager.GetFeaturedRewardSprite(passKey) ?? Sprite.None;
        // The resource button's dot also stands for the upgrade material pass, even while it shows
        // another one.
        Notification.Active = BattlePassManager.HasClaimableReward(passKey)
            || (!IsMainPass && BattlePassManager.HasClaimableReward(BattlePassManager.UpgradeMaterialPassKey));
    }

    internal static BattlePassButton Add(SceneObject parent, bool isMainPass)
    {
        var tile = isMainPass
            ? MissionLockedMenuButton.Add(parent, "MainPass", "Passes/Button_Main", "BattlePass", 0x7A62D6)
            : MissionLockedMenuButton.Add(parent, "ResourcePass", "Passes/Button_Resources", "BattlePass", 0x3AA89E);
        tile.Object.Active = false; // until its mission: once awake it makes the season's first record
        tile.Icon.Sized(84f, 84f).At(Spot.Top, 0f, -15f);
        // The tag lies over the tile's corner and lets the pointer through, so it does not block
        // the click.
        var tag = tile.Object.AddChild("TitleBG", new Panel { Look = Palette.Chip with { Radius = 16f, EdgeWidth = 3f }, CatchesPointer = false })
            .Sized(84f, 36f).At(Spot.TopLeft, -9f, 9f);
        var style = Letters.Caption with { Size = Letters.Smallest, Wrap = false };
        var button = tile.Object.Add(new BattlePassButton
        {
            IsMainPass = isMainPass,
            Button = tile,
            Notification = MenuBadges.AddDot(tile.Object),
            MonthlyTimeLeftText = Kit.Label(tag.Object, "TimeLeft", "", style, Palette.Gold),
        });
        tile.OnClick.Wire(button.Open);
        return button;
    }

    /// <summary>
    /// The flag is not needed, since SetView looks up the pass again.
    /// </summary>
    private void FollowSwitches(bool isAnyOn) => SetView();

    /// <summary>The tag has room for the largest unit.</summary>
    private void ShowTimeLeft() =>
        MonthlyTimeLeftText.Text = "<sprite name=\"TimerIcon\">"
            + GameTimeUtlity.SecondToTimeSpanString(BattlePassManager.GetSecondsToNextMonth()).Split(' ')[0];

    private void Open()
    {
        // Looked up at the click, so nothing opens if the pass became unavailable after the last
        // redraw.
        if (ShownPassKey is { } passKey)
            BattlePassView.Open(passKey);
    }
}
