/*
 * Keeps the visitor drawn for today standing at one place of an area. The start, each reroll of
 * assignments and each retry lead to RefreshSpawnedNpc, which waits for the level, tables and
 * save, claims the place, asks DailyStageNpcSystem for its assignment, and then keeps, removes or
 * replaces the visitor. Slots share a dictionary of claims, so that two with the same area and
 * location don't both spawn somebody. OnDeactivated gives up the claim and takes the visitor away.
 */
using Velmoor.Game.Actors;
using Velmoor.Game.Data;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Props.Tasks;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Save;

namespace Velmoor.Game.Missions.Npcs;

/// <summary>A place in an area where a visitor stands on the days on which it is drawn.</summary>
public sealed class DailyStageNpcSlot : Component
{
    private const float RetryDelaySeconds = 0.5f;

    /// <summary>
    /// Each thread has its own claims. An initializer here would run for one thread only, so
    /// ActiveSlotsByKey creates the dictionary at first use.
    /// </summary>
    [ThreadStatic] private static Dictionary<string, DailyStageNpcSlot>? _activeSlotsByKey;

    private string? _ownedSlotKey;
    /// <summary>
    /// The assignment for which SpawnedInstance was made; null while nobody stands here.
    /// </summary>
    private string? _currentSubmissionID;
    private string? _awaited; // so that the log tells it once, not at every retry

    /// <summary>The name of its object when blank.</summary>
    public string LocationKey { get; set; } = "";

    /// <summary>Its own object when null.</summary>
    public SceneObject? SpawnRoot { get; set; }

    /// <summary>Who stands here today.</summary>
    public SceneObject? SpawnedInstance { get; private set; }

    public string Location => string.IsNullOrWhiteSpace(LocationKey) ? Object.Name : LocationKey.Trim();

    private static Dictionary<string, DailyStageNpcSlot> ActiveSlotsByKey => _activeSlotsByKey ??= new(StringComparer.OrdinalIgnoreCase);

    protected override void OnActivated()
    {
        DailyStageNpcSystem.Initialize();
        DailyStageNpcSystem.OnAssignmentsRerolled += RefreshSpawnedNpc;
    }

    protected override void OnStarted() => RefreshSpawnedNpc();

    /// <summary>
    /// The pending retry must go too, or it could spawn a visitor for a slot that is no longer
    /// active.
    /// </summary>
    protected override void OnDeactivated()
    {
        CancelCall(RefreshSpawnedNpc);
        DailyStageNpcSystem.OnAssignmentsRerolled -= RefreshSpawnedNpc;
        ReleaseOwnership();
        RemoveNpc();
    }

    /// <summary>
    /// Names the first thing that is missing, or gives null when all are there. The instance is
    /// tested before its CurrentAreaData is read.
    /// </summary>
    private static string? FindMissingPrerequisite() =>
        LevelManager.Instance is null ? "LevelManager.instance"
        : LevelManager.Instance.CurrentAreaData is null ? "LevelManager.instance.CurrentAreaData"
        : !GameDataManager.IsInitialized ? "GameDataManager.instance"
        : !SaveHandler.IsInitialized ? "SaveHandler.Instance"
        : null;

    private void RefreshSpawnedNpc()
    {
        // A reroll may come while a retry is pending; dropping that one keeps a single retry at a
        // time.
        CancelCall(RefreshSpawnedNpc);
        if (FindMissingPrerequisite() is { } missing)
        {
            if (missing != _awaited)
                Log.Info($"[DailyStageNpcSlot] Location '{Location}' is waiting for {missing}. It will retry automatically.");
            _awaited = missing;
            CallAfter(RetryDelaySeconds, RefreshSpawnedNpc);
            return;
        }

        var areaKey = LevelManager.Instance!.CurrentAreaData!.Key;
        // Without a claim or an assignment the entry is null, and whoever stands here is removed
        // below.
        var entry = TryClaimOwnership(areaKey) ? FindAssignment(areaKey) : null;
        // The same assignment as before leaves the visitor alone, with whatever the player has
        // begun with them.
        if (entry is not null && entry.DailySubmissionID == _currentSubmissionID)
            return;
        if (SpawnedInstance?.FindInChildren<MapProp_SpawnKillReward>() is { IsBusy: true }) // yesterday's visitor still owes a reward
        {
            CallAfter(RetryDelaySeconds, RefreshSpawnedNpc);
            return;
        }

        RemoveNpc();
        // The assignment may be for another location, and then this place stays empty.
        if (entry is not null && entry.IsAt(areaKey, Location))
            Spawn(entry);
    }

