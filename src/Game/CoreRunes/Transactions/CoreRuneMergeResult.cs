/*
 * Holds the outcome of a merge and derives the attempts, the rate and the new rarity from its
 * flags and PreviousRarity, not from MainRune, which has already risen after a success.
 */
using Velmoor.Game.CoreRunes.Records;
using Velmoor.Game.CoreRunes.Rolls;

namespace Velmoor.Game.CoreRunes.Transactions;

/// <summary>How a merge went. The main rune is kept either way.</summary>
public sealed record CoreRuneMergeResult(
    CoreRuneSaveData MainRune, int PreviousRarity, bool Succeeded, bool FirstAttemptSucceeded, bool RekindlingCatalystConsumed)
{
    /// <summary>
    /// The catalyst is used up even when the first attempt succeeds, so its use alone does not mean
    /// a retry.
    /// </summary>
    public bool Retried => RekindlingCatalystConsumed && !FirstAttemptSucceeded;
    public int AttemptCount => Retried ? 2 : 1;
    public int SuccessRatePercent => CoreRuneRollService.GetMergeSuccessRate(PreviousRarity);
    public int ResultRarity => Succeeded ? PreviousRarity + 1 : PreviousRarity;
}
