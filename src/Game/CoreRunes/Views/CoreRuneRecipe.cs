namespace Velmoor.Game.CoreRunes.Views;

/// <summary>What lies on the extractor: embryos, some with a family's embryo beside them, or memory to be exchanged.</summary>
/// <param name="Exchanges">The embryos that memory shall buy.</param>
public readonly record struct CoreRuneRecipe(int Embryos = 0, CoreRuneFamily Family = CoreRuneFamily.None, int FamilyEmbryos = 0, int Exchanges = 0)
{
    public CoreRuneRecipe WithFamily(CoreRuneFamily family, int amount) => new(Embryos, amount > 0 ? family : CoreRuneFamily.None, Math.Min(amount, Embryos));
}
