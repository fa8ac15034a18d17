namespace Velmoor.Game.CoreRunes.Transactions;

/// <summary>What one rune costs. A family's embryo takes a plain one beside it.</summary>
public sealed record CoreRuneCraftCost(string EmbryoKey, int EmbryoAmount, int AdditionalCoreEmbryoAmount, int RuneEssence, long Gold);
