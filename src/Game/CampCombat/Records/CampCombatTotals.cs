namespace Velmoor.Game.CampCombat.Records;

/// <summary>The gold of both camps in one season.</summary>
/// <param name="Finalized">The season is over, and this is its result for everybody.</param>
public sealed record CampCombatTotals(long Red = 0, long Blue = 0, bool Finalized = false)
{
    /// <summary>The database's rules take no more. Gold beyond counts for its player, but no longer for the camp.</summary>
    public const long Most = 1_000_000_000_000_000;

    /// <summary>Null while they are level.</summary>
    public string? Winner => Red > Blue ? CampCombatSeason.Red : Blue > Red ? CampCombatSeason.Blue : null;

    /// <summary>Blue wins a tie, by one coin.</summary>
    public CampCombatTotals FinalizeResult() => Finalized ? this : new(Red, Red == Blue ? Sum(Blue, 1) : Blue, Finalized: true);

    public CampCombatTotals Plus(string camp, long gold) =>
        camp == CampCombatSeason.Red ? this with { Red = Sum(Red, gold) } : this with { Blue = Sum(Blue, gold) };

    public bool HasRoomFor(string camp, long gold) => (camp == CampCombatSeason.Red ? Red : Blue) <= Most - gold;

    /// <summary>Whether these totals can be true, given what one player is known to have brought.</summary>
    public bool IsConsistentWith(CampCombatMember? member) =>
        Red >= 0 && Blue >= 0 && (member is null || (member.CampKey == CampCombatSeason.Red ? Red : Blue) >= member.Score);

    private static long Sum(long total, long gold) => long.CreateSaturating((Int128)total + gold);
}
