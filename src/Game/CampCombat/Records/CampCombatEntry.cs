namespace Velmoor.Game.CampCombat.Records;

/// <summary>A row of a camp's ranking.</summary>
public sealed record CampCombatEntry
{
    public string PlayerGuid { get; init; } = "";

    /// <summary>Its player wrote it: show it without markup.</summary>
    public string PlayerName { get; init; } = "";

    public int HeroId { get; init; }
    public long Score { get; init; }

    /// <summary>From 1; 0 for a row that stands in no ranking.</summary>
    public int Rank { get; init; }
}
