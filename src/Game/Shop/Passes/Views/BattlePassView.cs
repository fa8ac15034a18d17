/*
 * Runs the pass screen: tabs on top, and below them pages that slide sideways inside a masked
 * strip. A tab choice reaches SelectPassPage, which either places the pages at once or starts a
 * tween that calls PlacePages each step. Tabs and PassPanels are matched by index, so both must
 * keep the same order. While active, the view listens to the availability, reward and month
 * events, to hide tabs, move off a disabled pass and renew the claim marks. _shownIndex holds the
 * current position and is what an interrupted slide continues from.
 */
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;
using Velmoor.Game.Clock;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Shop.Passes.Views;

/// <summary>The passes side by side, a page each. One that is switched off has no tab, and with the last one the screen goes.</summary>
public sealed class BattlePassView : PopUpView
{
    private const float PageGap = 60f;

    private Tween? _slide;
    /// <summary>
    /// A negative value means that no position is worth sliding from, so the next choice places its
    /// page at once.
    /// </summary>
    private float _shownIndex = -1f; // between two pages while they slide

    /// <summary>
    /// ThreadStatic gives each thread its own list of listeners; one added on another thread is not
    /// called when the view closes.
    /// </summary>
    [field: ThreadStatic]
    public static event Action? OnViewClosed;

    public required TabBar PassPageButtons { get; init; }
    public required List<BattlePassPanelBinding> PassPanels { get; init; }
    public float PassPageSlideDuration { get; set; } = 0.25f;

    protected override bool UsePopupOpenBounce => true;

    /// <summary>
    /// These events are static and outlive the view, so each handler added here needs its match in
    /// OnDeactivated, or a closed view would still be called.
    /// </summary>
    protected override void OnActivated()
    {
        base.OnActivated();
        BattlePassFeatureGate.OnAvailabilityChanged += FollowSwitches;
        BattlePassRewards.OnBattlepassTierUnlocked += RefreshPassPageNotifications;
        BattlePassRewards.OnBattlepassRewardClaimed += RefreshPassPageNotifications;
        RoutineManager.OnMonthPassed += RefreshPassPageNotifications;
    }

    protected override void OnStarted()
    {
        base.OnStarted();
        EnsureSelectedPassEnabled();
    }

    protected override void OnDeactivated()
    {
        base.OnDeactivated();
        BattlePassFeatureGate.OnAvailabilityChanged -= FollowSwitches;
        BattlePassRewards.OnBattlepassTierUnlocked -= RefreshPassPageNotifications;
        BattlePassRewards.OnBattlepassRewardClaimed -= RefreshPassPageNotifications;
        RoutineManager.OnMonthPassed -= RefreshPassPageNotifications;
        OnViewClosed?.Invoke();
    }

    public static void Open(string passKey)
    {
        // A screen that is already open is left as it is, even when another pass is asked for.
        if (UIController.IsShowing(nameof(BattlePassView)))
            return;

        var view = UIController.PopupUI(Template.Named(nameof(BattlePassView)), UILayers.Screens)?.Get<BattlePassView>();
        view?.PassPageButtons.Choose(view.PassPanels.FindIndex(page => page.PassKey == passKey));
    }

    public string GetSelectedPassKey() => PassPanels[PassPageButtons.Chosen].PassKey;

    private static bool IsOn(BattlePassPanelBinding page) => BattlePassManager.IsPassAvailable(page.PassKey);

    /// <summary>
    /// The flag is not needed: the pages are checked one by one anyway.
    /// </summary>
    private void FollowSwitches(bool isAnyOn) => EnsureSelectedPassEnabled();

