using System.Text.Json;
using Velmoor.Engine.Json;
using Velmoor.Engine.Storage;
using Velmoor.Game.EndlessDungeon.Leaderboards;
using Velmoor.Game.Save;

namespace Velmoor.Game.EndlessDungeon.Runs;

/// <summary>The best finished run that the board has not confirmed. It lies on the device, so it outlasts a game that ends offline.</summary>
internal static class UnsentRun
{
    private static string Key => "EndlessDungeonUnsentRun_" + SaveHandler.UserGuid;

    public static LeaderboardSubmission? Load()
    {
        try
        {
            return JsonFormat.Records.Read<LeaderboardSubmission>(Preferences.GetText(Key, "null"));
        }
        catch (JsonException damage)
        {
            Log.Warning($"[EndlessDungeonFeature] The unsent run can't be read: {damage.Message}");
            return null;
        }
    }

    public static void Keep(LeaderboardSubmission run)
    {
        if (!LeaderboardRankingUtility.IsEligibleForLeaderboard(run) || IsBetterThan(run))
            return;

        Preferences.SetText(Key, JsonFormat.Records.Write(run));
        Preferences.Save();
    }

    /// <summary>The board holds this run or a better one, so nothing worse needs to be sent.</summary>
    public static void Confirm(LeaderboardSubmission run)
    {
        if (IsBetterThan(run))
            return;

        Preferences.Delete(Key);
        Preferences.Save();
    }

    private static bool IsBetterThan(LeaderboardSubmission run) =>
        Load() is { } kept && LeaderboardRankingUtility.CompareSubmissionAgainstEntry(kept, run) > 0;
}
