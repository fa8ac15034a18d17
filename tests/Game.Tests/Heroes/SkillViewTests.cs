using Velmoor.Engine.Input;
using Velmoor.Engine.Ui;
using Velmoor.Game.Actors;
using Velmoor.Game.DevTools;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Heroes.Views.Skills;
using Velmoor.Game.Hud.Badges;
using Velmoor.Game.Items;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Tests.Gear;
using Velmoor.Game.Tests.Hud;
using Velmoor.Game.Tests.Missions;
using Velmoor.Game.Ui;
using static Velmoor.Game.Tests.Hud.Menus;
using static Velmoor.Game.Tests.Levels.Travel;

namespace Velmoor.Game.Tests.Heroes;

public class SkillViewTests
{
    private static List<SkillCard_Equipped> Bar => Scene.Get<SkillPanel_Active>().Cards;

    [Fact]
    public void After_the_shop_the_hand_leads_to_the_first_skill_and_the_hero_gets_it()
    {
        using var game = MissionScene.Play(4);
        game.SkipUntil(() => PointedAt == Menu.ShopButton.Object);
        Assert.True(Menu.SkillsButton.IsMissionLocked);
        FinishShopTour();

        foreach (var step in new[] { "Bar/Skills", "Stomp/Card", "Buttons/Equip" })
        {
            game.SkipUntil(() => PointedAt is not null);
            game.Push(Key.Escape); // is refused
            game.FollowHand(step);
        }

        game.Settle();
        game.Tap("Window/Close");
        game.Settle();
        Assert.Equal((true, null, 1f), (TutorialSaveData.GetSave()!.EquipSkill102TutorialCompleted, PointedAt, TimeScale.Current));
        Assert.Equal([200, 102], Bar.Select(card => card.SkillData?.ID).OfType<int>());
        Assert.NotNull(Hero.GetSkillControllerBySkillID(102));
    }

