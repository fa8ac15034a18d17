using Velmoor.Game.Clock;
using Velmoor.Game.Data;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Levels.Props.Tasks;
using Velmoor.Game.Levels.Records;
using Velmoor.Game.Missions.Npcs;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Missions.Rows;
using Velmoor.Game.Save;

namespace Velmoor.Game.Missions;

/// <summary>Draws the day's visitors. The draw depends on the date alone, so all players meet the same ones.</summary>
public static class DailyStageNpcSystem
{
    private const string SubmissionPrefix = "DailyNpc:";

    /// <summary>For each area. Some past ones must stay: a clock that was a day ahead would let today's errand be done again.</summary>
    private const int RememberedVisitors = 7;

    [ThreadStatic] private static bool _isInitialized;

    [field: ThreadStatic]
    public static event Action? OnAssignmentsRerolled;

    public static DailyStageNpcCandidates Candidates => DailyStageNpcCandidates.BuildCache(
        (GameDataManager.IsInitialized ? GameDataManager.Instance.GetAllGameData<DailyStageNpcData>() : null) ?? []);

    /// <summary>Brings the visitors up to today, and keeps them so.</summary>
    public static void Initialize()
    {
        if (!_isInitialized)
            RoutineManager.OnDayPassed += Initialize;
        _isInitialized = true;
        EnsureCurrentDateAssignments();
    }

    /// <summary>Today's draw of the slot that a place belongs to. It may name another place of that slot.</summary>
    public static DailyStageNpcAssignmentEntry? GetOrCreateAssignment(string areaKey, string locationKey)
    {
        var candidates = Candidates;
        if (candidates.GetSlotID(areaKey, locationKey) is not { } slot)
        {
            Log.Warning($"[DailyStageNpcSystem] Could not resolve SlotID for area '{areaKey}' and location '{locationKey}'. "
                + "Check the table DailyStageNpcAssignmentSaveData.");
            return null;
        }

        if (candidates.GetCandidates(slot) is [var only])
        {
            Log.Warning($"[DailyStageNpcSystem] Slot '{slot}' only has one candidate ('{only.PrefabKey}' at area '{only.AreaKey}', location "
                + $"'{only.LocationKey}'), so it cannot rotate daily. "
                + "Add multiple rows with the same SlotID if you want random daily selection.");
        }

        Initialize();
        if (DailyStageNpcAssignmentSaveData.GetOrCreateSaveData() is { } save)
            return save.Assignments.Find(entry => entry.SlotID.Equals(slot, StringComparison.OrdinalIgnoreCase));

        Log.Warning("[DailyStageNpcSystem] Could not prepare DailyStageNpcAssignmentSaveData. SaveHandler may not be initialized yet.");
        return null;
    }

    public static string GetCurrentDateKey() =>
        (GameTimerManager.LocalTimeTick > 0 ? GameTimerManager.UtcNow : Time.UtcNow).ToString("yyyyMMdd");

    public static int GetDeterministicHash(string text) =>
        text.Aggregate(17, static (hash, letter) => unchecked(hash * 31 + letter)) & int.MaxValue;

    public static DailyStageNpcCandidate SelectCandidate(string dateKey, string slotID, IReadOnlyList<DailyStageNpcCandidate> candidates) =>
        candidates[SubtractiveRandom.First(GetDeterministicHash($"{dateKey}:{slotID}"), candidates.Count)];

    public static string BuildDailySubmissionID(string dateKey, string slotID, DailyStageNpcCandidate visitor) =>
        $"{SubmissionPrefix}{dateKey}:{visitor.AreaKey}:{visitor.LocationKey}:{slotID}:{visitor.PrefabKey}";

