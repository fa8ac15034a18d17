using Velmoor.Game.CoreRunes.Rolls;
using static Velmoor.Game.CoreRunes.Transactions.CoreRuneTransactionService;

namespace Velmoor.Game.CoreRunes.Views;

/// <summary>What lies on the extractor: embryos, some with a family's embryo beside them, or memory to be exchanged.</summary>
/// <param name="Exchanges">The embryos that memory shall buy.</param>
public readonly record struct CoreRuneRecipe(
    int Embryos = 0, CoreRuneFamily Family = CoreRuneFamily.None, int FamilyEmbryos = 0, int Exchanges = 0)
{
    public int Memory => Exchanges * CoreRunePrices.CoreEmbryoMemoryCost;

    /// <summary>What was put on last; null while nothing lies there.</summary>
    public string? MaterialKey => this switch
    {
        { Exchanges: > 0 } => CoreMemoryKey,
        { FamilyEmbryos: > 0 } => GetFamilyEmbryoKey(Family),
        { Embryos: > 0 } => CoreEmbryoKey,
        _ => null,
    };
}
