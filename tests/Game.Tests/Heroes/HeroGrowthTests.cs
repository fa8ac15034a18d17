using Velmoor.Engine.Ui;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Views.Party;
using Velmoor.Game.Items;
using Velmoor.Game.Tests.Hud;
using static Velmoor.Game.Tests.Hud.Menus;
using static Velmoor.Game.Tests.Levels.Travel;

namespace Velmoor.Game.Tests.Heroes;

/// <summary>What the player buys and chooses on the screens of his heroes, followed into the fight and over a restart.</summary>
public class HeroGrowthTests
{
    private const int Purse = 40_000, HeroPrice = 15_000, SkillPrice = 1000;
    private const int SecondWind = 101, MovementSpeed = 7;

    [Fact]
    public void A_leader_a_skill_and_an_upgrade_reach_the_fight_at_once_and_no_kill_parts_them_from_their_price()
    {
        Standing? atOnce = null;
        var (ranksBefore, upgradePrice) = (0, 0L);

        var restarts = KilledGames.During(20, Prepare, BuyAll, _ => Look());

        Assert.Equal(("Ysolde", 1, 1, ranksBefore + 1), (atOnce!.Leader, atOnce.OwnedLevel, atOnce.LevelInFight, atOnce.Ranks));
        Assert.Equal(atOnce, restarts[^1]);
        Assert.All(restarts, found => Assert.Equal(
            Purse - (found.Leader == "Ysolde" ? HeroPrice : 0) - found.OwnedLevel * SkillPrice - (found.Ranks - ranksBefore) * upgradePrice,
                found.Gold));

        void Prepare(GameHost game)
        {
            Hero.SetDamageImmunity(1000f);
            Own(CurrencyType.Gold, Purse);
            ItemSystem.GetNewSkill(SecondWind, amount: 2, isNew: false);
            ranksBefore = UpgradeSaveData.GetLevel(MovementSpeed);
        }

        void BuyAll(GameHost game)
        {
            PartyView.Open();
            TapEach(game, "Row/Ysolde", "Unlock1", "Buttons/Confirm", "Window/Close");
            TapEach(game, "Bar/Skills", "SecondWind/Card", "Buttons/LevelUp", "Window/Close", "Window/Close");
            var before = Look();
            TapEach(game, "Bar/Upgrades", $"Upgrade{MovementSpeed}/Buy");
            (upgradePrice, atOnce) = (before.Gold - Gold, Look());
            Assert.Equal(before.SpeedBoost + 1f, atOnce.SpeedBoost);
        }
    }

    private static void TapEach(GameHost game, params string[] names)
    {
        foreach (var name in names)
        {
            game.Settle();
            game.Tap(name);
        }
    }

    private static Standing Look() => new(
        Hero.CharacterData!.Key, Gold, SkillSaveData.Find(SecondWind)!.Level, Hero.GetSkillControllerBySkillID(SecondWind)?.SkillSave!.Level,
        UpgradeSaveData.GetLevel(MovementSpeed), Hero.GetStat("MovementSpeedBoost").GetFinalValueFloat());

    private sealed record Standing(string Leader, long Gold, int OwnedLevel, int? LevelInFight, int Ranks, float SpeedBoost);
}
