namespace Velmoor.Game.CampCombat.Records;

/// <summary>Gold that the player has earned for a camp and the database has not confirmed yet.</summary>
public sealed class CampCombatPendingScore
{
    /// <summary>The database's rules take no more at once.</summary>
    public const long MostGold = 10_000_000_000;

    public long SeasonKey;
    public string CampKey = "";
    public int Revision;

    /// <summary>What the membership's will be once this is stored.</summary>
    public long Sequence;

    public long ScoreBefore;

    /// <summary>At most <see cref="MostGold"/>.</summary>
    public long Delta;

    public int SwitchCount;
    public string OperationId = "";

    /// <summary>It may have reached the database, so its gold must not change any more.</summary>
    public bool SubmissionStarted;

    public bool BelongsTo(long season, CampCombatMember member) =>
        SeasonKey == season && Revision == member.Revision && CampKey == member.CampKey;

    /// <summary>The membership that it leaves behind.</summary>
    public CampCombatMember ToMember() => new()
    {
        CampKey = CampKey,
        Revision = Revision,
        Sequence = Sequence,
        Score = long.CreateSaturating((Int128)ScoreBefore + Delta),
        SwitchCount = SwitchCount,
        OperationId = OperationId,
    };
}
