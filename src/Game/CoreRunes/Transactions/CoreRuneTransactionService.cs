/*
 * Answers what operations on runes cost and whether they are possible, and carries them out. The
 * methods that change something check the feature, the request and the price first, and all end in
 * Commit, which runs a Transaction and then announces the change. CraftMixed and Merge settle
 * their random results before the transaction opens, while Reforge changes the rune inside it,
 * after Remember. Prices come from CoreRunePrices, rolls from CoreRuneRollService, and the goods
 * lie behind the inventory gateway.
 */
using Velmoor.Game.CoreRunes.Catalog;
using Velmoor.Game.CoreRunes.Records;
using Velmoor.Game.CoreRunes.Rolls;
using Velmoor.Game.Data.Columns;
using Velmoor.Game.Gear;
using Velmoor.Game.Items.Rows;

namespace Velmoor.Game.CoreRunes.Transactions;

/// <summary>
/// All that costs or yields something: crafting, merging, rerolling, locking, salvaging and the memory exchange. Each either
/// happens whole, or throws and leaves the account as it was.
/// </summary>
public sealed class CoreRuneTransactionService(
    CoreRuneCandidatePool candidatePool, CoreRuneRollService rollService, ICoreRuneInventoryGateway inventory, bool enforceFeatureAvailability)
{
    [KeyOf(typeof(RawItemData))] public const string CoreEmbryoKey = "CoreEmbryo";
    [KeyOf(typeof(RawItemData))] public const string CoreMemoryKey = "CoreMemory";
    [KeyOf(typeof(RawItemData))] public const string RuneDustKey = "RuneDust";
    [KeyOf(typeof(RawItemData))] public const string LockStoneKey = "LockStone";
    [KeyOf(typeof(RawItemData))] public const string RuneEssenceKey = "RuneEssence";
    [KeyOf(typeof(RawItemData))] public const string RekindlingCatalystKey = "RekindlingCatalyst";
    /// <summary>
    /// The name of the family follows, and GetResourceName parses it back, so renaming a member of
    /// the enum changes the key.
    /// </summary>
    public const string FamilyEmbryoPrefix = "FamilyCoreEmbryo_";

    /// <summary>For one rune, of a family or not.</summary>
    public const long CraftGoldCost = 50_000;

    /// <summary>
    /// Each thread gets its own service. It is made on first use, because an initializer of a
    /// thread-static field runs on one thread only.
    /// </summary>
    [ThreadStatic] private static CoreRuneTransactionService? _default;

    /// <summary>
    /// Handlers are kept by thread too: one hears only the changes committed on the thread where it
    /// subscribed.
    /// </summary>
    [field: ThreadStatic]
    public static event Action? OnInventoryChanged;

    public static CoreRuneTransactionService Default =>
        _default ??= new(CoreRuneContentCatalog.CreatePool(), new(), new SaveHandlerCoreRuneInventoryGateway(), enforceFeatureAvailability: true);

    /// <summary>
    /// A service made without enforcement works even while runes are off.
    /// </summary>
    public bool IsFeatureUnavailable => enforceFeatureAvailability && !CoreRuneFeature.IsEnabled;

    public static string GetFamilyEmbryoKey(CoreRuneFamily family) =>
        family == CoreRuneFamily.None ? throw new ArgumentOutOfRangeException(nameof(family)) : FamilyEmbryoPrefix + family;

    /// <summary>In the order of the bag.</summary>
    public List<CoreRuneSaveData> GetAllRunes() => IsFeatureUnavailable ? [] :
    [
        .. inventory.GetAllRunes()
            .OrderByDescending(static rune => rune.EquipmentPosition == EquipmentPosition.Equipped)
            .ThenByDescending(static rune => rune.IsFamilyLimitedCraft)
            .ThenBy(static rune => rune.Family)
            .ThenBy(static rune => rune.KEY, StringComparer.Ordinal),
    ];

    public long GetGold() => inventory.GetGold();

    /// <summary>
    /// While runes are off their materials count as zero; other items are still read.
    /// </summary>
    public int GetRawItemAmount(string key) => IsFeatureUnavailable && CoreRuneFeature.IsMaterialKey(key) ? 0 : inventory.GetRawItemAmount(key);

    /// <returns>False for a key without a row.</returns>
    public bool TryGetRawItemAmount(string key, out int amount)
    {
        try
        {
            amount = GetRawItemAmount(key);
            return true;
        }
        catch (CoreRuneRawItemDefinitionMissingException)
        {
            amount = 0;
            return false;
        }
    }

    /// <param name="family">None for a random rune, here and below.</param>
    public CoreRuneCraftCost GetCraftCost(CoreRuneFamily family) => family == CoreRuneFamily.None
        ? new(CoreEmbryoKey, EmbryoAmount: 1, AdditionalCoreEmbryoAmount: 0, RuneEssence: 0, CraftGoldCost)
        : new(GetFamilyEmbryoKey(family), EmbryoAmount: 1, AdditionalCoreEmbryoAmount: 1, RuneEssence: 0, CraftGoldCost);

    public bool CanAffordCraft(CoreRuneFamily family, int quantity = 1) =>
        CanAffordMixedCraft(family, quantity, FamilyEmbryosFor(family, quantity));

    /// <summary>
    /// The refusal comes first, so the price is worked out only for amounts that a craft would
    /// accept.
    /// </summary>
    public bool CanAffordMixedCraft(CoreRuneFamily family, int coreEmbryoAmount, int familyEmbryoAmount) =>
        Refusals.OfCraft(family, coreEmbryoAmount, familyEmbryoAmount) is null
        && CanAfford(CraftPrice(family, coreEmbryoAmount, familyEmbryoAmount));

    /// <summary>
    /// This looks at the price alone, not at refusals or at whether runes are on.
    /// </summary>
    public List<CoreRuneResourceShortage> GetCraftShortages(CoreRuneFamily family, int coreEmbryoAmount, int familyEmbryoAmount) =>
        CraftPrice(family, coreEmbryoAmount, familyEmbryoAmount).FindShortages(inventory);

    /// <summary>
    /// Prices grow evenly with the quantity, so the price of one rune is enough to count with. The
    /// smaller number fits an int, because maximumQuantity is one.
    /// </summary>
    public int GetMaximumCraftableQuantity(CoreRuneFamily family, int maximumQuantity) => maximumQuantity >= 1 && CanAffordCraft(family)
        ? (int)Math.Min(maximumQuantity, CraftPrice(family, 1, FamilyEmbryosFor(family, 1)).CountAffordable(inventory))
        : 0;

    public CoreRuneReforgeCost GetRerollAllCost(CoreRuneSaveData rune)
    {
        rune.EnsureValidAffixShape();
        return CoreRunePrices.GetRerollAllUnlockedCost(rune.CountLockedSupports());
    }

    public bool CanAffordSingleReroll() => CanAfford(PriceOf(CoreRunePrices.GetSingleSupportRerollCost()));

    /// <summary>
    /// While runes are off the answer is false without a look at the rune, whose shape
    /// GetRerollAllCost would check.
    /// </summary>
    public bool CanAffordRerollAll(CoreRuneSaveData rune) => !IsFeatureUnavailable && CanAfford(PriceOf(GetRerollAllCost(rune)));

    public bool CanMerge(IReadOnlyList<CoreRuneSaveData> runes) =>
        !IsFeatureUnavailable && Refusals.OfMerge(runes, inventory.GetAllRunes()) is null;

    public CoreRuneSaveData CreateMergePreview(CoreRuneSaveData target)
    {
        Check();
        return rollService.CreateMergePreview(target, candidatePool);
    }

    public CoreRuneSaveData CraftRandom() => Craft(CoreRuneFamily.None, 1)[0];

    public CoreRuneSaveData CraftFamily(CoreRuneFamily family) => family == CoreRuneFamily.None
        ? throw new ArgumentException("Family crafting requires a concrete family.", nameof(family))
        : Craft(family, 1)[0];

    public List<CoreRuneSaveData> Craft(CoreRuneFamily family, int quantity) => quantity < 1
        ? throw new ArgumentOutOfRangeException(nameof(quantity), "Craft quantity must be at least one.")
        : CraftMixed(family, quantity, FamilyEmbryosFor(family, quantity));

    /// <summary>One rune for each core embryo. The last ones are of the family, one for each of its embryos.</summary>
    public List<CoreRuneSaveData> CraftMixed(CoreRuneFamily family, int coreEmbryoAmount, int familyEmbryoAmount)
    {
        Check(Refusals.OfCraft(family, coreEmbryoAmount, familyEmbryoAmount));
        var price = CraftPrice(family, coreEmbryoAmount, familyEmbryoAmount);
        price.EnsureAffordable(inventory);
        // Five core and two family embryos give three random runes, then two of the family. ToList
        // rolls them once and before the payment; a lazy sequence would roll new runes at each
        // reading.
        var runes = Enumerable.Repeat(CoreRuneFamily.None, coreEmbryoAmount - familyEmbryoAmount)
            .Concat(Enumerable.Repeat(family, familyEmbryoAmount)).Select(CreateCraftedRune).ToList();
        Commit(transaction =>
        {
            transaction.Pay(price);
            runes.ForEach(transaction.Add);
        });
        return runes;
    }

    /// <summary>The first rune may rise by one rarity. The other two and the catalyst are used up whether it does or not.</summary>
    public CoreRuneMergeResult Merge(IReadOnlyList<CoreRuneSaveData> runes, bool useRekindlingCatalyst)
    {
        Check(Refusals.OfMerge(runes, inventory.GetAllRunes()));
        var price = new Price((RekindlingCatalystKey, useRekindlingCatalyst ? 1 : 0));
        price.EnsureAffordable(inventory);

        // A screen may change its list when it hears that a rune is gone.
        var (target, materials) = (runes[0], runes.Skip(1).ToList());
        var rarity = target.GetRarity();
        var succeededAtOnce = rollService.RollMergeSucceeded(rarity);
        // The second roll happens only after a failed first one. At 80 percent it lifts the chance
        // to 96, as 20 percent of 20 still fail.
        var succeeded = succeededAtOnce || (useRekindlingCatalyst && rollService.RollMergeSucceeded(rarity));
        // Made before the transaction, so that a failure here costs nothing.
        var risen = succeeded ? rollService.CreateMergePreview(target, candidatePool) : null;
        Commit(transaction =>
        {
            transaction.Pay(price);
            materials.ForEach(transaction.Remove);
            // A failed merge leaves the target as it is, so it needs no saving.
            if (risen is null)
                return;
            // Remember has to come before the change, so that the old values can be put back. The
            // target itself is changed rather than exchanged for risen, so references to it stay
            // good.
            transaction.Remember(target);
            (target.Rarity, target.Tier, target.SavedAffixes) = (risen.Rarity, risen.Tier, risen.SavedAffixes);
            inventory.SaveRune(target);
        });
        return new(target, rarity, succeeded, succeededAtOnce, useRekindlingCatalyst);
    }

    public AffixSave RerollSingle(CoreRuneSaveData rune, int supportIndex) =>
        Reforge(rune, PriceOf(CoreRunePrices.GetSingleSupportRerollCost()), () =>
        rollService.RerollSupportAffix(rune, candidatePool, supportIndex));

    /// <summary>
    /// The result is empty when all supports are locked. The throw then comes from inside the
    /// transaction, before the price is paid.
    /// </summary>
    public List<AffixSave> RerollAllUnlocked(CoreRuneSaveData rune) => Reforge(rune, PriceOf(GetRerollAllCost(rune)), () =>
        rollService.RerollAllUnlockedSupportAffixes(rune, candidatePool) is [_, ..] rolled
            ? rolled
            : throw new InvalidOperationException("At least one support affix must remain unlocked to reroll."));

    /// <returns>Whether the support is locked now.</returns>
    public bool ToggleLock(CoreRuneSaveData rune, int supportIndex) => Reforge(rune, new Price(), () =>
    {
        var support = rune.GetSupportAffixes().ElementAtOrDefault(supportIndex) ?? throw new ArgumentOutOfRangeException(nameof(supportIndex));
        // Only locking is limited; unlocking works at any count.
        if (!support.isLocked && rune.CountLockedSupports() >= CoreRuneSaveData.MaxLockedSupports)
            throw new InvalidOperationException("A core rune can lock at most three support affixes.");
        return support.isLocked = !support.isLocked;
    });

    public CoreRuneDisenchantResult Salvage(CoreRuneSaveData rune) => SalvageMany([rune]);

    /// <summary>Also runes that are worn.</summary>
    public CoreRuneDisenchantResult SalvageMany(IReadOnlyList<CoreRuneSaveData> runes)
    {
        Check(Refusals.OfSalvage(runes, inventory.GetAllRunes()));
        // Worked out before anything is removed, and it checks the shape of each rune. One family
        // rune and one plain one give 16 memory, 100 dust and 20,000 gold. Aggregate has no seed,
        // so it needs at least one rune.
        var yield = runes.Select(CoreRunePrices.CalculateDisenchantResult).Aggregate(static (sum, one) => sum + one);
        Commit(transaction =>
        {
            // A copy, since a screen may change its own list while runes are removed.
            runes.ToList().ForEach(transaction.Remove);
            transaction.GiveMaterial(CoreMemoryKey, yield.CoreMemory);
            transaction.GiveMaterial(RuneDustKey, yield.RuneDust);
            transaction.GiveGold(yield.Gold);
        });
        return yield;
    }

    /// <param name="family">Counts only for a family's embryos.</param>
    public CoreRuneMemoryExchangeQuote ExchangeMemory(CoreRuneMemoryExchangeType exchangeType, CoreRuneFamily family, int amount)
    {
        var isOfFamily = exchangeType == CoreRuneMemoryExchangeType.FamilyCoreEmbryo;
        // With null only the switch is checked, so the family is ignored for plain embryos.
        Check(isOfFamily ? Refusals.OfFamily(family) : null);
        if (isOfFamily && family == CoreRuneFamily.None)
            throw new ArgumentException("Family embryo exchange requires a concrete family.", nameof(family));

        var quote = CoreRunePrices.QuoteMemoryExchange(exchangeType, inventory.GetRawItemAmount(CoreMemoryKey), amount);
        var price = new Price((CoreMemoryKey, quote.TotalMemoryCost));
        price.EnsureAffordable(inventory);
        Commit(transaction =>
        {
            transaction.Pay(price);
            transaction.GiveMaterial(isOfFamily ? GetFamilyEmbryoKey(family) : CoreEmbryoKey, amount);
        });
        return quote;
    }

    private static int FamilyEmbryosFor(CoreRuneFamily family, int quantity) => family == CoreRuneFamily.None ? 0 : quantity;

    /// <summary>
    /// CraftGoldCost is a long, so the product is counted in 64 bits. For None the last key names
    /// no real family, and FamilyEmbryosFor gives it zero.
    /// </summary>
    private static Price CraftPrice(CoreRuneFamily family, int coreEmbryos, int familyEmbryos) =>
        new((Price.GoldKey, coreEmbryos * CraftGoldCost), (CoreEmbryoKey, coreEmbryos), (FamilyEmbryoPrefix + family, familyEmbryos));

    private static Price PriceOf(CoreRuneReforgeCost cost) =>
        new((RuneDustKey, cost.RuneDust), (LockStoneKey, cost.LockStones), (Price.GoldKey, cost.Gold));

    private bool CanAfford(Price price) => !IsFeatureUnavailable && price.FindShortages(inventory) is [];

    /// <summary>
    /// The argument is worked out before this runs, yet while runes are off the message about that
    /// wins over the refusal.
    /// </summary>
    private void Check(Exception? refusal = null)
    {
        if (IsFeatureUnavailable)
            throw new InvalidOperationException("Core rune system is not available in this release.");
        if (refusal is not null)
            throw refusal;
    }

    private CoreRuneSaveData CreateCraftedRune(CoreRuneFamily family)
    {
        // 32 hexadecimal digits without dashes, new for each rune.
        var key = Guid.NewGuid().ToString("N");
        var rune = family == CoreRuneFamily.None
            ? rollService.RollRandomCoreRune(candidatePool, key)
            : rollService.RollFamilyCoreRune(family, candidatePool, key);
        rune.amount = 1;
        return rune;
    }

    /// <summary>
    /// Shared by both rerolls and ToggleLock, which pass their change as a function. It runs
    /// between Remember and Pay, so a throw from it comes after the old state is kept and before
    /// anything is paid.
    /// </summary>
    private T Reforge<T>(CoreRuneSaveData rune, Price price, Func<T> change)
    {
        rune.EnsureValidAffixShape();
        price.EnsureAffordable(inventory);
        Check(Refusals.OfReforge(rune, inventory.GetAllRunes()));
        T result = default!;
        Commit(transaction =>
        {
            transaction.Remember(rune);
            result = change();
            transaction.Pay(price);
            inventory.SaveRune(rune);
        });
        return result;
    }

    private void Commit(Action<Transaction> steps)
    {
        new Transaction(inventory).Run(steps);
        // Reached only when the transaction went through, so a failure is not announced. A handler
        // that throws does so after the change is made.
        OnInventoryChanged?.Invoke();
    }
}