    private DailyStageNpcAssignmentEntry? FindAssignment(string areaKey)
    {
        var entry = DailyStageNpcSystem.GetOrCreateAssignment(areaKey, Location);
        if (entry is null)
            Log.Warning($"[DailyStageNpcSlot] No assignment was produced for area '{areaKey}' and location '{Location}'.");
        return entry;
    }

    private void Spawn(DailyStageNpcAssignmentEntry entry)
    {
        if (AssetManager.LoadAsset<Template>(entry.PrefabKey) is not { } template)
        {
            Log.Warning($"[DailyStageNpcSlot] There is no template '{entry.PrefabKey}' for location '{Location}'.");
            return;
        }

        // A visitor must have exactly one kind of task. Equal flags mean both or neither, and such
        // a template is refused before anything is made from it.
        var hasTurnIn = template.Sample.FindAllInChildren<MapProp_RawItemTurnIn>(includeInactive: true).Count > 0;
        var hasFight = template.Sample.FindAllInChildren<MapProp_SpawnKillReward>(includeInactive: true).Count > 0;
        if (hasTurnIn == hasFight)
        {
            var reason = hasTurnIn
                ? "contains both MapProp_RawItemTurnIn and MapProp_SpawnKillReward"
                : "contains neither MapProp_RawItemTurnIn nor MapProp_SpawnKillReward";
            Log.Warning($"[DailyStageNpcSlot] Rejected '{entry.PrefabKey}': it {reason}.");
            return;
        }

        // Made inactive, so that its tasks have their submission ID before they are activated.
        SpawnedInstance = template.Instantiate(SpawnRoot ?? Object, active: false);
        SpawnedInstance.Name = template.Name;
        _currentSubmissionID = entry.DailySubmissionID;
        foreach (var task in SpawnedInstance.FindAllInChildren<ISubmissionPoint>(includeInactive: true))
            task.SetSubmissionID(entry.DailySubmissionID);
        SpawnedInstance.Active = true;
    }

    /// <summary>
    /// Forgets the submission ID as well, or the next refresh would take the visitor for still
    /// being here.
    /// </summary>
    private void RemoveNpc()
    {
        SpawnedInstance.OrNull()?.Destroy();
        SpawnedInstance = null;
        _currentSubmissionID = null;
    }

    private bool TryClaimOwnership(string areaKey)
    {
        // Its own claim goes first, or a second refresh would find this very slot and report it as
        // a duplicate.
        ReleaseOwnership();
        var key = DailyStageNpcCandidates.BuildCacheKey(areaKey, Location);
        // A claim whose owner is no longer active doesn't count and is overwritten.
        if (ActiveSlotsByKey.GetValueOrDefault(key) is { ActiveAndEnabled: true })
        {
            Log.Warning($"[DailyStageNpcSlot] Skipping duplicate runtime slot owner for area '{areaKey}' and location '{Location}'.");
            return false;
        }

        _ownedSlotKey = key;
        ActiveSlotsByKey[key] = this;
        return true;
    }

    private void ReleaseOwnership()
    {
        // Another slot may have taken over the key, and its claim must stay.
        if (_ownedSlotKey is not null && ActiveSlotsByKey.GetValueOrDefault(_ownedSlotKey) == this)
            ActiveSlotsByKey.Remove(_ownedSlotKey);
        _ownedSlotKey = null;
    }

    [Template("VisitorSlot")]
    private static void Build(SceneObject root) => root.Add<DailyStageNpcSlot>();
}
