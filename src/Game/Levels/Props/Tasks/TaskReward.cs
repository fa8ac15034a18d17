using System.Globalization;
using Velmoor.Engine.Animation;
using Velmoor.Engine.Sprites;
using Velmoor.Game.Data;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Cards;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Missions.Npcs;
using Velmoor.Game.Ui.FlyOuts;

namespace Velmoor.Game.Levels.Props.Tasks;

/// <summary>What the two kinds of tasks share: how they show their reward, pay it and say thank you.</summary>
internal static class TaskReward
{
    /// <summary>A finished task stays this long before it goes or is switched off.</summary>
    public const float CompletedDisableDelaySeconds = 5f;

    private const string CompletedAnimationState = "QuestCompleted";
    private const int MostFlyingIcons = 20;

    public static GetItemsData? Find(string key) =>
        GameDataManager.IsInitialized && !string.IsNullOrWhiteSpace(key) ? GameDataManager.Instance.GetGameDataWithKey<GetItemsData>(key) : null;

    /// <summary>The first entry stands for the whole reward.</summary>
    public static (Sprite? Icon, string Amount) Preview(string key) => GetItemsData.FetchGetItemList(Find(key)?.GetItems) is [var first, ..]
        ? (ItemLook.Of(first).Icon, GetItemsData.ResolveRewardAmount(first).ToString(CultureInfo.InvariantCulture))
        : (null, "");

    public static void Grant(GetItemsData reward, Transform from)
    {
        var items = GetItemsData.FetchGetItemList(reward.GetItems);
        foreach (var kind in (ItemType[])[ItemType.Gold, ItemType.Gems])
        {
            if (items.Where(item => item.itemType == kind).Sum(GetItemsData.ResolveRewardAmount) is > 0 and var sum)
                CoinBurstController.Instance?.PlayCoinBurst(kind, from, Math.Min(sum, MostFlyingIcons));
        }

        GetItemHandler.GetItemsFromDataSource(reward);
    }

    public static void Thank(NPC? person)
    {
        person.OrNull()?.ShowCompletedDialogue();
        person.OrNull()?.Find<Animator>()?.Play(CompletedAnimationState);
    }
}
