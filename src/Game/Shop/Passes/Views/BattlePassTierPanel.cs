/*
 * Builds and drives one tier row of a battle pass. Build lays out the medal, a reward slot for
 * each track and the unlock offer, and hands the parts to the panel. Bind must run first: it
 * stores the tier and pass key, decides which slots are active, and ends in RefreshState.
 * RefreshState can then be called alone whenever progress changes; it compares the tier with the
 * saved one and passes the refresh on to the active slots. UnlockTier opens a question, and
 * BattlePassRewards does the unlocking when the player agrees.
 */
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Text;
using Velmoor.Engine.Ui;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Purchases;
using Velmoor.Game.Shop.Passes.Records;
using Velmoor.Game.Shop.Rows;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Shop.Passes.Views;

/// <summary>One tier of a pass: its number, its rewards, and on the next one the offer to open it for gems.</summary>
public sealed class BattlePassTierPanel : Component
{
    /// <summary>The room left of the rewards.</summary>
    internal const float RankWidth = 102f;

    private static readonly PanelLook ReachedLook = Palette.ChosenTab with { Radius = 42f, HasShadow = true };
    private static readonly PanelLook LockedLook = Palette.Chip with { Radius = 42f };

    private string _passKey = BattlePassManager.DefaultPassKey;

    public required Panel Medal { get; init; }
    public required Label RankText { get; init; }
    public required SceneObject UnlockNowPanel { get; init; }
    public required PurchaseButton UnlockTierButton { get; init; }

    /// <summary>By track, from the free one.</summary>
    public required List<BattlepassItemContainer> ItemContainers { get; init; }

    /// <summary>From 0.</summary>
    public int Tier { get; private set; }

    /// <summary>
    /// Tiers count from 0 in the data and from 1 on screen, so tier 0 is named "Tier 1" and its
    /// medal reads 1.
    /// </summary>
    public void Bind(BattlePassRewardsData row, string passKey)
    {
        (Tier, _passKey) = (row.GetTier(), passKey);
        Object.Name = $"Tier {Tier + 1}";
        RankText.Text = $"{Tier + 1}";
        foreach (var container in ItemContainers)
        {
            // The other tracks stay active on every row; the super slot goes when the row has no
            // super reward, which bares the empty slot drawn at the same place.
            container.Object.Active = container.RewardTierType != BattlePassRewardTierType.SuperPass || row.HasSuperReward();
            if (container.Object.Active)
                container.Bind(row, passKey);
        }

        // Binding a container fills in its card but not its claimed or locked state, so this has
        // to follow the loop.
        RefreshState();
    }

    public void RefreshState()
    {
        var isOn = BattlePassFeatureGate.IsEnabledForPass(_passKey);
        var reached = BattlePassSaveData.GetBattlePassSaveData(_passKey).BattlePassTier();
        // The saved tier counts as reached itself. With 3 saved, tiers 0 to 3 get the reached look
        // and tier 4 alone carries the unlock offer; a pass that is switched off shows neither.
        Medal.Look = isOn && Tier <= reached ? ReachedLook : LockedLook;
        UnlockNowPanel.Active = isOn && Tier == reached + 1;
        if (UnlockNowPanel.Active)
            UnlockTierButton.SetCost(CurrencyType.Gem, BattlePassRewards.TierUnlockGems);
        // Inactive slots are skipped because Bind passed them over: their row may be null or
        // belong to an earlier tier, and their RefreshState reads it.
        foreach (var container in ItemContainers.Where(static container => container.Object.Active))
            container.RefreshState();
    }

    public void UnlockTier()
    {
        if (!Wallet.CheckPrice(CurrencyType.Gem, BattlePassRewards.TierUnlockGems)
            || PurchaseConfirmationView.Open(over: Object) is not { } question)
            return;

        // The answer comes later, so the key is copied now; binding this panel to another pass
        // meanwhile cannot change which pass is unlocked. No tier number goes along, just the
        // pass.
        var pass = _passKey;
        question.SetConfirmation(Translate.T("Passes/UnlockQuestion", Tier + 1), "", () => BattlePassRewards.UnlockTier(pass));
        question.PurchaseButton.SetCost(CurrencyType.Gem, BattlePassRewards.TierUnlockGems);
        question.ItemContainer.Active = true;
        // A slot whose card could not be bound has a null Reward, and OfType drops it from the
        // question.
        Kit.In(question.ItemContainer).ShowRewards(
            ItemContainers.Where(static container => container.Object.Active).Select(static container => container.Reward).OfType<GetItem>());
    }

    /// <summary>
    /// Gives each track a third of the width by its enum value: value 1 spans 1/3 to 2/3. A value
    /// above 2 would land outside the parent.
    /// </summary>
    internal static T InColumn<T>(T thing, BattlePassRewardTierType track) where T : Component =>
        thing.Between((int)track / 3f, 0f, ((int)track + 1) / 3f, 1f, new Margins(5f, 0f));

    [Template(nameof(BattlePassTierPanel))]
    private static void Build(SceneObject root)
    {
        root.Add(new Panel { Look = Palette.Panel });
        root.Add(new ColumnLayout { Spacing = 12f, Padding = 12f, Alignment = Spot.Top });
        var line = root.AddChild("Rewards", new Box()).Sized(height: 150f).Flexible(width: 1f).Object;
        var medal = line.AddChild("Medal", new Panel { Look = LockedLook }).Sized(84f, 84f).At(Spot.Left, 6f);
        var tracks = line.AddChild("Tracks", new Box()).Filling(new Margins(RankWidth, 0f, 0f, 0f)).Object;
        var emptySlot = new Image { Sprite = new PanelSprite(27f, Line: 3f), Color = Palette.FadedInk.WithAlpha(0.2f), CatchesPointer = false };
        InColumn(tracks.AddChild("EmptySlot", emptySlot), BattlePassRewardTierType.SuperPass); // seen where no super reward lies over it

        var offer = Kit.In(root).Row("UnlockNow");
        offer.Text("Passes/UnlockNow", style: Letters.Text with { Align = TextAlign.Right }).Flexible(width: 1f);
        var unlock = offer.PriceButton("Unlock");
        unlock.Sized(240f, 96f).Flexible(width: 0f);

        // This query is lazy: the cells are created when the list below is filled. Running through
        // it a second time would add a second set of cells to the row.
        var cards = Enum.GetValues<BattlePassRewardTierType>().Select(track => InColumn(BattlepassItemContainer.Add(tracks, track), track));
        var panel = root.Add(new BattlePassTierPanel
        {
            Medal = medal,
            RankText = Kit.Label(medal.Object, "Rank", "", Letters.Caption with { Wrap = false }, Palette.Cream, outline: 3.5f),
            ItemContainers = [.. cards],
            UnlockNowPanel = offer.Object,
            UnlockTierButton = unlock,
        });
        unlock.OnClick.Wire(panel.UnlockTier);
    }
}
