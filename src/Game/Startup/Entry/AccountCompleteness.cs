/*
 * Checks the loaded records of an existing account for the three that a game can't start without,
 * and blocks entry at the first gap. FindGap names the gap and its support code; the Describe
 * methods only gather details for the log line. It must run after the records are read and before
 * anything is written, and a caller that gets false has to stop. AccountEntry asks before its
 * migrations, and GameStart asks again before it sets up the level.
 */
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Save;
using Velmoor.Game.Startup.Records;

namespace Velmoor.Game.Startup.Entry;

/// <summary>Keeps the game out of an old account that lacks its player, party or leader: making them anew would bury the rest.</summary>
internal static class AccountCompleteness
{
    private const int MostNamedHeroes = 8;

    /// <summary>
    /// False in two cases: there is no party record, or its LeaderHeroID leads to no hero record.
    /// </summary>
    public static bool HasLeader => PartySaveData.GetExistingPartySaveData() is { } party && HeroSaveData.Find(party.LeaderHeroID) is not null;

    /// <returns>False when entry was blocked.</returns>
    public static bool EnsureExistingAccountSaveCompleteBeforeWrites()
    {
        if (FindGap() is not var (reason, supportCode))
            return true;

        Log.Error($"{EntryBlock.Tag} {EntryBlock.Uptime} Existing account save is incomplete. Auto-recreate is blocked to avoid overwriting data. "
            + $"action='blocked_no_write', guid='{SaveHandler.UserGuid}', reason='{reason}', {EntryBlock.Route}, "
            + $"loadedCore='{DescribeLoadedCore()}', expectedPaths='{DescribeExpectedPaths()}', heroSaveKeys='{DescribeHeroKeys()}', "
            + "note='Blocked before startup migrations, tutorial skip, timer creation, mission reroll, "
            + "PlayerSave LastOnline/GameVersion update, and StartGame.'");
        EntryBlock.Block($"Account data is incomplete: {reason} Please contact support.", supportCode, $"Missing: {reason}");
        return false;
    }

    /// <summary>
    /// The order matters: HasLeader is also false without a party, so the party is tested first. If
    /// party and heroes are both missing, the code is SAVE-INCOMPLETE-PARTY, and the leader goes
    /// unmentioned.
    /// </summary>
    private static (string Reason, string SupportCode)? FindGap() =>
        PlayerSaveData.GetPlayerSaveData() is null ? ("PlayerSave is missing.", "SAVE-INCOMPLETE-PLAYER")
        : PartySaveData.GetExistingPartySaveData() is null ? ("PartySave is missing.", "SAVE-INCOMPLETE-PARTY")
        : !HasLeader ? ("Leader HeroSave is missing.", "SAVE-INCOMPLETE-HERO")
        : null;

    private static string DescribeLoadedCore()
    {
        var player = PlayerSaveData.GetPlayerSaveData() is null ? "missing" : "present";
        var (party, leader) = PartySaveData.GetExistingPartySaveData()?.LeaderHeroID is { } id
            ? ($"present(LeaderHeroID={id})", $"{(HasLeader ? "present" : "missing")}(key={id})")
            : ("missing", "unknown(no PartySave)");
        return $"PlayerSave/Player={player}; PartySave/PartySave={party}; HeroSaves/Leader={leader}";
    }

    /// <summary>
    /// Builds the paths as text for comparison with the database; nothing is read here.
    /// </summary>
    private static string DescribeExpectedPaths()
    {
        var root = $"users/{SaveHandler.UserGuid}";
        var leader = PartySaveData.GetExistingPartySaveData() is { } party ? $"{party.LeaderHeroID}" : "<unknown:PartySave missing>";
        return $"{root}/PlayerSave/Player; {root}/PartySave/PartySave; {root}/HeroSaves/{leader}";
    }

    private static string DescribeHeroKeys()
    {
        // With 10 heroes the log gets eight keys and then "... total=10"; with 3 it gets all three
        // keys and "total=3".
        var heroes = SaveHandler.GetAll<HeroSaveData>();
        var keys = string.Join(",", heroes.Take(MostNamedHeroes).Select(hero => hero.KEY));
        return heroes.Count == 0 ? "none" : $"{keys}, {(heroes.Count > MostNamedHeroes ? "... " : "")}total={heroes.Count}";
    }
}
