using Velmoor.Engine.Ui;
using Velmoor.Game.Clock;
using Velmoor.Game.Clock.Records;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Shop.Views;

/// <summary>The shop: three pages behind tabs, with a dot on each that has something to collect.</summary>
public sealed class ShopView : PopUpView, IUIBackNavigationGuard
{
    public const string ChestsTarget = "Chests";
    public const string SkillsTarget = "Skills";
    public const string GemsTarget = "Gems";
    public const string GoldTarget = "Gold";
    public const string BackRoomTarget = "BackRoom";

    /// <summary>From here on its free things are marked. Before, two lessons lead to the shop, and each should take a moment.</summary>
    public const int MissionOfFreeThings = 8;

    private bool _areBadgesDirty;

    public enum ShopPageId
    {
        SpecialBundle = 0,
        Chest = 1,
        Currency = 2,
    }

    public required TabBar Tabs { get; init; }
    public required ShopLesson Lesson { get; init; }
    public required List<ScrollTarget> ScrollTargets { get; init; }
    public ShopPageId DefaultShopPage { get; set; } = ShopPageId.Chest;

    public static bool MarksFreeThings => MainMissionSaveData.CurrentMissionId >= MissionOfFreeThings;

    protected override void OnActivated()
    {
        base.OnActivated();
        GameTimerManager.OnTicked += RequestBadgeRefresh;
        GameTimerManager.OnApplicationResumed += RequestBadgeRefresh;
        GameTimerSaveData.OnGameTimerSaveDataChanged += RequestBadgeRefresh;
        RequestBadgeRefresh();
    }

    protected override void OnLateFrameUpdate()
    {
        if (!_areBadgesDirty)
            return;

        _areBadgesDirty = false;
        for (var i = 0; i < Tabs.Pages.Count; i++)
            Tabs.MarkNew(i, MarksFreeThings && HasClaimableReward(Tabs.Pages[i]));
    }

    protected override void OnDeactivated()
    {
        GameTimerManager.OnTicked -= RequestBadgeRefresh;
        GameTimerManager.OnApplicationResumed -= RequestBadgeRefresh;
        GameTimerSaveData.OnGameTimerSaveDataChanged -= RequestBadgeRefresh;
        base.OnDeactivated();
    }

    /// <summary>Opens the shop, or turns the open one to a place.</summary>
    public static ShopView? Open(string scrollTargetId = "")
    {
        var shop = UIController.GetShowingUI(nameof(ShopView))?.Get<ShopView>();
        if (shop is null)
        {
            shop = UIController.PopupUI(Template.Named(nameof(ShopView)), UILayers.Screens)?.Get<ShopView>();
            shop?.Tabs.Choose((int)shop.DefaultShopPage);
            shop?.Lesson.Begin();
        }

        if (!string.IsNullOrWhiteSpace(scrollTargetId) && shop is { Lesson.IsLeading: false })
            shop.JumpToScrollTarget(scrollTargetId);
        return shop;
    }

    public bool CanCloseWithBackNavigation() => Lesson.AllowsClosing;

    public override void CloseView()
    {
        if (CanCloseWithBackNavigation())
            base.CloseView();
    }

    public void JumpToScrollTarget(string targetId)
    {
        if (ScrollTargets.Find(entry => entry.Id.Equals(targetId, StringComparison.OrdinalIgnoreCase)) is not { } target)
        {
            Log.Warning($"[ShopView] Scroll target '{targetId}' is not configured.");
            return;
        }

        Tabs.Choose((int)target.Page);
        target.Target.FindInParents<ShopHeaderScrollRect>()!.ScrollTo(target.Target, target.TopSafeMargin);
    }

    /// <summary>What lies in a hidden section doesn't count; that the page itself is hidden does not matter.</summary>
    private static bool HasClaimableReward(SceneObject thing)
    {
        if (thing.Find<ShopMenuController>() is { IsProgressionUnlocked: false })
            return false;
        if (thing.Find<IShopClaimableReward>() is { HasClaimableReward: true })
            return true;
        foreach (var child in thing.Children)
        {
            if (child.Active && HasClaimableReward(child))
                return true;
        }

        return false;
    }

    private void RequestBadgeRefresh() => _areBadgesDirty = true;

    [Template(nameof(ShopView))]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "Shop/Title", isFull: true);
        var tabs = window.Tabs("Pages", "Shop/Specials", "Shop/Chests", "Shop/Purse");
        var pages = new ShopPages(window);
        tabs.Pages = [pages.AddSpecials(), pages.AddChests(), pages.AddPurse()];
        tabs.Pages.ForEach(static page => page.Active = false); // each wakes when it is first chosen
        var lesson = root.Add(new ShopLesson { CloseButton = window.Close, Chests = pages.TutorialChests });
        window.AsPopup(new ShopView { Tabs = tabs, Lesson = lesson, ScrollTargets = pages.ScrollTargets, CleanupPolicyOnClose = UICleanupPolicy.Heavy });
    }

    /// <summary>A place that buttons and lessons can open the shop at.</summary>
    public sealed record ScrollTarget(string Id, ShopPageId Page, Box Target, float TopSafeMargin = 18f);
}
