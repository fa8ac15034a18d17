namespace Velmoor.Game.CampCombat.Records;

/// <summary>The gold of both camps in one season.</summary>
/// <param name="Finalized">The season is over, and this is its result for everybody.</param>
public sealed record CampCombatTotals(long Red = 0, long Blue = 0, bool Finalized = false)
{
    /// <summary>Null while they are level.</summary>
    public string? Winner => Red > Blue ? CampCombatSeason.Red : Blue > Red ? CampCombatSeason.Blue : null;

    /// <summary>Blue wins a tie, by one coin.</summary>
    public CampCombatTotals FinalizeResult() => Finalized ? this : new(Red, Red == Blue ? checked(Blue + 1) : Blue, Finalized: true);

    public CampCombatTotals Plus(string camp, long gold) =>
        camp == CampCombatSeason.Red ? this with { Red = checked(Red + gold) } : this with { Blue = checked(Blue + gold) };

    /// <summary>Whether these totals can be true, given what one player is known to have brought.</summary>
    public bool IsConsistentWith(CampCombatMember? member) =>
        Red >= 0 && Blue >= 0 && (member is null || (member.CampKey == CampCombatSeason.Red ? Red : Blue) >= member.Score);
}
