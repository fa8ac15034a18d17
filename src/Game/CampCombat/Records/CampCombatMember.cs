namespace Velmoor.Game.CampCombat.Records;

/// <summary>A player's camp and score in one season, as the database has confirmed them.</summary>
public sealed record CampCombatMember
{
    public string CampKey { get; init; } = "";

    /// <summary>1 after the season's first choice, and one more after a change of camp.</summary>
    public int Revision { get; init; }

    /// <summary>Counts the writes after the first. The database takes only the next number, so none is applied twice.</summary>
    public long Sequence { get; init; }

    /// <summary>Begins at 0 again in another camp.</summary>
    public long Score { get; init; }

    public int SwitchCount { get; init; }

    /// <summary>Names the last write, by which a game whose answer was lost knows it for its own.</summary>
    public string? OperationId { get; init; }

    public static string NewOperationId() => Guid.NewGuid().ToString("N");
}
