/*
 * Loads the player's memberships and the season's totals when the contest starts, and copies each
 * membership into the saved profile. The order matters: the season key needs the synced clock, and
 * pending scores can be judged only against the memberships just read. RememberInProfile also
 * serves CampChoice, which calls it for each membership it takes over.
 */
using Velmoor.Game.CampCombat.Database;
using Velmoor.Game.CampCombat.Records;
using Velmoor.Game.CampCombat.Scores;
using Velmoor.Game.Save;

namespace Velmoor.Game.CampCombat.Entry;

/// <summary>Brings the contest, the journal and the player's record into line with the database, which has the last word.</summary>
internal static class CampConnection
{
    public static async Task LoadAsync(CampCombatFeature camp)
    {
        var reading = camp.Repository.GetMembershipsAsync(SaveHandler.UserGuid).WithTimeout();
        await Task.WhenAll(camp.Clock.SyncClockAsync(), reading);
        // The contest may have gone during the wait, and then nothing of it or the profile is
        // changed.
        if (!camp.Exists())
            return;

        // Taken before the loop below can mark the first choice as made, so that the log shows the
        // state before loading.
        var hadChosen = !CampCombatFeature.NeedsInitialSelection;
        camp.SeasonKey = CampCombatSeason.GetKey(camp.Now);
        camp.Memberships = await reading;
        foreach (var (season, member) in camp.Memberships)
            RememberInProfile(season, member);
        camp.Results.MergeViewedResults();
        camp.Upload.ArchiveExpiredScores();
        var discarded = CampCombatScoreProjection.DiscardOrphanedPendingScores(camp.Journal.Scores, camp.Memberships);
        if (discarded > 0)
            camp.Journal.Persist();

        camp.ConfirmedTotals = await camp.Repository.GetTotalsAsync(camp.SeasonKey).WithTimeout();
        camp.TotalsReader.Postpone();
        Log.Info($"[CampCombat] Startup: database={FirebaseCampCombatRepository.Root}, uid={SaveHandler.UserGuid}, season={camp.SeasonKey}, "
            + $"loadedInitialSelection={hadChosen}, membershipCount={camp.Memberships.Count}, currentCamp={camp.Member?.CampKey ?? "none"}, "
            + $"needsInitialSelection={CampCombatFeature.NeedsInitialSelection}, discardedPending={discarded}.");
    }

    public static void RememberInProfile(long season, CampCombatMember member)
    {
        var profile = CampCombatFeature.Profile;
        var selection = profile.CampSeasonSelections.Find(past => past.SeasonKey == season);
        // An equal selection returns before the save, so loading the same memberships again writes
        // nothing. While the first choice isn't marked as made, even an equal one is saved.
        var stored = (member.CampKey, member.Revision, member.SwitchCount);
        if (selection is null)
            profile.CampSeasonSelections.Add(selection = new CampSeasonSelection { SeasonKey = season });
        else if (profile.HasCompletedInitialCampSelection && (selection.CampKey, selection.Revision, selection.SwitchCount) == stored)
            return;

        (selection.CampKey, selection.Revision, selection.SwitchCount) = stored;
        profile.HasCompletedInitialCampSelection = true;
        SaveHandler.Set(profile);
    }
}
