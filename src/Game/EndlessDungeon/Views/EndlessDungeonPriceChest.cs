using Velmoor.Engine.Ui;
using Velmoor.Game.EndlessDungeon.Records;
using Velmoor.Game.EndlessDungeon.Rows;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.EndlessDungeon.Views;

/// <summary>One first-clear chest: the first thing in it, and the level that opens it.</summary>
public sealed class EndlessDungeonPriceChest : Component
{
    private Action? _onClick;

    public required Card Card { get; init; }
    public required Label FloorText { get; init; }
    public required SceneObject ClaimedVisuals { get; init; }

    public void Bind(EndlessDungeonFirstClearRewardSheetData row, EndlessDungeonProgressSaveData save, Action onClick)
    {
        var isClaimable = save.CanClaimFirstClearReward(row.ClearStageLevel);
        if (GetItemsData.FetchGetItemList(row.RewardItems) is [var first, ..])
            Card.ShowReward(first, rarity: isClaimable ? 4 : null, isNew: isClaimable);
        else
            Card.ShowEmpty();

        Card.IsChosen = isClaimable;
        ClaimedVisuals.Active = save.IsFirstClearRewardClaimed(row.ClearStageLevel);
        FloorText.Text = isClaimable ? Translate.T("Leaderboard/FirstClear_Claim") : $"Lv.{row.ClearStageLevel}";
        _onClick = onClick;
    }

    internal static EndlessDungeonPriceChest Add(Pane parent, string name)
    {
        var column = parent.Column(name, spacing: 6f);
        var card = column.Card("Card", 156f);
        var veil = new Panel { Look = Palette.Track with { Radius = 27f }, Color = Color.White.WithAlpha(0.6f), CatchesPointer = false };
        card.Object.AddChild("Claimed", veil);
        Kit.Icon(veil.Object, "Icon", "Check", 90f).Color = Palette.TrackOn.Body.TopLeft;
        var floor = column.Text("", "Floor", Letters.Centered with { Weight = 900, Wrap = false });
        var chest = column.Object.Add(new EndlessDungeonPriceChest { Card = card, FloorText = floor, ClaimedVisuals = veil.Object });
        card.OnClick.Wire(chest.HandleClick);
        return chest;
    }

    private void HandleClick() => _onClick?.Invoke();
}
