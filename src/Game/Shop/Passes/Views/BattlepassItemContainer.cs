/*
 * Shows and claims the reward of one tier on one track. Add builds the cell and wires its button
 * to ClaimReward. Bind then stores the row and pass key and puts in a fresh item card, and
 * RefreshState sets the claim sign, check mark, lock and colors from the saved records. Bind does
 * not refresh, so its caller must do so afterwards, and both RefreshState and ClaimReward need a
 * bound row. The card and its reward are kept together in _shown, which is null while no card is
 * bound.
 */
using Velmoor.Engine.Assets;
using Velmoor.Engine.Ui;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Cards;
using Velmoor.Game.Items.Grants;
using Velmoor.Game.Items.Inventory;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Shop.Passes.Records;
using Velmoor.Game.Shop.Rows;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Shop.Passes.Views;

/// <summary>The reward of one tier on one track. All of it is the button that claims, so a locked one can say why it is.</summary>
public sealed class BattlepassItemContainer : Component
{
    private static readonly PanelLook LockedLook = Palette.EmptyCard with { HasShine = false };

    /// <summary>
    /// Null until Bind; RefreshState and ClaimReward read it without a check.
    /// </summary>
    private BattlePassRewardsData? _row;
    /// <summary>
    /// Set as the last step of a successful binding, so a non-null value means that the card really
    /// displays this reward.
    /// </summary>
    private (ItemCardReference Card, GetItem Reward)? _shown;
    private string _passKey = BattlePassManager.DefaultPassKey;

    public required BattlePassRewardTierType RewardTierType { get; init; }
    public required TapButton ClaimButton { get; init; }
    public required SceneObject ItemContainer { get; init; }
    public required SceneObject ClaimNoti { get; init; }
    public required SceneObject ClaimedPanel { get; init; }
    public required SceneObject BattlepassLockPanel { get; init; }

    public GetItem? Reward => _shown?.Reward;

    public void Bind(BattlePassRewardsData row, string passKey)
    {
        (_row, _passKey) = (row, passKey);
        // Cleared before anything can fail: a missing path or template must not leave the former
        // tier's reward behind in Reward.
        _shown = null;
        ItemContainer.DestroyChildren();
        var path = CardPathOf(row, RewardTierType);
        // Each failure is logged and leaves the slot without a card; the rest of the tier still
        // binds.
        if (path.Length == 0)
            Log.Warning($"Item card prefab path is null or empty for reward tier type: {RewardTierType} + {path}");
        else if (Assets.Load<Template>(path) is not { } template)
            Log.Error($"Failed to load prefab at path: {path}");
        else
            BindDynamicItemCard(template.Instantiate(ItemContainer), BattlePassRewards.GetReward(row, RewardTierType));
    }

    public void RefreshState()
    {
        var record = BattlePassRewardSaveData.GetCurrentSave(_row!.GetTier(), _passKey);
        var isClaimed = record is not null && record.Claimed(RewardTierType);
        var isReached = _row.GetTier() <= BattlePassSaveData.GetBattlePassSaveData(_passKey).BattlePassTier();
        // Depends on the pass alone, not on the tier, so a tap on a locked or claimed reward still
        // reaches ClaimReward.
        ClaimButton.Interactable = BattlePassFeatureGate.IsEnabledForPass(_passKey);
        // With tier 5 saved, tier 4 without a record shows the claim sign; once claimed it shows
        // the check mark, and tier 6 shows the lock.
        ClaimNoti.Active = ClaimButton.Interactable && isReached && !isClaimed;
        ClaimedPanel.Active = isClaimed;
        BattlepassLockPanel.Active = !isReached; // a tier that one gain passed over has no record, but can be claimed
        Get<Panel>().Look = isReached && !isClaimed ? Palette.MarkedPanel : LockedLook;
        ItemContainer.Get<CanvasGroup>().Alpha = isClaimed ? 0.45f : 1f;
        // The pattern fails on null, so a slot without a card is skipped. While nothing can be
        // claimed, a tap on the card opens the item's details instead.
        if (_shown is var (card, reward)) // a tap on one that can be claimed goes through to the button
            card.SetClickAction(ClaimNoti.Active ? null : () => ItemInfoView.Show(reward, Object));
    }

