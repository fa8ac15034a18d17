using Velmoor.Engine.Animation;
using Velmoor.Engine.Sprites;
using Velmoor.Game.Data;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Cards;
using Velmoor.Game.Items.FlyOuts;
using Velmoor.Game.Items.RewardViews;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Levels.Props.Labels;
using Velmoor.Game.Missions.Npcs;

namespace Velmoor.Game.Levels.Props.Tasks;

/// <summary>What the two kinds of tasks share: how they show their reward, pay it and say thank you.</summary>
internal static class TaskReward
{
    /// <summary>A finished task stays this long before it goes or is switched off.</summary>
    public const float CompletedDisableDelaySeconds = 5f;

    private const string CompletedAnimationState = "QuestCompleted";
    private const int MostFlyingIcons = 20;

    public static GetItemsData? ResolveRewardData(string key) => GameDataManager.IsInitialized && !string.IsNullOrWhiteSpace(key)
        ? GameDataManager.Instance.GetGameDataWithKey<GetItemsData>(key)
        : null;

    public static void Show(MapPropLabel_RawItemTurnIn label, Sprite? requiredIcon, string rewardKey)
    {
        var reward = ResolvePrimaryRewardItem(rewardKey);
        label.SetIcons(requiredIcon, ResolveRewardIcon(reward), GetPrimaryRewardAmountText(reward));
    }

    /// <param name="isClaimed">The player has pressed a button for it. Otherwise it is shown when he has the peace to look.</param>
    public static void Grant(GetItemsData reward, Transform from, bool isClaimed = true)
    {
        var items = GetItemsData.FetchGetItemList(reward.GetItems);
        PlayRewardBursts(items, from);
        if (isClaimed)
            GetItemHandler.GetItemsFromDataSource(reward);
        else
            UnseenRewards.Grant(items, reward.GetItemViewID);
    }

    public static void ApplyCompletedPresentation(NPC? person)
    {
        person.OrNull()?.ShowCompletedDialogue();
        person.OrNull()?.Find<Animator>()?.Play(CompletedAnimationState);
    }

    /// <summary>The first entry stands for the whole reward.</summary>
    private static GetItem? ResolvePrimaryRewardItem(string key) =>
        GetItemsData.FetchGetItemList(ResolveRewardData(key)?.GetItems).FirstOrDefault();

    private static Sprite? ResolveRewardIcon(GetItem? reward) => reward is null ? null : ItemLook.Of(reward).Icon;

    private static string GetPrimaryRewardAmountText(GetItem? reward) =>
        reward is null ? "" : GetItemsData.ResolveRewardAmount(reward).ToString();

    private static void PlayRewardBursts(List<GetItem> items, Transform from)
    {
        foreach (var kind in (ItemType[])[ItemType.Gold, ItemType.Gems])
        {
            var sum = items.Where(item => item.itemType == kind).Sum(GetItemsData.ResolveRewardAmount);
            if (sum > 0)
                CoinBurstController.Instance?.PlayCoinBurst(kind, from, Math.Min(sum, MostFlyingIcons));
        }
    }
}
