using Velmoor.Game.Actors;
using Velmoor.Game.CoreRunes;
using Velmoor.Game.Data.Columns;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Drops;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Records;
using Velmoor.Game.Save;
using Velmoor.Game.Shop.Buffs;

namespace Velmoor.Game.Attacks.Deaths;

/// <summary>The rewards of a kill: experience for the party, and coins and materials that burst out of the body.</summary>
public sealed class DeathResponse_ProjectBase : DeathResponseBase
{
    [KeyOf(typeof(RawItemData))] private const string CoreEmbryoKey = "CoreEmbryo";
    private const float SmallestRing = 0.01f;

    /// <summary>With the foe and all its gold, after the coins are out.</summary>
    [field: ThreadStatic]
    public static event Action<Enemy, int>? OnEnemyGoldDropped;

    /// <summary>The small coin.</summary>
    public Template? GoldTemplate_1 { get; set; } = Template.Named("DropItem_Gold_1");

    /// <summary>The large coin, of which elites and bosses drop a few.</summary>
    public Template? GoldTemplate_10 { get; set; } = Template.Named("DropItem_Gold_10");

    /// <summary>The two radii of the ring in which coins land.</summary>
    public Vector2 DonutRadius { get; set; } = new(1f, 2.4f);

    /// <summary>The most small coins of one kill.</summary>
    public int DropCount { get; set; } = 8;

    public static bool ShouldDropRawItem(RawItemData data, float multiplier) => Dice.Value < KillRewardRules.GetRawItemChance(data.Rarity, multiplier);

    protected override void DoDeathAction(AttackMessage? attackInfo)
    {
        if (attackInfo?.defender is not Enemy enemy)
            return;

        if (enemy.GivesExperience)
            GainPlayerExperience(enemy);
        if (enemy.CanDropGold && DropCount >= 1 && GoldTemplate_1 is not null)
            DropGoldForEnemyTier(enemy, TimeLimitedBuffManager.WithGoldBonus(enemy.GetGoldEarn()));

        if (!enemy.CanDropItems)
            return;

        if (CoreRuneFeature.IsEnabled)
            DropCoreEmbryo(enemy);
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
        ItemSystem.GetCurrency(CurrencyType.Gold, goldEarn); // all at once: the coins only show it
        OnEnemyGoldDropped?.Invoke(enemy, goldEarn);
    }

    private void DropCoreEmbryo(Enemy enemy)
    {
        if (LevelManager.Instance is null || RawItemData.Find(CoreEmbryoKey) is not { } embryo)
            return;

        var tier = DifficultySystem.CurrentTier;
        var save = LevelSaveData.OfTier(tier) ?? new LevelSaveData { KEY = LevelSaveData.KeyOf(tier) };
        if (CoreEmbryoFirstKillReward.IsEnabled && CoreEmbryoFirstKillReward.TryDrop(tier, enemy.CharacterData!.Key, save, Drop))
            SaveHandler.Set(save);
        else if (Dice.Value < DifficultySystem.Current.GetCoreEmbryoDropProbability(enemy is Boss, enemy.IsElite))
            Drop();

        void Drop() => DropRawItem(enemy, embryo, 1);
    }

    private void DropRawItems(Enemy enemy)
    {
        var foe = enemy.CharacterData!;
        var multiplier = foe.GetDropRateMultiplier() * DropItemManager.DebugDropRateMultiplier * DifficultySystem.ApplyItemDropBonus(1f);
        var (usual, hasDropped) = (default(RawItemData), false);
        foreach (var key in foe.GetRawItemDropList())
        {
            if (key == CoreEmbryoKey || RawItemData.Find(key) is not { } material)
                continue;
            usual ??= material;
            if (enemy.MustDropItems || ShouldDropRawItem(material, multiplier))
                Drop(material);
        }

        if (usual is not null && MaterialHunt.Count(hasDropped))
            Drop(usual);

        void Drop(RawItemData material)
        {
            hasDropped = true;
            var amount = EnemyRewardBalanceSettings.Instance.GetMaterialDropAmount(DifficultySystem.CurrentTier, foe.IsBoss, Dice.Value);
            DropRawItem(enemy, material, amount);
        }
    }

    private void DropGold(Enemy source, Template template, int amount)
    {
        var inner = MathF.Min(DonutRadius.X, DonutRadius.Y);
        var outer = MathF.Max(MathF.Max(DonutRadius.X, DonutRadius.Y), SmallestRing);
        var coin = DropItemManager.Spawn<DropItem>(template.Name, Transform.Position);
        coin.Initialize("", amount);
        coin.MarkGiven();
        coin.SetAutoPickUpOnLanding(DropItemManager.ShouldAutoPickUpDrops(source));
        coin.PlayDropAnimationWithScatter(inner, outer, jumpPower: Dice.Range(inner * 0.5f, outer * 0.9f));
    }

    private void DropRawItem(Enemy source, RawItemData data, int amount) =>
        DropItemManager.DropRawItem(Transform.Position, data, amount, DropItemManager.ShouldAutoPickUpDrops(source));
}