    [Fact]
    public void Whoever_has_no_slot_for_the_first_skill_may_play_on_until_he_has()
    {
        using var game = MissionScene.Play(4);
        HeroSaveData.EquipStarterSkills(PartySaveData.LeaderID, [Skill("SecondWind").ID]); // as a bought hero gets them
        FinishShopTour();
        game.Run(4f);
        Assert.Equal((null, 1f), (PointedAt, TimeScale.Current));

        game.TapThrough("Bar/Skills", "Stomp/Card", "Buttons/Equip", "Exchange/Cards/SecondWind");
        Assert.True(TutorialSaveData.GetSave()!.EquipSkill102TutorialCompleted);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_slot_that_opens_with_a_quest_or_a_level_is_told(bool withQuest)
    {
        using var game = MissionScene.Play(4);
        HeroSaveData.EquipStarterSkills(PartySaveData.LeaderID, [Skill("SecondWind").ID]); // into the last free slot
        ItemSystem.GetNewSkill(Skill("Stomp").ID, amount: 0, isNew: false);
        var dot = game.Get<Notification_OpenSkillView>().NotificationDot!;
        Assert.False(dot.Active);
        if (withQuest)
            MainMissionSaveData.GetSave()!.SetToObjectiveReached();
        else
            PartySaveData.GetPartySaveData().AddExperience(10_000);

        game.SkipUntil(static () => Scene.FindAll<HintMessage>().Exists(static hint => hint.Message == Translate.T("HintMessage/SkillSlotOpened")));
        Assert.True(dot.Active);
    }

    [Fact]
    public void Refusals_say_why_and_change_nothing()
    {
        using var game = MissionScene.Play(20); // four open slots, all filled
        var skill = ItemSystem.GetNewSkill(Skill("SecondWind").ID, amount: 0, isNew: true);
        game.Tap("Bar/Skills");
        game.Settle();
        game.Tap("Slots/Slot4");
        Assert.Equal("Opens after quest 50.", Toast);

        game.Tap("SecondWind/Card");
        game.Settle();
        (int, string, string)[] refusals =
            [(0, "Equip", "NotEnoughSkillSlot"), (0, "LevelUp", "NotEnoughGold"), (5000, "LevelUp", "NotEnoughSkillCard")];
        foreach (var (gold, button, hint) in refusals)
        {
            Own(CurrencyType.Gold, gold);
            game.Tap("Buttons/" + button);
            Assert.Equal((Translate.T("HintMessage/" + hint), gold, 0, false), (Toast, Gold, skill.Level, SkillInventoryView.IsEquipped(skill.ID)));
        }

        ItemSystem.GetNewSkill(skill.ID, amount: 2, isNew: false);
        game.Tap("Buttons/LevelUp");
        Assert.Equal((4000, "Lv. 2"), (Gold, game.Get<SkillCard_DetailView>().Card.Foot.Text));

        skill.Edit(skill => skill.Level = SkillData.MaxLevel);
        Own(CurrencyType.Gold, 1_000_000);
        game.Tap("Buttons/Max");
        Assert.Equal((Translate.T("HintMessage/AtMaxLevel"), 1_000_000, SkillData.MaxLevel), (Toast, Gold, skill.Level));
    }

    [Fact]
    public void With_all_slots_full_a_skill_takes_the_place_of_the_one_that_the_player_picks()
    {
        using var game = MissionScene.Play(20);
        ItemSystem.GetNewSkill(Skill("SecondWind").ID, amount: 0, isNew: true);
        var before = Slots();
        game.Tap("Bar/Skills");
        game.Settle();
        game.Tap("SecondWind/Card");
        game.Settle();
        game.Tap("Buttons/Equip");
        game.Settle();
        Assert.Equal(before, Slots());

        game.Tap("Exchange/Cards/Stomp");
        game.Settle();
        game.Push(Key.Escape);
        game.Settle();

        Assert.Equal(before.Select(static slot => slot.Key == "Stomp" ? slot with { Key = "SecondWind" } : slot), Slots());
        Assert.NotNull(Hero.GetSkillControllerBySkillID(Skill("SecondWind").ID));

        static List<SlotContent> Slots() => [.. HeroSaveData.Find(PartySaveData.LeaderID)!.EquippedSkills.OrderBy(static entry => entry.SlotIndex)
            .Select(static entry => new SlotContent(entry.SlotIndex, SkillSaveData.Find(entry.SkillID)!.Row!.Key))];
    }

    [Fact]
    public void Each_skill_announces_what_its_next_level_changes_in_its_text()
    {
        using var game = MissionScene.Play(20);
        Assert.All(SkillInventoryView.GetPreviewSkillDatas(), row =>
        {
            var skill = SkillSaveData.Find(row.ID) ?? ItemSystem.GetNewSkill(row.ID, amount: 1, isNew: false);
            while (skill.Level < SkillData.MaxLevel)
            {
                var changes = SkillGain.Describe(row, skill.Level).Split(": ")[1].Split(", ").Select(change => change.Split(" → ")).ToList();
                Assert.All(changes, change => Assert.Contains(change[0], SkillData.GetSkillDescription(row)));
                skill.Edit(static skill => skill.Level++);
                Assert.All(changes, change => Assert.Contains(change[1], SkillData.GetSkillDescription(row)));
            }
        });
    }

    [Fact]
    public void A_filter_keeps_the_skills_for_any_weapon_and_emptying_reaches_the_fight_at_the_close()
    {
        using var game = MissionScene.Play(20);
        game.Tap("Bar/Skills");
        game.Settle();
        game.Tap("Filter_Bow");
        var shown = Scene.FindAll<SkillCard_Inventory>().ConvertAll(card => card.SkillData!.Key);
        Assert.Equal((true, true, false), (shown.Contains("Multishot"), shown.Contains("Stomp"), shown.Contains("BladeGuard")));

        game.Tap("UnequipAll");
        game.Settle();
        Assert.Contains(Bar, card => card.SkillData is not null);
        game.Tap("Confirm");
        game.Settle();
        game.Push(Key.Escape);
        game.Settle();
        Assert.Null(Hero.GetSkillControllerBySkillID(102));
        Assert.All(Bar, card => Assert.Null(card.SkillData));
    }

    [Fact]
    public void In_a_fight_the_bar_marks_each_cast_and_veils_the_skill_until_it_is_back()
    {
        using var game = MissionScene.Play(20);
        Hero.SetDamageImmunity(1000f);
        Arena.AddFoe("OrcRecruit", Hero.Transform.Position + Vector3.UnitZ * 3f, level: 100).SetToAlert(invokeOthers: false);
        var cards = Bar.OfType<SkillCard_Equipped_Gameplay>().Where(card => card.SkillData is not null).ToList();
        var seen = cards.ToDictionary(card => card, _ => new List<string>());

        for (var end = Time.Now + 14f; Time.Now < end; game.Step())
        {
            foreach (var (card, looks) in seen)
                looks.Add(card.IsCastingShown ? "casting" : card.CooldownBG.Fill.Amount > 0f ? card.CooldownText.Text : "ready");
            if (seen.Values.All(looks => looks.Contains("4")))
                GameActorContainer.ForceDestroyAllEnemies(); // or each would be cast again at once
        }

        Assert.Equal(4, seen.Count);
        Assert.All(seen.Values, looks => Assert.Superset(new HashSet<string> { "casting", "4", "2", $"{0.5f}", "ready" }, looks.ToHashSet()));
    }

    [Fact]
    public void Whoever_equips_a_skill_for_another_weapon_is_told()
    {
        using var game = MissionScene.Play(20);
        HeroSaveData.Find(PartySaveData.LeaderID)!.UnEquipSkill(102);
        ItemSystem.GetNewSkill(Skill("Multishot").ID, amount: 1, isNew: false);
        foreach (var step in new[] { "Bar/Skills", "Multishot/Card", "Buttons/Equip" })
        {
            game.Tap(step);
            game.Settle();
        }

        Assert.Equal(Translate.T("HintMessage/SkillNeedsWeapon"), CommonSteps.Toast);
    }

    [Fact]
    public void The_bar_counts_a_recharge_down_and_warns_of_a_wrong_weapon()
    {
        using var game = MissionScene.Play(5);
        ItemSystem.GetNewSkill(Skill("Multishot").ID, amount: 1, isNew: false).SetToEquip(Hero.CharacterData!.ID, SkillSlots.GetFreeSlotIndex());
        Assert.Equal(["Multishot"], Bar.Where(card => card.EquipmentNotMatchWarning.Active).Select(card => card.SkillData!.Key));

        var card = (SkillCard_Equipped_Gameplay)Bar.Single(card => card.SkillData?.ID == 102);
        var skill = Hero.GetSkillControllerBySkillID(102)!;
        skill.RestoreCooldownState(2.4f);
        Assert.Equal("2", card.CooldownText.Text);
        Assert.Equal(2.4f / skill.SkillData!.GetCooldown(), card.CooldownBG.Fill.Amount, 0.001f);
        skill.ChangeElasedCooldown(-1.7f);
        Assert.Equal($"{0.7f}", card.CooldownText.Text);

        skill.StartSkill();
        skill.EndSkill();
        PartySaveData.GetPartySaveData().AddExperience(1);
        game.Step(0.1f);
        Assert.True(card.IsCastingShown);
        game.Settle();
        Assert.False(card.IsCastingShown);
    }

    /// <summary>The first book has brought its skill.</summary>
    private static void FinishShopTour()
    {
        TutorialSaveData.TryRecordSkillShopOpened();
        ItemSystem.GetNewSkill(102, amount: 1, isNew: true);
        TutorialSaveData.TryRecordSkillShopChestPurchased();
        TutorialSaveData.TryRecordSkillShopLuckyDrawClosed();
        TutorialSaveData.TryRecordSkillShopClosed();
    }

    private sealed record SlotContent(int Slot, string Key);
}
