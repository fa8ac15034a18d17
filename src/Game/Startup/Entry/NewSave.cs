using Velmoor.Engine.Storage;
using Velmoor.Game.Experiments;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Save;
using Velmoor.Game.Startup.Records;

namespace Velmoor.Game.Startup.Entry;

/// <summary>
/// Makes the save of a new account. That takes several writes, and a save with only the first of them looks like the ruin of
/// an old one. So the device remembers the account until its party and hero are stored, and a start that was cut short goes on.
/// </summary>
public static class NewSave
{
    public const int DefaultHeroID = StarterHeroABTest.HeroHumanYoungId;

    private const string UnfinishedKey = "NewSaveUnfinished";

    /// <summary>This device has begun the account, and its first records may not be stored yet.</summary>
    internal static bool IsUnfinished => Preferences.GetText(UnfinishedKey) == SaveHandler.UserGuid;

    /// <summary>Gives the party its first hero, with weapon and skills.</summary>
    public static void CreateNewSave(
        int firstHeroID = DefaultHeroID, string experimentId = "", string variantId = "", int revision = 0, long assignedAtUnix = 0)
    {
        HeroSaveData.UnlockHero(firstHeroID);
        var party = PartySaveData.GetPartySaveData();
        party.SetStarterHeroABTestAssignment(firstHeroID, experimentId, variantId, revision, assignedAtUnix);
        party.ChangeHero(firstHeroID);
        HeroSaveData.EquipDefaultStarterSkills(party.LeaderHeroID);
    }

    /// <summary>Only an account with nothing at all in it is new: what is left of an old one must not be overwritten.</summary>
    /// <returns>Null when that can't be told, and entry is blocked.</returns>
    internal static async Task<bool?> IsNeededAsync(bool wasSignedIn)
    {
        if (IsUnfinished)
            return true;
        if (SaveHandler.HasLoadedAnySaveData())
            return false;

        try
        {
            if (await SaveHandler.AccountRootExistsAsync())
                return false;
        }
        catch (Exception failure)
        {
            Log.Error($"{EntryBlock.Tag} {EntryBlock.Uptime} Failed to check account root before new-save recovery. "
                + $"action='blocked_no_write', guid='{SaveHandler.UserGuid}', exception='{failure.Message}'");
            EntryBlock.BlockForDatabaseFailure("Route: account root check", failure);
            return null;
        }

        if (wasSignedIn)
        {
            Log.Warning($"{EntryBlock.Tag} {EntryBlock.Uptime} Local account GUID has no remote account root and no loaded save data. "
                + $"Treating startup as a new save. action='promote_to_new_save', guid='{SaveHandler.UserGuid}', {EntryBlock.Route}");
        }

        return true;
    }

    /// <summary>Writes the first records, and keeps those that are there.</summary>
    internal static void Begin()
    {
        MarkUnfinished();
        TutorialSaveData.CreateNewSave();
        if (PlayerSaveData.GetPlayerSaveData() is null)
            SaveHandler.Set(PlayerSaveData.NewSave());
    }

    internal static void MarkUnfinished()
    {
        Preferences.SetText(UnfinishedKey, SaveHandler.UserGuid);
        Preferences.Save();
    }

    internal static async Task FinishAsync()
    {
        if (!AccountCompleteness.HasLeader)
            await CreateNewSaveFromExperimentAsync();
        ForgetOnceStoredAsync().Forget();
    }

    private static async Task CreateNewSaveFromExperimentAsync()
    {
        var assignment = await ExperimentService.ResolveStarterHeroAssignmentAsync();
        var assignedAtUnix = assignment.IsAssigned ? new DateTimeOffset(Time.UtcNow).ToUnixTimeSeconds() : 0;
        CreateNewSave(assignment.IntValue, assignment.ExperimentId, assignment.VariantId, assignment.Revision, assignedAtUnix);
        ExperimentService.RecordExposureAsync(assignment, assignedAtUnix).Forget();
    }

    private static async Task ForgetOnceStoredAsync()
    {
        if (!(await SaveHandler.FlushPendingWritesAsync()).CompletedSuccessfully || AccountSessionManager.AreWritesSuspended)
            return;
        Preferences.Delete(UnfinishedKey);
        Preferences.Save();
    }
}
