using Velmoor.Engine.Input;
using Velmoor.Engine.Ui;
using Velmoor.Game.DevTools;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Views;
using Velmoor.Game.Heroes.Views.Party;
using Velmoor.Game.Heroes.Views.Upgrades;
using Velmoor.Game.Items;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Save;
using Velmoor.Game.Tests.Hud;
using Velmoor.Game.Tests.Missions;
using Velmoor.Game.Ui;
using static Velmoor.Game.Tests.Hud.Menus;
using static Velmoor.Game.Tests.Levels.Travel;

namespace Velmoor.Game.Tests.Heroes;

public class UpgradeViewTests
{
    private static bool IsLessonDone => TutorialSaveData.GetSave()!.UpgradeAttackTutorialCompleted;

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_hand_leads_through_two_levels_of_attack_and_out_again(bool byEscape)
    {
        using var game = MissionScene.Play(2);
        game.FollowHand("Bar/Upgrades");
        game.FollowHand("Upgrade0/Buy");
        game.FollowHand("Upgrade0/Buy");
        if (byEscape)
            game.Push(Key.Escape);
        else
            game.FollowHand("Window/Close");
        game.SkipUntil(() => Deeds.Mission.ID == 3 && TimeScale.Current == 1f);
        Assert.Equal((2, true, null), (UpgradeSaveData.GetLevel(0), IsLessonDone, PointedAt));
    }

    [Theory]
    [InlineData(49, false)]
    [InlineData(50, true)]
    public void The_hand_lets_go_when_the_gold_is_gone(int gold, bool isDone)
    {
        using var game = MissionScene.Play(2);
        Own(CurrencyType.Gold, gold);
        game.FollowHand("Bar/Upgrades");
        if (isDone)
            game.FollowHand("Upgrade0/Buy");
        game.Settle();
        game.Tap("Window/Close");
        game.Settle();
        Assert.Equal((isDone, null, 1f), (IsLessonDone, PointedAt, TimeScale.Current));
    }

    [Fact]
    public void A_held_button_buys_until_the_gold_is_short_and_the_figures_follow()
    {
        using var game = MissionScene.Play(1);
        Deeds.Mission.Edit(mission => mission.ID = 3);
        Menu.RefreshButtons();
        PartySaveData.GetPartySaveData().AddExperience(200 + 300 + 400 + 250); // from level 2
        Assert.Equal("250 / 500", game.Get<PlayerLevelBar>().FillBar.Caption.Text);
        Own(CurrencyType.Gold, 40 + 80 + 120 + 1);
        game.SkipUntil(() => !Menu.HasPendingNewFunctionUnlockPopup);
        var health = Hero.GetMaxHealth();
        game.Tap("Bar/Upgrades");
        game.Settle();

        game.Press("Upgrade1/Buy");
        for (var i = 0; i < 5; i++)
            game.Settle();
        Assert.Equal((3, 1L), (UpgradeSaveData.GetLevel(1), Gold));
        Assert.Equal(Translate.T("HintMessage/NotEnough", "Gold"), Toast);
        Controls.Lift();
        game.Step();
        Assert.True(Hero.GetMaxHealth() > health);
        Assert.Equal($"Health: {Hero.GetMaxHealth()}", game.Get<StatsView>().Texts[4].Text);

        game.Tap("Upgrade5/Locked");
        Assert.Equal("Opens at player level 10.", Toast);
    }

    [Fact]
    public void An_upgrade_at_its_maximum_says_so_and_takes_nothing()
    {
        using var game = MissionScene.Play(3);
        SaveHandler.Set(new UpgradeSaveData { KEY = "7", ID = 7, Level = 15 });
        Own(CurrencyType.Gold, 1_000_000);
        game.Tap("Bar/Upgrades");
        game.Settle();
        game.Tap("Upgrade7/Max");
        Assert.Equal((Translate.T("HintMessage/AtMaxLevel"), 1_000_000, 15), (Toast, Gold, UpgradeSaveData.GetLevel(7)));
    }

    [Theory]
    [InlineData("HazelStaff", "Barkskin", "Attack: Not for this weapon")]
    [InlineData("HazelStaff", "Boo ChainLightning Barkskin ForstBall MerryGoRound", "Attack: Helps 2 of your skills")] // no staff spins
    [InlineData("WoodenSword", "Boo ForstBall", "MATK: Nothing uses it now")]
    [InlineData("WoodenSword", "Boo HotCoal", "MATK: Helps 1 of your skills")]
    public void The_strength_that_the_weapon_in_hand_does_not_use_says_for_what_else_it_is(string weapon, string skills, string unused)
    {
        using var game = MissionScene.Play(100);
        Wardrobe.Wear(weapon);
        HeroSaveData.Find(PartySaveData.LeaderID)!.EquippedSkills.Clear();
        foreach (var skill in skills.Split(' '))
            ItemSystem.GetNewSkill(Skill(skill).ID, amount: 1, isNew: false).SetToEquip(PartySaveData.LeaderID, SkillSlots.GetFreeSlotIndex());
        Hero.InvokeRefreshUniques();
        game.Tap("Bar/Upgrades");
        game.Settle();

        string[] known = ["+4% base attack", "+4% base magic"];
        var lines = Scene.FindAll<UpgradeCard_Currency>().FindAll(static card => card.UpgradeData.StatTag is "Attack" or "MATK")
            .Select(static card => $"{card.UpgradeData.Key}: {card.GainText.Layout.Text}");
        Assert.Equal(unused, Assert.Single(lines, line => !known.Any(line.EndsWith)));
    }

    [Fact]
    public void The_figures_are_those_of_whoever_leads_now_in_what_he_wears_now()
    {
        using var game = MissionScene.Play(20);
        HeroSaveData.UnlockHero(1);
        HeroSaveData.Find(1)!.GetWornUniques().ForEach(static piece => piece.SetToUnEquip(1, invoke: false));
        Deeds.Upgrade("Health");
        game.Tap("Bar/Upgrades");
        PartyView.Open();
        game.Settle();
        foreach (var choice in (string[])["Row/Ysolde", "Foot/Ready"]) // she leads, then puts on what the other wore
        {
            game.Tap(choice);
            Assert.Equal($"Health: {Hero.GetMaxHealth()}", game.Get<StatsView>().Texts[4].Text);
        }
    }

    [Fact]
    public void A_leader_without_a_weapon_deals_nothing()
    {
        using var game = MissionScene.Play(3);
        Hero.RefreshUniques([]);
        game.Tap("Bar/Upgrades");
        game.Settle();
        Assert.Equal("Attack: 0-0", game.Get<StatsView>().Texts[0].Text);
    }
}
