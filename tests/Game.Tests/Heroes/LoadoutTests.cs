using Velmoor.Game.Actors;
using Velmoor.Game.DevTools;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Gear;
using Velmoor.Game.Gear.Inventory;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Skills.Swords;
using Velmoor.Game.Heroes.Views.Party;
using Velmoor.Game.Save;
using Velmoor.Game.Tests.Hud;
using Velmoor.Game.Ui;
using static Velmoor.Game.Tests.Levels.Travel;

namespace Velmoor.Game.Tests.Heroes;

/// <summary>What a hero wears and can cast is renewed often. Whatever has not changed goes on.</summary>
public class LoadoutTests
{
    [Fact]
    public void No_screen_that_is_only_looked_at_touches_the_hero()
    {
        using var game = MissionScene.Play(20);
        var (hero, guard) = (Hero, RaiseGuard(Hero));
        TimeScale.Hold(game, 0f); // or the ice would melt meanwhile
        foreach (var status in (string[])["Poison", "Poison", "Ignite", "Bleed", "Freeze"])
            hero.GrantBuff(status);
        var (buffs, pieces) = (hero.ActiveBuffs.ToList(), hero.UniqueEquipments.ToList());

        var record = HeroSaveData.Find(hero.CharacterData!.ID)!;
        var spare = Wardrobe.Give("BeeCoat");
        var outfit = record.SaveCurrentEquipmentAsPreset("The same");
        Action[] ways =
        [
            () => PartyView.Open(), () => InventoryController_Unique.Open(), Menus.Menu.SkillsButton.Click, Menus.Menu.StatsButton.Click,
            spare.LevelUp, () => record.ApplyEquipmentPreset(outfit, out _),
        ];
        foreach (var way in ways)
        {
            way();
            game.Settle();
            while (Scene.FindAll<PopUpView>() is [.., var top])
            {
                top.CloseView();
                game.Settle();
            }

            Assert.True(hero == Hero && guard.HasActiveGuard);
            Assert.Equal(buffs, hero.ActiveBuffs);
            Assert.Equal(pieces, hero.UniqueEquipments);
        }
    }

    [Theory]
    [InlineData(1)]
    [InlineData(67)]
    public void Ten_changes_of_hat_dress_the_hero_ten_times_and_leave_his_health_as_it_was(int health)
    {
        using var game = new GameHost();
        Arena.Open();
        var hero = Arena.AddHero("Aldren", isUnlocked: true);
        var hats = new[] { Wardrobe.Wear("Bucket", tier: 7), Wardrobe.Wear("PartyHat") }; // he has more health in the first
        hats[0].SetToEquip(EquipmentPosition.Head, hero.CharacterData!.ID);
        hero.GetStat("Health").SetBaseValue(health);
        var (most, dressed) = (new HashSet<int>(), 0);
        HeroPlayer.OnEquipmentRefreshed += () => dressed++;

        for (var change = 1; change <= 10; change++)
        {
            hats[change % 2].SetToEquip(EquipmentPosition.Head, hero.CharacterData!.ID);
            most.Add(hero.GetMaxHealth());
        }

        Assert.Equal((2, 10, health), (most.Count, dressed, hero.GetCurrentHealth()));
    }

    [Fact]
    public void A_skill_that_stays_goes_on_when_others_change()
    {
        using var game = new GameHost();
        Arena.Open();
        var hero = Arena.AddHero("Aldren", isUnlocked: true);
        var guard = RaiseGuard(hero);

        Own("Stomp").SetToEquip(hero.CharacterData!.ID, 2);
        hero.InvokeRefreshSkills();

        Assert.True(guard.HasActiveGuard && hero.AvailableSkillControllers().Contains(guard));
        Assert.Equal(2, hero.AvailableSkillControllers().Count);
    }

    [Theory]
    [InlineData("Stun", "Stun", 1f)]
    [InlineData("Freeze", "Default", 0f)]
    public void Another_weapon_frees_nobody(string status, string pose, float speed)
    {
        using var game = new GameHost();
        Arena.Open();
        var hero = Arena.AddHero("Aldren", isUnlocked: true);
        hero.ApplyStatusEffect(status, hero, hero);

        Wardrobe.Wear("SoupLadle");
        game.Step();

        Assert.Equal((true, pose, speed), (hero.isStunned, hero.animator.CurrentState().Name, hero.View.CurrentGeneralAnimationSpeed));
    }

    private static SkillController_BladeGuard RaiseGuard(HeroPlayer hero)
    {
        var record = Own(SkillController_BladeGuard.Key);
        record.SetToEquip(hero.CharacterData!.ID, 1);
        hero.InvokeRefreshSkills();
        var guard = (SkillController_BladeGuard)hero.GetSkillControllerBySkillID(record.ID)!;
        guard.StartSkill();
        return guard;
    }

    private static SkillSaveData Own(string key)
    {
        var record = SkillSaveData.Create(SkillBook.RowOf(key), cards: 0, isNew: false);
        SaveHandler.Set(record);
        return record;
    }
}
