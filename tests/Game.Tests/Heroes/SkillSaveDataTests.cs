using Velmoor.Game.Data;
using Velmoor.Game.DevTools;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Items;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Tests.Heroes;

public class SkillSaveDataTests
{
    [Theory]
    [InlineData(0, 9, 80, 100000, 10, 0, 0, null)]
    [InlineData(0, 10, 99, 100000, 10, 99, 100000, "AtMaxLevel")]
    [InlineData(0, 0, 0, 999, 0, 0, 999, "NotEnoughGold")]
    [InlineData(0, 0, 1, 1000, 0, 1, 1000, "NotEnoughSkillCard")]
    [InlineData(3, 3, 4, 75000, 9, 0, 0, null)] // an old top skill first rises to 8 for free
    public void A_level_costs_gold_and_cards(int rarity, int level, int cards, int gold, int levelAfter, int cardsLeft, int goldLeft, string? hint)
    {
        using var game = new GameHost();
        Arena.Open();
        var skill = SkillSaveData.Create(
            GameDataManager.Instance.GetAllGameData<SkillData>()!.First(row => row.Rarity == rarity), cards, isNew: false);
        skill.Level = level;
        Wallet.Add(CurrencyType.Gold, gold);

        skill.LevelUp();

        Assert.Equal((levelAfter, cardsLeft, cardsLeft, goldLeft),
            (skill.Level, skill.Amount, (int)skill.amount, (int)Wallet.Amount(CurrencyType.Gold)));
        Assert.Equal(hint is null ? null : Translate.T("HintMessage/" + hint), Scene.Find<HintMessage>()?.Message);
    }

    [Theory]
    [InlineData(4, 0, new int[0], new[] { 1, 2, 0, 3, 4, 5, 6, 7 })]
    [InlineData(5, 5, new[] { 3, 2 }, new[] { 2, 3, 0, 1, 4, 5, 6, 7 })]
    [InlineData(4, 50, new[] { 0, 4 }, new[] { 4, 1, 2, 3, 0, 5, 6, 7 })] // a skill in a locked slot doesn't move it
    public void Screens_show_taken_slots_first_and_locked_ones_last(int level, int mission, int[] taken, int[] order) => Assert.Equal(
        order, SkillSlots.GetSkillSlotDisplayOrder(
            level, mission, [.. taken.Select(slot => new EquippedSkillSaveData { SkillID = 1, SlotIndex = slot })]));

    [Fact]
    public void Skills_leave_slots_that_are_locked_or_taken_twice()
    {
        using var game = new GameHost();
        Arena.Open();
        var hero = HeroSaveData.UnlockHero(0);
        hero.EquipSkill(200, slotIndex: 7);
        hero.EquipSkill(200, slotIndex: 2);
        Assert.Equal(2, SkillSlots.GetFreeSlotIndex());

        hero.EquippedSkills.Add(new EquippedSkillSaveData { SkillID = 102, SlotIndex = 1 });

        Assert.Equal([(200, 1), (102, 2)], HeroSaveData.GetHeroSaveData(0)!.EquippedSkills.Select(entry => (entry.SkillID, entry.SlotIndex)));
        Assert.Equal(-1, SkillSlots.GetFreeSlotIndex());
    }
}