    private void EnsureSelectedPassEnabled()
    {
        // This comes first because the steps below need at least one enabled page: without it the
        // last FindIndex would give -1.
        if (!PassPanels.Exists(IsOn))
        {
            UIController.CloseUIImmediately(Object);
            return;
        }

        foreach (var (index, page) in PassPanels.Index())
            PassPageButtons.Object.Children[index].Active = IsOn(page);
        RefreshPassPageNotifications();
        // A selected pass that is still on keeps its page, so the player is not moved when some
        // other pass is switched.
        if (IsOn(PassPanels[PassPageButtons.Chosen]))
            return;

        _shownIndex = -1f; // nothing slides by that is switched off
        PassPageButtons.Choose(PassPanels.FindIndex(IsOn));
    }

    private void RefreshPassPageNotifications()
    {
        foreach (var (index, page) in PassPanels.Index())
            PassPageButtons.MarkNew(index, BattlePassManager.HasClaimableReward(page.PassKey));
    }

    private void SelectPassPage(int pageIndex)
    {
        // The old slide has to stop first, or two tweens would write the page positions in turn.
        _slide?.Kill();
        if (_shownIndex < 0f || PassPageSlideDuration <= 0f)
            PlacePages(pageIndex);
        else
            SlidePassPanels(_shownIndex, pageIndex);
    }

    /// <summary>
    /// Starts from wherever the pages are, so a tap in mid-slide goes on from, say, 0.4 to 2
    /// without a jump. The last step passes the whole index itself rather than a Lerp result,
    /// because PlacePages compares it exactly. The easing is Linear since SmoothStep already shapes
    /// the movement.
    /// </summary>
    private void SlidePassPanels(float from, int to) =>
        _slide = new Tween(PassPageSlideDuration, t => PlacePages(t >= 1f ? to : float.Lerp(from, to, Curves.SmoothStep(t))))
            .With(Ease.Linear).Unscaled().On(this);

    /// <summary>The long lists show only on the page that has come to rest.</summary>
    private void PlacePages(float shownIndex)
    {
        _shownIndex = shownIndex;
        for (var i = 0; i < PassPanels.Count; i++)
        {
            var (page, box) = (PassPanels[i], Box.Of(PassPanels[i].Object));
            // The exact comparison holds at rest; at any fraction between two pages no list is
            // active.
            page.TierList.Content!.Object.Active = i == shownIndex;
            // A page a whole step or more away is off the strip and is switched off.
            page.Object.Active = MathF.Abs(i - shownIndex) < 1f && BattlePassFeatureGate.IsEnabledForPass(page.PassKey);
            // With a width of 1000 and shownIndex 0.25, a step is 1060: page 0 stands at -265 and
            // page 1 at 795, while page 2 is 1.75 steps away and inactive.
            box.AnchoredPosition = new Vector2((i - shownIndex) * (Box.Of(page.Object.Parent!).Width + PageGap), 0f);
        }
    }

    [Template(nameof(BattlePassView))]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "Passes/Title", isFull: true);
        // The captions must follow the order of PassPanels below, since a tab's index picks the
        // page.
        var tabs = window.Tabs("Passes", "Passes/Moon", "Passes/Whatsits", "Passes/Scrolls");
        var strip = window.Object.AddChild("Pages", new Box()).Flexible(1f, 1f).Object;
        // Clips the pages while they slide past the edges of the strip.
        strip.Add(new Mask());
        var view = window.AsPopup(new BattlePassView
        {
            PassPageButtons = tabs,
            PassPanels =
            [
                BattlePassPanelBinding.Add(strip, BattlePassManager.DefaultPassKey, Frame(0x8F7BE0, 0x4B3A9C, 0x2E2466)),
                BattlePassPanelBinding.Add(strip, BattlePassManager.UniversalMaterialPassKey, Frame(0x8FDCCB, 0x3A9C94, 0x235E5C)),
                BattlePassPanelBinding.Add(strip, BattlePassManager.UpgradeMaterialPassKey, Palette.Frame),
            ],
        });
        tabs.OnChosen.Wire(view.SelectPassPage);

        static PanelLook Frame(uint top, uint bottom, uint edge) => new(top, bottom, edge) { Radius = 39f, EdgeWidth = 6f };
    }
}
