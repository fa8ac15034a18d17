using Velmoor.Engine.Sprites;
using Velmoor.Engine.Ui;
using Velmoor.Game.DevTools.Buttons;
using Velmoor.Game.EndlessDungeon.Rows;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Cards;
using Velmoor.Game.Items.Inventory;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.EndlessDungeon.Views;

/// <summary>One first-clear chest: what is in it, and the level that opens it.</summary>
public sealed class EndlessDungeonPriceChest : Component
{
    private const int GoldenRarity = 4;

    private Action? _onClick;

    public required Card Card { get; init; }
    public required Label FloorText { get; init; }

    /// <summary>What lies in it besides.</summary>
    public required Label RestText { get; init; }
    public required SceneObject ClaimedVisuals { get; init; }

    public void Bind(EndlessDungeonFirstClearRewardSheetData row, bool isClaimable, bool isClaimed, Action onClick)
    {
        var rewards = GetItemsData.FetchGetItemList(row.RewardItems);
        var first = rewards.FirstOrDefault();
        if (first is null)
            Card.ShowEmpty();
        else
            Card.ShowReward(first, rarity: isClaimable ? GoldenRarity : null, isNew: isClaimable);

        var amountText = first is null ? "" : $"x{GetItemsData.ResolveRewardAmount(first)}";
        Log.Info($"[EndlessDungeonPriceChest] Binding price chest for floor {row.ClearStageLevel} with rewardAmount={amountText}, "
            + $"interactable={isClaimable}, showClaimableVisuals={isClaimable}, showClaimedVisuals={isClaimed}");
        Card.IsChosen = isClaimable;
        ClaimedVisuals.Active = isClaimed;
        FloorText.Text = Translate.T(isClaimable ? "Leaderboard/FirstClear_Claim" : "Leaderboard/FirstClear_Floor", row.ClearStageLevel);
        RestText.Text = string.Join('\n', rewards.Skip(1).Select(Describe));
        _onClick = isClaimable || isClaimed || first is null ? onClick : () =>
        {
            ItemInfoView.Show(first, Object);
            onClick(); // says what is missing
        };
    }

    [Button]
    public void DebugLog() => Log.Info(
        $"[EndlessDungeonPriceChest] floor='{FloorText.Text}' amount='{Card.Foot.Text}' "
        + $"icon={(Card.Icon.Sprite as IconSprite)?.Name ?? "null"} interactable={Card.IsInteractable} "
        + $"claimableVisuals={Card.IsChosen} claimedVisuals={ClaimedVisuals.Active}");

    internal static EndlessDungeonPriceChest Add(Pane parent, string name)
    {
        var column = parent.Column(name, spacing: 6f).Fill();
        column.Box.PreferredWidth = 0f; // all are equally wide, whatever they hold
        var card = column.Card("Card", 156f);
        var veil = new Panel { Look = Palette.Track with { Radius = 27f }, Color = Color.White.WithAlpha(0.6f), CatchesPointer = false };
        card.Object.AddChild("Claimed", veil);
        Kit.Icon(veil.Object, "Icon", "Check", 90f).Color = Palette.TrackOn.Body.TopLeft;
        var floor = column.Text("", "Floor", Letters.Centered with { Weight = 900, Wrap = false });
        var rest = column.Text("", "Rest", Letters.Small with { Align = Letters.Centered.Align, Wrap = false });
        var chest = column.Object.Add(new EndlessDungeonPriceChest { Card = card, FloorText = floor, RestText = rest, ClaimedVisuals = veil.Object });
        card.OnClick.Wire(chest.HandleClick);
        return chest;
    }

    private static string Describe(GetItem reward) =>
        $"+ {(ItemLook.Of(reward).Icon as IconSprite)?.Name.AsSpriteTag()}{((long)GetItemsData.ResolveRewardAmount(reward)).CompactAbbreviate()}";

    private void HandleClick() => _onClick?.Invoke();
}
