/*
 * Holds the fixed price tables of the rune system and the arithmetic on them; it takes and gives
 * nothing itself. CoreRuneTransactionService asks here for a cost, a yield or a quote and then
 * moves the goods in a transaction. A quote is a snapshot: it keeps the memory that was available
 * when it was made and derives the rest from that.
 */
using Velmoor.Game.CoreRunes.Records;

namespace Velmoor.Game.CoreRunes.Rolls;

/// <summary>What rerolls and embryos cost, and what a rune salvages for.</summary>
public static class CoreRunePrices
{
    public const long SalvageGold = 10_000;
    public const int CoreEmbryoMemoryCost = 30;
    public const int FamilyCoreEmbryoMemoryCost = 90;

    public static CoreRuneReforgeCost GetSingleSupportRerollCost() => new(RuneDust: 30, LockStones: 0, Gold: 10_000);

    /// <summary>
    /// Each lock lowers the dust by 20 and the gold by 10,000, and raises the lock stones from 0 to
    /// 1, 3 and 7.
    /// </summary>
    public static CoreRuneReforgeCost GetRerollAllUnlockedCost(int lockedSupportCount) => lockedSupportCount switch
    {
        0 => new(RuneDust: 120, LockStones: 0, Gold: 50_000),
        1 => new(RuneDust: 100, LockStones: 1, Gold: 40_000),
        2 => new(RuneDust: 80, LockStones: 3, Gold: 30_000),
        3 => new(RuneDust: 60, LockStones: 7, Gold: 20_000),
        _ => throw new ArgumentOutOfRangeException(nameof(lockedSupportCount), "Locked support count must be between 0 and 3."),
    };

    public static CoreRuneDisenchantResult CalculateDisenchantResult(CoreRuneSaveData rune)
    {
        // A malformed rune throws here, before a yield is worked out for it.
        rune.EnsureValidAffixShape();
        return rune.IsFamilyLimitedCraft
            ? new(CoreMemory: 10, RuneDust: 60, RuneEssence: 0, SalvageGold)
            : new(CoreMemory: 6, RuneDust: 40, RuneEssence: 0, SalvageGold);
    }

    public static int GetMemoryExchangeCost(CoreRuneMemoryExchangeType exchangeType) => exchangeType switch
    {
        CoreRuneMemoryExchangeType.CoreEmbryo => CoreEmbryoMemoryCost,
        CoreRuneMemoryExchangeType.FamilyCoreEmbryo => FamilyCoreEmbryoMemoryCost,
    };

    /// <summary>
    /// It does not refuse a sum that is too high; the caller reads CanAfford or checks the price
    /// itself.
    /// </summary>
    public static CoreRuneMemoryExchangeQuote QuoteMemoryExchange(
        CoreRuneMemoryExchangeType exchangeType, int availableCoreMemory, int requestedAmount)
    {
        ArgumentOutOfRangeException.ThrowIfNegative(availableCoreMemory);
        ArgumentOutOfRangeException.ThrowIfNegativeOrZero(requestedAmount);
        return new(exchangeType, requestedAmount, GetMemoryExchangeCost(exchangeType), availableCoreMemory);
    }
}

public sealed record CoreRuneReforgeCost(int RuneDust, int LockStones, long Gold);

public sealed record CoreRuneDisenchantResult(int CoreMemory, int RuneDust, int RuneEssence, long Gold)
{
    /// <summary>
    /// Checked, so a sum too large for its type throws instead of turning negative.
    /// </summary>
    public static CoreRuneDisenchantResult operator +(CoreRuneDisenchantResult a, CoreRuneDisenchantResult b) =>
        checked(new(a.CoreMemory + b.CoreMemory, a.RuneDust + b.RuneDust, a.RuneEssence + b.RuneEssence, a.Gold + b.Gold));
}

public enum CoreRuneMemoryExchangeType
{
    CoreEmbryo = 0,
    FamilyCoreEmbryo = 1,
}

/// <summary>What so many embryos would cost in core memory.</summary>
public sealed record CoreRuneMemoryExchangeQuote(
    CoreRuneMemoryExchangeType ExchangeType, int RequestedAmount, int MemoryCostPerUnit, int AvailableCoreMemory)
{
    /// <summary>In 64 bits: a total that wrapped around would be affordable.</summary>
    public long TotalMemoryCost => (long)RequestedAmount * MemoryCostPerUnit;

    public bool CanAfford => AvailableCoreMemory >= TotalMemoryCost;
    /// <summary>
    /// The cast cannot overflow, since an affordable total is no larger than an int. With 100
    /// memory, two family embryos cost 180, so the 100 stay and MaxAffordableAmount is 1.
    /// </summary>
    public int RemainingCoreMemory => CanAfford ? AvailableCoreMemory - (int)TotalMemoryCost : AvailableCoreMemory;
    public int MaxAffordableAmount => AvailableCoreMemory / MemoryCostPerUnit;
}
