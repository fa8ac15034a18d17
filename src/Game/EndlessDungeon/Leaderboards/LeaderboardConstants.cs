using System.Globalization;
using Velmoor.Game.Clock;
using Velmoor.Game.EndlessDungeon.Records;
using Velmoor.Game.Save;

namespace Velmoor.Game.EndlessDungeon.Leaderboards;

/// <summary>The calendar and the boards of the endless dungeon. All is asked of the clock anew, so a season ends without a timer.</summary>
public static class LeaderboardConstants
{
    /// <summary>The one board from before the brackets. It is settled, but never played.</summary>
    public const string EndlessDungeonBoardId = "endless_dungeon";

    public const string EndlessDungeonRookieBoardId = "endless_dungeon:rookie";
    public const string EndlessDungeonAdventurerBoardId = "endless_dungeon:adventurer";
    public const string EndlessDungeonVeteranBoardId = "endless_dungeon:veteran";
    public const string EndlessDungeonMasterBoardId = "endless_dungeon:master";
    public const int DefaultTopLimit = 50;
    public const int FetchCooldownSeconds = 900;
    public const int SeasonResetDay = 19;
    public const string SeasonVersion = "v1";
    public const string TestServerSeasonVersion = "test10m";
    public const int TestServerSeasonDurationMinutes = 10;

    private static readonly IReadOnlyList<string> EndlessDungeonBoardIds =
        [EndlessDungeonRookieBoardId, EndlessDungeonAdventurerBoardId, EndlessDungeonVeteranBoardId, EndlessDungeonMasterBoardId];

    /// <summary>Everybody plays on one board. The brackets are kept up to date for the day when there are players enough.</summary>
    public static bool ForceSingleRookieBracket => true;

    public static DateTime GetCurrentDateTimeUtc() => GameTimerManager.LocalTimeTick > 0 ? GameTimerManager.UtcNow : Time.UtcNow;

    public static long GetCurrentUnixTimeSeconds() => GameTimeUtlity.ToUnixSeconds(GetCurrentDateTimeUtc());

    public static bool IsTestServerSeasonCadenceEnabled() => SaveHandler.IsUsingTestDatabase;

    public static DateTime GetSeasonStartDateUtc(DateTime utcDateTime)
    {
        var utc = utcDateTime.ToUniversalTime();
        if (IsTestServerSeasonCadenceEnabled())
            return GetTestServerSeasonStartDateUtc(utc);

        var inThisMonth = new DateTime(utc.Year, utc.Month, SeasonResetDay, 0, 0, 0, DateTimeKind.Utc);
        return utc.Day < SeasonResetDay ? inThisMonth.AddMonths(-1) : inThisMonth;
    }

    public static DateTime GetTestServerSeasonStartDateUtc(DateTime utcDateTime) =>
        new(utcDateTime.Ticks - utcDateTime.Ticks % (TestServerSeasonDurationMinutes * TimeSpan.TicksPerMinute), DateTimeKind.Utc);

    public static string BuildSeasonId(DateTime seasonStartDateUtc) => IsTestServerSeasonCadenceEnabled()
        ? $"{seasonStartDateUtc:yyyy-MM-dd-HH-mm}:{TestServerSeasonVersion}"
        : $"{seasonStartDateUtc:yyyy-MM}-d{SeasonResetDay}:{SeasonVersion}";

    /// <returns>Null for a text that names no season.</returns>
    public static DateTime? FindSeasonEndDateUtc(string seasonId)
    {
        return Parse($"yyyy-MM-'d{SeasonResetDay}:{SeasonVersion}'")?.AddDays(SeasonResetDay - 1).AddMonths(1)
            ?? Parse($"yyyy-MM-dd-HH-mm':{TestServerSeasonVersion}'")?.AddMinutes(TestServerSeasonDurationMinutes);

        DateTime? Parse(string format) =>
            DateTime.TryParseExact(seasonId, format, null, DateTimeStyles.AssumeUniversal | DateTimeStyles.AdjustToUniversal, out var start) ? start : null;
    }

    public static DateTime GetCurrentSeasonStartDateUtc() => GetSeasonStartDateUtc(GetCurrentDateTimeUtc());

    public static string GetCurrentSeasonId() => BuildSeasonId(GetCurrentSeasonStartDateUtc());

    public static string GetPreviousSeasonId() => BuildSeasonId(GetStartFromNow(seasons: -1));

    public static DateTime GetNextSeasonStartDateUtc() => GetStartFromNow(seasons: 1);

    public static string GetCurrentEndlessDungeonBoardId() =>
        ForceSingleRookieBracket ? EndlessDungeonRookieBoardId : EndlessDungeonLeaderboardBracketSaveData.GetCurrentSeasonSave().BoardId;

    public static IReadOnlyList<string> GetAllEndlessDungeonSettlementBoardIds() =>
        ForceSingleRookieBracket ? [EndlessDungeonRookieBoardId] : [.. EndlessDungeonBoardIds, EndlessDungeonBoardId];

    /// <summary>The bracket of a board, from 0; -1 for any other board.</summary>
    public static int GetEndlessDungeonBoardIndex(string boardId) =>
        EndlessDungeonBoardIds.ToList().FindIndex(known => known.Equals(boardId, StringComparison.OrdinalIgnoreCase));

    public static string GetEndlessDungeonBoardIdByIndex(int index) => EndlessDungeonBoardIds[Math.Clamp(index, 0, EndlessDungeonBoardIds.Count - 1)];

    public static bool IsKnownEndlessDungeonBoardId(string boardId) =>
        GetEndlessDungeonBoardIndex(boardId) >= 0 || EndlessDungeonBoardId.Equals(boardId, StringComparison.OrdinalIgnoreCase);

    private static DateTime GetStartFromNow(int seasons) => IsTestServerSeasonCadenceEnabled()
        ? GetCurrentSeasonStartDateUtc().AddMinutes(seasons * TestServerSeasonDurationMinutes)
        : GetCurrentSeasonStartDateUtc().AddMonths(seasons);
}
