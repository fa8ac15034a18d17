using Velmoor.Game.Actors;
using Velmoor.Game.Data;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Levels;

namespace Velmoor.Game.Attacks.Deaths;

/// <summary>The rewards of a kill: experience for the party, and coins and materials that burst out of the body.</summary>
public sealed class DeathResponse_ProjectBase : DeathResponseBase
{
    private const string CoreEmbryoKey = "CoreEmbryo";

    /// <summary>With the foe and all its gold, after the coins are out.</summary>
    [field: ThreadStatic]
    public static event Action<Enemy, int>? OnEnemyGoldDropped;

    /// <summary>The small coin.</summary>
    public Template? GoldTemplate_1 { get; set; }

    /// <summary>The large coin, of which elites and bosses drop a few.</summary>
    public Template? GoldTemplate_10 { get; set; }

    /// <summary>The two radii of the ring in which coins land.</summary>
    public Vector2 DonutRadius { get; set; } = new(1f, 2.4f);

    /// <summary>The most small coins of one kill.</summary>
    public int DropCount { get; set; } = 8;

    public static bool ShouldDropRawItem(RawItemData data, float multiplier) => Dice.Value < KillRewardRules.GetRawItemChance(data.Rarity, multiplier);

    protected override void DoDeathAction(AttackMessage? attackInfo)
    {
        if (attackInfo?.defender is not Enemy enemy)
            return;

        GainPlayerExperience(enemy);
        if (enemy.CanDropGold && DropCount >= 1 && GoldTemplate_1 is not null)
        {
            var bonus = 0f; // TODO(TimeLimitedBuffManager): TimeLimitedBuffManager.Bonus(TimeLimitedBuffEffect.GoldBonus)
            DropGoldForEnemyTier(enemy, KillRewardRules.ApplyGoldBonus(enemy.GetGoldEarn(), bonus));
        }

        if (!enemy.CanDropItems)
            return;

        // TODO(CoreRuneFeature): when it IsEnabled, DropCoreEmbryo(enemy): the first Wolf of tier 1 by CoreEmbryoFirstKillReward.TryDrop (store the tier's LevelSaveData), else by DifficultyData.GetCoreEmbryoDropProbability; both through DropRawItem
        DropRawItems(enemy);
    }

    private void DropGoldForEnemyTier(Enemy enemy, int goldEarn)
    {
        if (goldEarn < 1)
            return;

        var large = GoldTemplate_10 is null ? 0 : enemy is Boss ? Dice.Range(2, 6) : enemy.IsElite ? Dice.Range(1, 4) : 0;
        var coins = large + KillRewardRules.CountSmallCoins(goldEarn, DropCount);
        for (var i = 0; i < coins; i++)
            DropGold(enemy, i < large ? GoldTemplate_10! : GoldTemplate_1!, KillRewardRules.GetCoinValue(goldEarn, coins, i));
        OnEnemyGoldDropped?.Invoke(enemy, goldEarn);
    }

    private void DropRawItems(Enemy enemy)
    {
        var foe = enemy.CharacterData!;
        var multiplier = foe.GetDropRateMultiplier() * DifficultySystem.ApplyItemDropBonus(1f);
        foreach (var key in foe.GetRawItemDropList())
        {
            if (key == CoreEmbryoKey || GameDataManager.Instance.GetGameDataWithKey<RawItemData>(key) is not { } material)
                continue;
            if (enemy.MustDropItems || ShouldDropRawItem(material, multiplier))
                DropRawItem(enemy, material, EnemyRewardBalanceSettings.Instance.GetMaterialDropAmount(DifficultySystem.CurrentTier, foe.IsBoss, Dice.Value));
        }
    }

    private void DropGold(Enemy source, Template template, int amount)
    {
        // TODO(DropItemManager): rent the coin at this position, Initialize("", amount), register it as Gold, auto-pick-up by ShouldAutoPickUpDrops(source), scatter it in DonutRadius with a jump between inner x 0.5 and outer x 0.9; set both coin templates in CombatResponses.AddToFoe
    }

    private void DropRawItem(Enemy source, RawItemData data, int amount)
    {
        // TODO(DropItemManager): rent "DropItem_RawItem" at this position, bind the row, Initialize(Translate.T("Items/" + Key), amount), register it as RawItem, auto-pick-up by ShouldAutoPickUpDrops(source), scatter it; multiply DebugDropRateMultiplier into DropRawItems
    }
}
