using System.Collections.Immutable;
using Velmoor.Engine.Ui;
using Velmoor.Game.Items.Cards;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Items.Trade.Views;

/// <summary>One offer or request on a board.</summary>
public sealed class AuctionPanel : Component
{
    private const float CardSide = 174f;

    private static readonly ImmutableArray<string> Ranks = ["B", "A", "S", "S+"];

    public required Deal Deal { get; init; }
    public required AuctionHouseView Board { get; init; }
    public required ItemCardReference CostCard { get; init; }
    public required KitButton PurchaseButton { get; init; }
    public required SceneObject CompleteMask { get; init; }

    public bool IsOfferUnavailable => !Deal.IsOpen;

    protected override void OnActivated()
    {
        CurrencySaveData.OnAmountChanged += RefreshView;
        RawItemSaveData.OnSaveDataChanged += RefreshView;
        ItemSystem.OnEquipmentCollectionChanged += RefreshView;
        RefreshView();
    }

    protected override void OnDeactivated()
    {
        CurrencySaveData.OnAmountChanged -= RefreshView;
        RawItemSaveData.OnSaveDataChanged -= RefreshView;
        ItemSystem.OnEquipmentCollectionChanged -= RefreshView;
    }

    public void RefreshView()
    {
        var (isOpen, owned, cost) = (Deal.IsOpen, Deal.Owned, Deal.Row.CostAmount);
        CompleteMask.Active = !isOpen;
        PurchaseButton.Object.Active = isOpen;
        PurchaseButton.Panel.Look = owned >= cost ? Palette.Of(Meaning.Go) : Palette.Unusable;
        CostCard.SetAmountText(isOpen ? ItemCardReference.OwnedOfNeeded(owned, cost, isShort: owned < cost) : "");
        if (Deal.Record.Purchased)
            CostCard.Card.ShowEmpty();
    }

    public void OpenPurchaseConfirmation()
    {
        if (Deal.IsOpen && Deal.CheckCost())
            Board.ShowPurchaseConfirmation(this);
    }

    internal static void ShowResult(ItemCardReference card, GetItem result)
    {
        card.Show(result);
        if (result.value < 2)
            card.SetAmountText("");
    }

    internal static void Add(Pane list, Deal deal, AuctionHouseView board)
    {
        var isRequest = deal.Row.IsRequest();
        var paper = list.Panel($"Slot{deal.Record.SlotIndex}", deal.Row.MustShow ? Palette.MarkedPanel : null);
        var head = paper.Row("Head");
        AddRank(head, deal.Row.Ranking);
        head.Heading($"RequestNames/{(isRequest ? "RequestName" : "AuctionName")}_{deal.Record.TitleKey}", "Name").Flexible(width: 1f);

        var line = paper.Row("Line");
        var cost = line.ItemCard("Cost", CardSide);
        cost.Show(deal.Cost);
        line.Icon("UpgradeArrow", 60f, "Arrow");
        ShowResult(line.ItemCard("Result", CardSide), deal.Result);
        line.Text(ItemLook.Of(deal.Result).NameWithWarning, "ResultName", Letters.Small with { Weight = 900 }).Flexible(width: 1f);
        var trade = Kit.Button(line.Object, "Trade", isRequest ? "Trade/Deliver" : "Trade/Swap", Meaning.Go).Sized(216f, 108f);
        var done = AddStamp(line, deal.Record.Purchased);

        var panel = new AuctionPanel { Deal = deal, Board = board, CostCard = cost, PurchaseButton = trade, CompleteMask = done };
        trade.OnClick.Wire(paper.Object.Add(panel).OpenPurchaseConfirmation);
    }

    private static SceneObject AddStamp(Pane line, bool isDone)
    {
        var stamp = line.Object.AddChild("Done", new Panel { Look = Palette.Banner with { Radius = 18f }, CatchesPointer = false }).Sized(216f, 84f);
        stamp.Transform.LocalAngles = new Vector3(0f, 0f, 8f);
        Kit.Label(stamp.Object, "Text", isDone ? "Trade/Done" : "Trade/Gone", Letters.Caption, Palette.Cream, outline: 3.5f).Filling();
        return stamp.Object;
    }

    private static void AddRank(Pane head, string rank)
    {
        if (rank.Length == 0)
            return;

        var look = Palette.Cards[1 + Math.Max(0, Ranks.IndexOf(rank))];
        var badge = head.Object.AddChild("Rank", new Panel { Look = look, CatchesPointer = false }).Sized(84f, 60f);
        Kit.Label(badge.Object, "Text", rank, Letters.Caption with { Size = 34f }, Palette.Cream, outline: 3.5f).Filling();
    }
}
