using Velmoor.Game.CampCombat.Database;
using Velmoor.Game.CampCombat.Records;
using Velmoor.Game.Clock;
using Velmoor.Game.Levels;

namespace Velmoor.Game.CampCombat;

/// <summary>The two camps and their calendar. A season is a week, and its key the Unix second of its Monday, 00:00 UTC.</summary>
public static class CampCombatSeason
{
    public const string SelectionAreaKey = LevelManager.CampSelectionAreaKey;
    public const string Red = "red";
    public const string Blue = "blue";
    public const long WeekSeconds = 604_800;
    public const int MaxCampChangesPerSeason = 1;
    public const int CampChangeGemCost = 400;

    public static long GetKey(long utcSeconds)
    {
        var monday = GameTimerManager.GetStartOfWeekMonday(DateTimeOffset.FromUnixTimeSeconds(utcSeconds).UtcDateTime);
        return GameTimeUtlity.ToUnixSeconds(monday);
    }

    public static string KeyString(long key) => key.ToString();

    public static bool IsFinished(long season, long now) => now - WeekSeconds >= season;

    /// <returns>The final totals of a finished season; null for one without gold.</returns>
    public static Task<CampCombatTotals?> GetResultAsync(ICampCombatRepository repository, long season, long serverNow) =>
        repository.FinalizeSeasonAsync(season, serverNow);

    public static bool IsCamp(string? key) => key is Red or Blue;

    /// <summary>A first choice is no change.</summary>
    public static bool IsCampChange(CampCombatMember? member, string camp) => member is not null && member.CampKey != camp;

    public static bool HasCampChangesRemaining(CampCombatMember? member) => member is null || member.SwitchCount < MaxCampChangesPerSeason;

    public static string RemainingTimeText(long seconds)
    {
        var left = TimeSpan.FromSeconds(Math.Max(0, seconds));
        return $"{left.Days}d {left.Hours}h {left.Minutes}m";
    }

    /// <summary>For logs and support. Players read the terms of <see cref="Views.CampLook"/>.</summary>
    public static string Name(string? camp) => camp switch { Red => "Red Camp", Blue => "Blue Camp", _ => "No camp" };
}