    /// <summary>Draws every time, so that a changed table counts on the same day.</summary>
    private static void EnsureCurrentDateAssignments()
    {
        if (DailyStageNpcAssignmentSaveData.GetOrCreateSaveData() is not { } save)
        {
            Log.Info("[DailyStageNpcSystem] SaveHandler.Instance is null, so daily NPC assignments cannot be created yet.");
            return;
        }

        var today = GetCurrentDateKey();
        var candidates = Candidates;
        var drawn = candidates.GetAllSlotIDs().Select(slot => Draw(today, slot, candidates.GetCandidates(slot))).ToList();
        PayForWonFights(drawn);
        if (save.DateKey == today && save.Assignments.SequenceEqual(drawn))
            return;
        var gone = save.Assignments.Except(drawn).OfType<DailyStageNpcAssignmentEntry>().ToList(); // a damaged record may have gaps
        save.DateKey = today;
        save.Assignments = drawn;
        SaveHandler.Set(save); // before the event: its listeners ask again, and must find nothing to change
        gone.ForEach(GiveBackPartPayments);
        ForgetPastVisitors();
        OnAssignmentsRerolled?.Invoke();
    }

    /// <summary>Nobody could ever hand the rest to a visitor who has left.</summary>
    private static void GiveBackPartPayments(DailyStageNpcAssignmentEntry visitor)
    {
        if (Template.Find(visitor.PrefabKey)?.Sample.FindInChildren<MapProp_RawItemTurnIn>() is not { } errand)
            return;

        foreach (var tier in SaveHandler.GetAll<LevelSaveData>())
        {
            var areas = tier.ActSaveDatas.SelectMany(static act => act.AreaSaveDatas);
            if (areas.SelectMany(static area => area.rawItemTurnInSaves).FirstOrDefault(IsOpen) is not { } save)
                continue;

            errand.GiveBack(save);
            SaveHandler.Set(tier);
        }

        bool IsOpen(MapPropRawItemTurnInSave save) =>
            save is { Completed: false, AmountSubmitted: > 0 } && save.SubmissionID == visitor.DailySubmissionID;
    }

    /// <summary>A visitor who has left can't be asked for the reward any more.</summary>
    private static void PayForWonFights(List<DailyStageNpcAssignmentEntry> today)
    {
        foreach (var tier in SaveHandler.GetAll<LevelSaveData>())
        {
            foreach (var fight in tier.ActSaveDatas.SelectMany(static act => act.AreaSaveDatas).SelectMany(static area => area.spawnKillRewardSaves).Where(HasLeft))
            {
                fight.RewardClaimed = true;
                SaveHandler.Set(tier);
                GetItemHandler.GetItemsFromCodeSilently(GetItemsData.FetchGetItemList(TaskReward.ResolveRewardData(fight.WonReward)?.GetItems));
            }
        }

        bool HasLeft(MapPropSpawnKillRewardSave fight) =>
            fight.IsWaiting && fight.SubmissionID.StartsWith(SubmissionPrefix, StringComparison.Ordinal)
            && !today.Exists(visitor => visitor.DailySubmissionID == fight.SubmissionID)
            && !Scene.InPlay<MapProp_SpawnKillReward>().Any(standing => standing.SubmissionID == fight.SubmissionID);
    }

    private static void ForgetPastVisitors()
    {
        foreach (var tier in SaveHandler.GetAll<LevelSaveData>())
        {
            var areas = tier.ActSaveDatas.SelectMany(static act => act.AreaSaveDatas);
            if (areas.Sum(static area => Forget(area.rawItemTurnInSaves) + Forget(area.spawnKillRewardSaves)) > 0)
                SaveHandler.Set(tier);
        }

        static int Forget<T>(List<T> tasks) where T : SubmissionSave
        {
            var past = tasks.Where(static task => task.SubmissionID.StartsWith(SubmissionPrefix, StringComparison.Ordinal)).SkipLast(RememberedVisitors);
            return tasks.RemoveAll(past.ToHashSet().Contains);
        }
    }

    private static DailyStageNpcAssignmentEntry Draw(string dateKey, string slotID, IReadOnlyList<DailyStageNpcCandidate> candidates)
    {
        var visitor = SelectCandidate(dateKey, slotID, candidates);
        return new DailyStageNpcAssignmentEntry
        {
            AreaKey = visitor.AreaKey,
            LocationKey = visitor.LocationKey,
            SlotID = slotID,
            PrefabKey = visitor.PrefabKey,
            DailySubmissionID = BuildDailySubmissionID(dateKey, slotID, visitor),
        };
    }
}
