using Velmoor.Engine.Input;
using Velmoor.Engine.Ui;
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.EndlessDungeon.Rows;
using Velmoor.Game.Gear.Details;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Cards;
using Velmoor.Game.Items.Grants;
using Velmoor.Game.Items.Inventory;
using Velmoor.Game.Items.Purchases;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Missions.Rows;
using Velmoor.Game.Missions.Wanted;
using Velmoor.Game.Shop.Rows;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Tests.Items;

public class EveryRewardTests
{
    [Fact]
    public void Every_reward_of_the_tables_arrives_as_promised_and_is_there_after_a_restart()
    {
        var granted = new Dictionary<ItemLook, long>();
        var found = KilledGames.During(
            missionID: 20,
            prepare: _ =>
            {
                var rewards = AllRewards().DistinctBy(item => (item.itemType, item.itemID, item.itemKey, item.tier, item.value, item.levelValue));
                Assert.All(rewards, GrantAndCompare);
                granted = Rewards.Holdings();
            },
            act: _ => { },
            look: _ => Rewards.Holdings());

        Assert.Equal(granted, found[0]);
    }

    [Fact]
    public void In_a_question_a_tap_on_any_reward_tells_what_it_is_for()
    {
        using var game = MissionScene.Play(20);
        var question = PurchaseConfirmationView.Open()!;
        question.ItemContainer.Active = true;
        Assert.All(AllRewards().DistinctBy(reward => reward.itemType), reward =>
        {
            Kit.In(question.ItemContainer).ShowRewards([reward]);
            game.Run(0.4f);
            game.Tap("Items/" + (reward.itemKey ?? $"{reward.itemType}"));
            game.Run(0.4f);
            Assert.True(Scene.FindAll<ItemInfoView>() is [{ PurposeText.Text.Length: > 0 }]
                || UIController.IsShowing(UniqueEquipmentCard_DetailView.TemplateName) || UIController.IsShowing("SkillDetailCard"));
            game.Push(Key.Escape);
            game.Run(0.4f);
        });
    }

    private static IEnumerable<GetItem> AllRewards() =>
        Rows<GetItemsData>().Select(row => row.GetItems)
            .Concat(Rows<LeaderboardRewardTierData>().Select(row => row.RewardItems))
            .Concat(Rows<EndlessDungeonFirstClearRewardSheetData>().Select(row => row.RewardItems))
            .SelectMany(GetItemsData.FetchGetItemList)
            .Concat(Rows<IAPData>().SelectMany(row => row.GetRewards()))
            .Concat(Rows<CharacterData>().SelectMany(WantedList.ResolveRewardItems))
            .Concat(Rows<MissionData>().SelectMany(row => SingleReward(row.GetItemsData)));

    private static IEnumerable<GetItem> SingleReward(string key) =>
        IAPData.TryParseSingleRewardKey(key, out var type, out var amount) ? [new GetItem { itemType = type, value = amount }] : [];

    private static void GrantAndCompare(GetItem reward)
    {
        var (promised, amount, before) = (ItemLook.Of(reward), GetItemsData.ResolveRewardAmount(reward), Rewards.Holdings());
        var progress = PartyProgress();
        Assert.True(GetItemHandler.CanGrant(reward) && promised is { Icon: not null, Name.Length: > 0 }, $"{reward.itemType} {reward.itemKey}");

        var shown = new List<GameItem>();
        GetItemHandler.OnGetItems += Note;
        GetItemHandler.GetItemsFromCode([reward], GetItemHandler.NoView);
        GetItemHandler.OnGetItems -= Note;

        if (reward.itemType == ItemType.Hero)
        {
            Assert.NotNull(HeroSaveData.Find(RewardRows.HeroID(reward)!.Value));
            return;
        }

        var cards = Rewards.Totals(shown);
        Assert.Equal(amount, cards.Values.Sum());
        if (!IsDrawn(reward.itemType))
            Assert.Equal(promised, Assert.Single(cards.Keys));
        if (reward.itemType == ItemType.Experience)
            Assert.NotEqual(progress, PartyProgress());
        else
            Assert.Equal(cards, Gains(before));

        void Note(List<GameItem> items, int view) => shown.AddRange(items);
    }

    private static bool IsDrawn(ItemType type) => type is ItemType.UpgradeMaterials
        or ItemType.LowUniqueEquipment or ItemType.LowUniqueEquipmentWithoutWeapon or ItemType.HighUniqueEquipment
        or ItemType.LowRaritySkill or ItemType.HighRaritySkill or ItemType.AllRaritySkill;

    private static (int, long) PartyProgress() =>
        (PartySaveData.PlayerLevel, PartySaveData.GetPartySaveData().currentExperience);

    private static Dictionary<ItemLook, long> Gains(Dictionary<ItemLook, long> before) => Rewards.Holdings()
        .Select(held => (held.Key, Gain: held.Value - before.GetValueOrDefault(held.Key)))
        .Where(change => change.Gain != 0)
        .ToDictionary();

    private static IReadOnlyList<T> Rows<T>() where T : class, IGameData => GameDataManager.Instance.GetAllGameData<T>()!;
}
