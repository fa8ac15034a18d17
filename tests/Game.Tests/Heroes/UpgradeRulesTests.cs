using Velmoor.Game.Data;
using Velmoor.Game.DevTools;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Items;
using Velmoor.Game.Missions.Records;

namespace Velmoor.Game.Tests.Heroes;

public class UpgradeRulesTests
{
    [Theory]
    [InlineData(100, 0, 3, 100, UpgradeRefusal.None)]
    [InlineData(100, 1, 3, 199, UpgradeRefusal.NotEnoughGold)]
    [InlineData(100, 0, 2, 100, UpgradeRefusal.Locked)]
    [InlineData(100, 5, 9, 9999, UpgradeRefusal.AllowanceUsedUp)]
    [InlineData(100, 5, 10, 600, UpgradeRefusal.None)]
    [InlineData(100, 12, 99, 9999, UpgradeRefusal.AtMaxLevel)]
    [InlineData(int.MaxValue, 1, 3, 9999, UpgradeRefusal.NotEnoughGold)]
    public void The_player_level_and_the_purse_limit_what_is_sold(int costPerLevel, int level, int playerLevel, long gold, UpgradeRefusal refusal)
    {
        var upgrade = new UpgradeData
        {
            CostPerLevel = costPerLevel,
            MaxLevel = 12,
            PlayerLevelUnlock = 3,
            RankAllowancePerPlayerLevel = 5,
            PlayerLevelInterval = 10,
        };
        Assert.Equal(refusal, UpgradeRules.FindRefusal(upgrade, level, playerLevel, gold));
    }

    [Fact]
    public void What_is_bought_shows_at_once_and_spares_the_lesson()
    {
        using var game = new GameHost();
        Arena.Open();
        var hero = Arena.AddHero();
        var attack = GameDataManager.Instance.GetGameDataWithKey<UpgradeData>("Attack")!;
        Wallet.Add(CurrencyType.Gold, 1000);

        Assert.Equal([true, true, false], Enumerable.Range(0, 3).Select(_ => UpgradeRules.TryBuy(attack)).ToList());

        Assert.Equal(1000 - 3 * attack.CostPerLevel, Wallet.Amount(CurrencyType.Gold));
        Assert.Equal(10 + 2 * attack.Value, hero.GetStat("Attack").GetFinalValueFloat());
        Assert.True(TutorialSaveData.GetSave()?.UpgradeAttackTutorialCompleted);
    }
}