    /// <summary>
    /// Checks neither tier nor record here; BattlePassRewards gets each tap with the row and track,
    /// along with the place of the item.
    /// </summary>
    public void ClaimReward() => BattlePassRewards.ClaimReward(_passKey, _row!, RewardTierType, ItemContainer.Transform);

    /// <summary>
    /// RefreshState looks up the Panel on the container's own object and the CanvasGroup on the
    /// holder, so both must be added here. The claim sign catches no pointer, which lets taps on it
    /// reach the button beneath.
    /// </summary>
    internal static BattlepassItemContainer Add(SceneObject parent, BattlePassRewardTierType track)
    {
        var cell = parent.AddChild($"{track}", new Panel { Look = LockedLook });
        var holder = cell.Object.AddChild("Item", new Box()).Sized(126f, 126f).At(Spot.Left, 12f).Object;
        holder.Add(new CanvasGroup());
        var side = cell.Object.AddChild("State", new Box()).Sized(96f, 96f).At(Spot.Right, -6f).Object;
        var take = side.AddChild("Take", new Panel { Look = Palette.Of(Meaning.Spend) with { Radius = 21f }, CatchesPointer = false })
            .Sized(90f, 78f).At(Spot.Center);
        Kit.Label(take.Object, "Caption", "Passes/Take", Letters.Caption with { Size = 30f, Wrap = false }, Palette.Cream, outline: 3f)
            .Filling(new Margins(3f, 0f, 3f, 9f));
        var check = Kit.Icon(side, "Claimed", "Check", 72f, isOnPaper: true).At(Spot.Center);
        check.Color = Palette.RarityInk(1);
        var container = cell.Object.Add(new BattlepassItemContainer
        {
            RewardTierType = track,
            ClaimButton = cell.Object.Add(new TapButton { TargetGraphic = cell }),
            ItemContainer = holder,
            ClaimNoti = take.Object,
            ClaimedPanel = check.Object,
            BattlepassLockPanel = Kit.Icon(side, "Lock", "Lock", 54f, isOnPaper: true).At(Spot.Center).Object,
        });
        container.ClaimButton.OnClick.Wire(container.ClaimReward);
        return container;
    }

    /// <summary>
    /// Binds a reward that resolves to exactly one item. With none or several it returns early, and
    /// Reward stays null.
    /// </summary>
    private void BindDynamicItemCard(SceneObject itemCard, GetItemsData? reward)
    {
        if (reward is null || GetItemsData.FetchGetItemList(reward.GetItems) is not [var item])
            return;

        // Inactive children are searched too, and the first card found is used.
        if (itemCard.FindAllInChildren<ItemCardReference>(includeInactive: true) is not [var card, ..])
        {
            Log.Warning($"Unable to bind Battle Pass item card for reward '{reward.Key}'.");
            return;
        }

        // This is a warning and no stop: the card is shown and the reward kept all the same.
        if (item.itemType == ItemType.RawItem && RewardRows.Material(item) is null)
            Log.Warning($"Unable to bind Battle Pass raw item card for reward '{reward.Key}'.");
        card.Show(item);
        _shown = (card, item);
    }

    /// <summary>
    /// Any track besides the free and premium ones takes the super path.
    /// </summary>
    private static string CardPathOf(BattlePassRewardsData row, BattlePassRewardTierType track) => track switch
    {
        BattlePassRewardTierType.Freepass => row.FreeItemPrefabPath,
        BattlePassRewardTierType.PremiumPass => row.PremiumItemPrefabPath,
        _ => row.SuperItemPrefabPath,
    };

    /// <summary>The table names a card for each kind of thing. The usual card serves them all.</summary>
    [TemplateFamily]
    private static IEnumerable<Template> ItemCards() =>
        Enum.GetNames<ItemType>()
            .Select(static kind => new Template($"ItemCards/{kind}", static root => Kit.In(Box.Of(root).Object).ItemCard("Card", side: 126f)));
}
