using Velmoor.Engine.Json;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Save;

namespace Velmoor.Game.Missions.Tutorial;

/// <summary>What buying the tutorial's chest will store. Nothing in the account changes by planning it.</summary>
public sealed class TutorialChestPurchasePlan
{
    /// <summary>Stored together or not at all. Without any, there is nothing left to do.</summary>
    public List<ISaveDataInstance> Records { get; } = [];

    /// <summary>By a record's save path, the only fields of it to store.</summary>
    public Dictionary<string, string[]> Fields { get; } = [];

    /// <summary>The skill or piece that is granted, if any.</summary>
    public ISaveDataInstance? Reward { get; private init; }

    /// <summary>The player has the reward already: only the tour is moved on.</summary>
    public bool RecoveredExistingReward { get; private init; }

    /// <summary>The player has no key, and gets the chest all the same.</summary>
    public bool UsedFreeRecovery { get; private init; }

    public static TutorialChestPurchasePlan Create(
        TutorialChestKind kind, int missionId, TutorialSaveData? tutorial, CurrencySaveData? currency,
        ISaveDataInstance? existingReward, ISaveDataInstance? newReward)
    {
        var tour = new ShopTour(kind);
        if (missionId != tour.MissionId || tutorial is null || currency?.KEY != TutorialChestPurchase.Currency(kind).ToString())
            throw new InvalidOperationException("Tutorial chest is not eligible for this mission/currency.");
        if (tour.ChestPurchased(tutorial) && tour.Stage(tutorial) > SkillShopTutorialStage.ShopOpened)
            return new TutorialChestPurchasePlan();

        var plan = tour.ChestPurchased(tutorial) || existingReward is not null
            ? new TutorialChestPurchasePlan { RecoveredExistingReward = true }
            : new TutorialChestPurchasePlan { Reward = Checked(newReward, kind), UsedFreeRecovery = currency.amount < 1 };
        if (plan is { Reward: not null, UsedFreeRecovery: false }) // keys earned or spent while the commit waits are merged in
            plan.Records.Add(new CurrencySaveData { KEY = currency.KEY, amount = currency.amount - 1 });
        if (plan.Reward is not null)
            plan.Records.Add(plan.Reward);

        var moved = Copy(tutorial);
        tour.Stage(moved) = plan.RecoveredExistingReward
            ? SkillShopTutorialStage.LuckyDrawClosed
            : SkillShopTutorialStage.TutorialChestPurchased;
        tour.ChestPurchased(moved) = true;
        tour.UsedFreeRecovery(moved) |= plan.UsedFreeRecovery;
        plan.Records.Add(moved);
        plan.Fields[moved.GetSavePath()] = tour.IsEquipment
            ? [nameof(moved.EquipmentShopTutorialChestPurchased), nameof(moved.EquipmentShopStage), nameof(moved.EquipmentShopUsedFreeRecovery)]
            : [nameof(moved.SkillShopTutorialChestPurchased), nameof(moved.SkillShopStage), nameof(moved.SkillShopUsedFreeRecovery)];
        return plan;
    }

    private static ISaveDataInstance Checked(ISaveDataInstance? reward, TutorialChestKind kind) => (reward, kind) switch
    {
        (null, _) => throw new InvalidOperationException("Tutorial reward data is unavailable."),
        (SkillSaveData, TutorialChestKind.Skill) or (UniqueEquipmentSaveData, TutorialChestKind.Equipment) => reward,
        _ => throw new InvalidOperationException("Tutorial reward type does not match the chest."),
    };

    private static TutorialSaveData Copy(TutorialSaveData record) =>
        JsonFormat.Records.Read<TutorialSaveData>(JsonFormat.Records.Write(record))!;
}
