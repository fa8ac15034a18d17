using Velmoor.Game.Data;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Save;
using Velmoor.Game.Startup;

namespace Velmoor.Game.Missions.Tutorial;

/// <summary>Sells the chest that a tour of the shop leads to: one fixed reward for one key, or for nothing when there is no key.</summary>
public static class TutorialChestPurchase
{
    /// <summary>How long the shop waits for a purchase, in real time, before it lets the player go.</summary>
    public const float WaitTimeoutSeconds = 15f;

    /// <summary>The key of the record of the piece in the equipment chest.</summary>
    public const string EquipmentRewardKey = "TutorialEquipmentChest";

    [ThreadStatic] private static Dictionary<string, Task<TutorialChestPurchasePlan>>? _purchases;
    [ThreadStatic] private static HashSet<string>? _deferredGuidance;

    private static Dictionary<string, Task<TutorialChestPurchasePlan>> Purchases => _purchases ??= [];
    private static HashSet<string> DeferredGuidance => _deferredGuidance ??= [];

    public static CurrencyType Currency(TutorialChestKind kind) =>
        kind == TutorialChestKind.Skill ? CurrencyType.SilverSkillKey : CurrencyType.SilverKey;

    /// <summary>The reward row that says what is in the chest.</summary>
    public static string SourceKey(TutorialChestKind kind) =>
        kind == TutorialChestKind.Skill ? "TutorialCommonSkillBook" : "TutorialCommonEquipChest";

    public static string SessionKey(TutorialChestKind kind) => $"{SaveHandler.UserGuid}:{kind}";

    /// <summary>Whether nobody should point at this chest for now, because buying it has failed or hangs.</summary>
    public static bool IsGuidanceDeferred(TutorialChestKind kind) =>
        _deferredGuidance is { Count: > 0 } && _deferredGuidance.Contains(SessionKey(kind));

    public static void DeferGuidance(TutorialChestKind kind) => DeferredGuidance.Add(SessionKey(kind));

    public static void ResumeGuidance(TutorialChestKind kind) => DeferredGuidance.Remove(SessionKey(kind));

    public static bool IsPending(TutorialChestKind kind) => Purchases.GetValueOrDefault(SessionKey(kind)) is { IsCompleted: false };

    public static void ResetSession()
    {
        _purchases = null;
        _deferredGuidance = null;
    }

    /// <exception cref="InvalidOperationException">The chest can't be sold now.</exception>
    public static TutorialChestPurchasePlan Prepare(TutorialChestKind kind)
    {
        if (!GameManager.HasCompletedSaveLoad || !SaveHandler.IsInitialized || !GameDataManager.IsInitialized)
            throw new InvalidOperationException("Tutorial chest data is still loading.");

        var tutorial = TutorialSaveData.GetSave();
        var (existing, fresh) = tutorial is not null && new ShopTour(kind).ChestPurchased(tutorial) ? default
            : kind == TutorialChestKind.Skill ? FindSkill(ReadEntry(kind, ItemType.Skills))
            : FindEquipment(ReadEntry(kind, ItemType.UniqueEquipment));
        var wallet = CurrencySaveData.GetCurrencySave(Currency(kind));
        return TutorialChestPurchasePlan.Create(kind, MainMissionSaveData.CurrentMissionId, tutorial, wallet, existing, fresh);
    }

    /// <summary>Buys the chest. Whoever asks again meanwhile shares the same purchase.</summary>
    public static Task<TutorialChestPurchasePlan> PurchaseAsync(TutorialChestKind kind) =>
        IsPending(kind) ? Purchases[SessionKey(kind)] : Purchases[SessionKey(kind)] = CommitAsync(kind);

    private static async Task<TutorialChestPurchasePlan> CommitAsync(TutorialChestKind kind)
    {
        var account = SaveHandler.UserGuid;
        var plan = Prepare(kind);
        if (plan.Records.Count > 0)
            await SaveHandler.CommitAtomicallyAsync(plan.Records, fields: plan.Fields);
        if (SaveHandler.UserGuid != account)
            throw new InvalidOperationException("Account changed during tutorial purchase.");

        ResumeGuidance(kind);
        try
        {
            CurrencySaveData.NotifyAmountChanged(); // also when the shop has closed meanwhile
            TutorialSaveData.NotifyChestProgressChanged(equipment: kind == TutorialChestKind.Equipment);
        }
        catch (Exception failure) // the purchase is stored, whatever a screen makes of it
        {
            Log.Warning("[TutorialChestPurchase] Progress notification failed: " + failure.Message);
        }

        return plan;
    }

    private static GetItem ReadEntry(TutorialChestKind kind, ItemType type)
    {
        var row = GameDataManager.Instance.GetGameDataWithKey<GetItemsData>(SourceKey(kind));
        return GetItemsData.FetchGetItemList(row?.GetItems) is [{ value: 1 } entry] && entry.itemType == type
            ? entry
            : throw new InvalidOperationException("Tutorial chest must contain one valid authored reward.");
    }

    private static (ISaveDataInstance? Existing, ISaveDataInstance? New) FindSkill(GetItem entry) =>
        GetItemsData.ResolveRewardData<SkillData>(entry) is { Available: true } skill
            ? (SkillSaveData.Find(skill.ID), SkillSaveData.Create(skill, cards: 1, isNew: true))
            : throw new InvalidOperationException("Tutorial skill is unavailable.");

    private static (ISaveDataInstance? Existing, ISaveDataInstance? New) FindEquipment(GetItem entry)
    {
        if (GetItemsData.ResolveRewardData<EquipmentData>(entry) is not { Available: true } row)
            throw new InvalidOperationException("Tutorial equipment is unavailable.");
        if (SaveHandler.GetAll<UniqueEquipmentSaveData>().Find(owned => owned.ID == row.ID) is { } existing)
            return (existing, null);

        var piece = UniqueEquipmentSaveData.Create(row.ID, entry.tier, isNew: true);
        piece.KEY = EquipmentRewardKey;
        return (null, piece);
    }
}
