using Velmoor.Engine.Ui;
using Velmoor.Game.Clock;
using Velmoor.Game.Levels;
using Velmoor.Game.Shop.Shows;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Items.Trade.Views;

/// <summary>The trade board of the present area, with its offers on one tab and its requests on the other.</summary>
public sealed class AuctionHouseView : PopUpView
{
    public const string PurchaseConfirmationPopupPath = "AuctionSystem_ConfirmUIBase";
    public const int PurchaseConfirmationPopupLayer = 11;

    private const float RefreshGapSeconds = 0.1f;

    private double _lastRefreshTriggeredTime = double.MinValue;

    public bool ShowRequestHouse { get; private set; }
    public required Pane Panels { get; init; }
    public required Label EmptyNote { get; init; }
    public required Label JoinDateText { get; init; }
    public required Label EndDateText { get; init; }

    protected override bool UsePopupOpenBounce => true;

    protected override void OnActivated()
    {
        base.OnActivated();
        GameTimerManager.OnTicked += Tick;
        AuctionHouseManager.OnAuctionHouseRefreshed += RefreshView;
        RefreshView();
        Tick();
    }

    protected override void OnDeactivated()
    {
        base.OnDeactivated();
        GameTimerManager.OnTicked -= Tick;
        AuctionHouseManager.OnAuctionHouseRefreshed -= RefreshView;
    }

    public static string GetCurrentAreaKey() => LevelManager.Instance?.CurrentAreaData?.Key ?? LevelManager.FirstPlayableAreaKey;

    public void RefreshView()
    {
        var house = AuctionHouseManager.GetOrCreateHouse(GetCurrentAreaKey(), ShowRequestHouse);
        var refreshedAt = GameTimerManager.GetTimeInDateTimeFormat(house.LastRefreshTime);
        JoinDateText.Text = Translate.T(ShowRequestHouse ? "Trade/RequestsRefreshed" : "Trade/OffersRefreshed", refreshedAt);

        Panels.Object.DestroyChildren();
        var items = AuctionHouseManager.GetHouseItems(house.KEY);
        EmptyNote.Text = items.Count == 0 ? Translate.T("Trade/Empty") : "";
        foreach (var item in items)
        {
            if (item.GetOfferData() is { } row)
                AuctionPanel.Add(Panels, new Deal(row, item), this);
        }
    }

    public void ShowPurchaseConfirmation(AuctionPanel panel) => UIController
        .PopupUI(Template.Named(PurchaseConfirmationPopupPath), PurchaseConfirmationPopupLayer)
        ?.Get<AuctionPurchaseConfirmationView>().SetView(panel.Deal);

    public void HandleRefreshVideoCompleted()
    {
        if (Time.UnscaledNow - _lastRefreshTriggeredTime < RefreshGapSeconds)
            return;

        _lastRefreshTriggeredTime = Time.UnscaledNow;
        AuctionHouseManager.RefreshAuctionHouse(GetCurrentAreaKey(), ShowRequestHouse);
        HintViewManager.PlayMessage("RequestRefreshed");
    }

    private void ShowTab(int tab)
    {
        ShowRequestHouse = tab == 1;
        RefreshView();
        Tick();
    }

    private void Tick()
    {
        var timeLeft = GameTimeUtlity.SecondToTimeSpanString(GameTimerManager.SecondsToNextDay());
        EndDateText.Text = Translate.T(ShowRequestHouse ? "Request_RefreshTime" : "Trade/NewItemsIn", timeLeft);
    }

    [Template(nameof(AuctionHouseView))]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "Trade/Title", isFull: true, isBroad: true);
        var tabs = window.Tabs("Boards", "Trade/Offers", "Trade/Requests");
        window.Text("Trade/Ranks", style: Letters.Small with { Align = Letters.Centered.Align }, color: Palette.FadedInk);
        var list = window.Scroll("Panels");
        var times = window.Column("Times", spacing: 0f);
        var next = times.Text("", "Next", Letters.Centered with { Weight = 900 });
        var last = times.Row("Last", spacing: 9f);
        var small = Letters.Small with { Wrap = false };
        var view = window.AsPopup(new AuctionHouseView
        {
            Panels = list.Grid("Cards", leastWidth: 850f),
            EmptyNote = list.Note,
            EndDateText = next,
            JoinDateText = last.Text("", "At", small, Palette.FadedInk),
        });
        last.Text("Trade/Zone", style: small, color: Palette.FadedInk);
        tabs.OnChosen.Wire(view.ShowTab);

        var foot = window.Row("Refresh");
        var words = foot.Column("Words", spacing: 0f, Spot.Left);
        words.Box.FlexibleWidth = 1f;
        words.Heading("Trade/Refresh");
        var refresh = RewardVideoHandlerWithAdsOrCurrency.Add(foot, "BoardRefresh_Show", "BoardRefresh_Gems", CurrencyType.Gem, cost: 20, step: 10);
        refresh.CounterText = words.Text("", "UsesLeft", Letters.Small, Palette.FadedInk);
        refresh.OnPurchaseCompleted.Wire(view.HandleRefreshVideoCompleted);
    }
}
