using System.Text.Json;
using Velmoor.Engine.Json;
using Velmoor.Engine.Storage;
using Velmoor.Game.EndlessDungeon.Leaderboards;
using Velmoor.Game.Save;

namespace Velmoor.Game.EndlessDungeon.Runs;

/// <summary>
/// The best run of each season that its board has not confirmed, also the one that is being played. They lie on the device, so
/// they outlast a game that ends offline or in mid-run.
/// </summary>
internal static class UnsentRuns
{
    private static string Key => KeyOf(SaveHandler.UserGuid);

    public static List<LeaderboardSubmission> Load()
    {
        var text = Preferences.GetText(Key, "[]");
        try
        {
            return JsonFormat.Records.Read<List<LeaderboardSubmission>>(text.StartsWith('[') ? text : $"[{text}]")!; // it was a single one once
        }
        catch (JsonException damage)
        {
            Log.Warning($"[EndlessDungeonFeature] The unsent runs can't be read: {damage.Message}");
            return [];
        }
    }

    public static void Keep(LeaderboardSubmission run)
    {
        var others = Load().FindAll(kept => !IsCovered(kept, run));
        if (LeaderboardRankingUtility.IsEligibleForLeaderboard(run) && !others.Exists(kept => kept.SeasonId == run.SeasonId))
            Store([.. others, run]);
    }

    /// <summary>The board holds this run or a better one, so nothing worse needs to be sent.</summary>
    public static void Confirm(LeaderboardSubmission run) => Store(Load().FindAll(kept => !IsCovered(kept, run)));

    /// <summary>The save moves to another id, which has to send what the boards hold under this one.</summary>
    public static void Bequeath(IEnumerable<LeaderboardSubmission> sent, string newGuid)
    {
        foreach (var run in sent)
            Keep(run);
        Preferences.SetText(KeyOf(newGuid), Preferences.GetText(Key, "[]"));
        Preferences.Save();
    }

    /// <summary>Whether the board still lacks this run, or a better one of its season.</summary>
    public static bool Contains(LeaderboardSubmission run) => Load().Exists(kept => IsCovered(run, kept));

    private static string KeyOf(string player) => "EndlessDungeonUnsentRun_" + player;

    private static void Store(List<LeaderboardSubmission> runs)
    {
        if (runs.Count > 0)
            Preferences.SetText(Key, JsonFormat.Records.Write(runs));
        else
            Preferences.Delete(Key);
        Preferences.Save();
    }

    /// <summary>Whether a run is worth no more than another: an earlier state of it, or a worse one of that season.</summary>
    private static bool IsCovered(LeaderboardSubmission run, LeaderboardSubmission other) =>
        (run.StartedAtUnix == other.StartedAtUnix && run.ClearedRunLevel <= other.ClearedRunLevel)
        || (run.SeasonId == other.SeasonId && LeaderboardRankingUtility.CompareSubmissionAgainstEntry(run, other) <= 0);
}
