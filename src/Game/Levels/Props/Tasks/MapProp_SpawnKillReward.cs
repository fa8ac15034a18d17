/*
 * Runs one fight as a small state machine, from Waiting through Fighting and Cleared to Paid.
 * OnPlayerEnter leads to StartWave, which spawns through the base class and watches every foe.
 * Each death comes back through HandleEnemyUnavailable to TryClearWave, which moves on once the
 * shared Enemies list is empty. GrantReward then runs at once when there is no claim label, or
 * from the label's button. With TriggerOnce, a save record keeps a won or claimed reward, and
 * OnStarted resumes from it.
 */
using Velmoor.Engine.Collisions;
using Velmoor.Engine.Sound;
using Velmoor.Game.Actors;
using Velmoor.Game.Data;
using Velmoor.Game.Levels.Props.Labels;
using Velmoor.Game.Levels.Records;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Levels.Spawns;
using Velmoor.Game.Missions.Npcs;
using Velmoor.Game.Missions.Tutorial;

namespace Velmoor.Game.Levels.Props.Tasks;

/// <summary>Calls one wave when the hero walks in, and pays when it is beaten: at once, or by the button of its label.</summary>
public sealed class MapProp_SpawnKillReward : EnemySpawnPoint, ISubmissionPoint
{
    private const string MonsterIconResourcePath = "EnemyIcon";

    private Stage _stage;
    /// <summary>
    /// Size of the wave as it was spawned. Enemies shrinks with each death, so the kills are this
    /// number minus what is left. It stays 0 when a won wave is resumed from the save.
    /// </summary>
    private int _generatedEnemyCount;

    public string EnemyGroupSourceKey { get; set; } = "Default";
    public string RewardGetItemsDataKey { get; set; } = "";

    /// <summary>The name of its object when blank.</summary>
    public string SubmissionID { get; set; } = "";

    public bool AllowSpawnedEnemyDrops { get; set; }
    public bool SpawnedEnemyMustDropItem { get; set; }
    public bool AlertSpawnedEnemiesImmediately { get; set; } = true;

    /// <summary>Without it nothing is saved, and it pays at every visit.</summary>
    public bool TriggerOnce { get; set; } = true;

    /// <summary>Without it, a finished point is only switched off.</summary>
    public bool HideObjectOnFinish { get; set; }

    public NPC? NPC { get; set; }
    public EventList OnWaveStarted { get; } = new();
    public EventList OnWaveCleared { get; } = new();
    public EventList OnRewardGranted { get; } = new();

    public bool CanClaimReward => _stage == Stage.Cleared;

    /// <summary>From the first foe until the thanks for the last.</summary>
    public bool IsBusy => Enabled && _stage != Stage.Waiting;

    /// <summary>
    /// Null when the label is missing or of another kind. That decides how the point pays: null
    /// means at once, otherwise only by the button.
    /// </summary>
    private MapPropLabel_RawItemTurnIn? ClaimLabel => ClonedMapPropLabel as MapPropLabel_RawItemTurnIn;

    protected override void OnActivated()
    {
        base.OnActivated();
        if (_stage != Stage.Fighting)
            return;

        Enemies.RemoveAll(static enemy => enemy.OrNull() is not { IsDead: false, ActiveAndEnabled: true }); // they fell while it was off
        // OnDeactivated took the handlers off, so the survivors need them again. If none survived,
        // no event will come any more, and the TryClearWave below has to finish the wave itself.
        Enemies.ForEach(Watch);
        TryClearWave();
    }

    protected override void OnStarted()
    {
        base.OnStarted();
        ClaimLabel?.BindClaimRewardButton(HandleClaimRewardButtonPressed, CanClaimReward);
        var save = GetOrCreateSave();
        // A reward claimed earlier repeats only the ending: the person's thanks, the hidden label
        // and the delayed Retire. Nothing is granted again.
        if (save is { RewardClaimed: true })
        {
            Complete();
            return;
        }

        // The wave was won but not paid, so the point starts in Cleared and the button works
        // without a second fight.
        if (save is { IsWaiting: true })
            _stage = Stage.Cleared;
        RefreshWaveLabel();
    }

    protected override void OnDeactivated()
    {
        Enemies.ForEach(StopWatching);
        base.OnDeactivated();
    }

    public void SetSubmissionID(string? id) => SubmissionID = id?.Trim() ?? "";

    public override void OnPlayerEnter()
    {
        if (IsDisabledForCurrentArea())
        {
            Warn($"'{Object.Name}' is disabled in the current area or game mode, so it will not spawn enemies.");
        }
        else if (!IsAreaReady)
        {
            // This entry is dropped and not remembered. SetToActivatedState calls OnPlayerEnter
            // again once the point is ready, if IsTrigger holds.
            Warn($"'{Object.Name}' ignored player enter because the spawn point is not activated yet. "
                + "Wait for dungeon navmesh creation before using this map prop.");
        }
        else if (_stage == Stage.Waiting)
        {
            StartWave();
        }
        else
        {
            Enemies.ForEach(static enemy => enemy.SetToAlert(invokeOthers: false)); // whoever had lost the hero went home to wait here
        }
    }

    public void HandleClaimRewardButtonPressed()
    {
        // Presses outside Cleared do nothing. Complete sets Paid during the first successful
        // press, so a second one cannot pay twice.
        if (CanClaimReward)
            GrantReward();
    }

    /// <summary>The hero may stand in it already.</summary>
    protected override void SetToActivatedState()
    {
        base.SetToActivatedState();
        if (IsTrigger)
            OnPlayerEnter();
    }

    protected override EnemyGroupData? GetEnemyGroupData() => GameDataManager.Instance.GetGameDataWithKey<EnemyGroupData>(EnemyGroupSourceKey);

    protected override void SetEnemyInitState(Enemy enemy)
    {
        enemy.SetDropGold(AllowSpawnedEnemyDrops);
        // A forced drop also needs drops switched on. With AllowSpawnedEnemyDrops false and
        // SpawnedEnemyMustDropItem true, the foe gives no gold but does drop items.
        enemy.SetDropItems(AllowSpawnedEnemyDrops || SpawnedEnemyMustDropItem);
        enemy.SetMustDropItems(SpawnedEnemyMustDropItem);
        Watch(enemy);
        if (AlertSpawnedEnemiesImmediately)
            enemy.SetToAlert(invokeOthers: false);
    }

    /// <summary>
    /// Null when TriggerOnce is off, and callers take null as nothing to restore or record.
    /// </summary>
    private MapPropSpawnKillRewardSave? GetOrCreateSave() =>
        TriggerOnce ? SubmissionSaves.GetOrCreate(LevelSaveData.OfCurrentArea()?.spawnKillRewardSaves, SubmissionID, Object) : null;

    private void StartWave()
    {
        // Checked before anything is spawned. On a mistake the stage stays Waiting, so the next
        // entry tries again and warns again.
        if (FindConfigurationMistake() is { } mistake)
        {
            Warn(mistake);
            return;
        }

        DoSpawn();
        // Counts the foes that really appeared, not the entries asked for. Zero leaves the stage
        // at Waiting, because an empty wave would have no death to end it.
        _generatedEnemyCount = Enemies.Count;
        if (_generatedEnemyCount == 0)
        {
            Warn($"'{Object.Name}' could not spawn enemies from group '{EnemyGroupSourceKey}'. "
                + $"Parsed entries: {EnemyGroupData.GetSpawnDatas(GetEnemyGroupData()!.EnemyGroup).Count}. "
                + "Check enemy weights, pooling setup, and navmesh spawn validity.");
            return;
        }

        foreach (var enemy in Enemies)
            Template.Named("DeathPuffFX").Instantiate(enemy.Transform.Position).DestroyAfter(2f);
        Audio.Play("places/Warning", Transform.Position);
        // Set before the label is refreshed and the listeners are called, so that both find the
        // point already busy.
        _stage = Stage.Fighting;
        RefreshWaveLabel();
        FirstSight.Explain("Wave");
        OnWaveStarted.Invoke();
    }

    /// <summary>
    /// Returns the first mistake found, or null when the wave can be called. The checks go from the
    /// key to its row to the parsed entries, as each needs the one before. Weights of 0 and 0 are a
    /// mistake, while 0 and 0.5 pass, since one positive weight is enough.
    /// </summary>
    private string? FindConfigurationMistake()
    {
        if (string.IsNullOrWhiteSpace(EnemyGroupSourceKey))
            return $"'{Object.Name}' has no enemyGroupSourceKey assigned.";
        if (GetEnemyGroupData() is not { } group)
            return $"'{Object.Name}' could not resolve EnemyGroupData '{EnemyGroupSourceKey}'.";

        var entries = EnemyGroupData.GetSpawnDatas(group.EnemyGroup);
        var mistake = string.IsNullOrWhiteSpace(group.EnemyGroup) ? "has an empty EnemyGroup field."
            : entries.Count == 0 ? "produced no valid EnemySpawnData entries."
            : !entries.Exists(entry => entry.Weight > 0f) ? "has no positive spawn weights."
            : null;
        return mistake is null ? null : $"EnemyGroupData '{group.Key}' on '{Object.Name}' {mistake}";
    }

    private void Warn(string text) => Log.Warning("[MapProp_SpawnKillReward] " + text, this);

    private void Watch(Enemy enemy)
    {
        // Removing first keeps the handler from being added twice, so watching a foe again is
        // harmless and its death is handled once.
        StopWatching(enemy);
        enemy.OnUnavailable.Add(HandleEnemyUnavailable);
    }

    private void StopWatching(Enemy enemy) => enemy.OnUnavailable.Remove(HandleEnemyUnavailable);

    /// <summary>Only deaths count. When a foe is taken away alive, as at a respawn, the wave is off and can be called again.</summary>
    private void HandleEnemyUnavailable(GameActor actor)
    {
        var enemy = (Enemy)actor;
        StopWatching(enemy);
        Enemies.Remove(enemy);
        if (enemy.IsDead)
        {
            TryClearWave();
            return;
        }

        // Must come before Clear, which drops the references needed to unsubscribe. A leftover
        // handler would let a foe of the old wave reset the next one. With five foes, two dead and
        // a third taken away alive, the last two are released here, and the next entry calls a
        // full new wave.
        Enemies.ForEach(StopWatching);
        Enemies.Clear();
        _stage = Stage.Waiting;
        _generatedEnemyCount = 0;
        RefreshWaveLabel();
    }

    private void TryClearWave()
    {
        if (Enemies.Count == 0)
            _stage = Stage.Cleared;
        RefreshWaveLabel();
        if (!CanClaimReward)
            return;

        // Only a reward that waits for a button needs this record. Without a claim label,
        // GrantReward follows below and stores the claim itself.
        if (ClaimLabel is not null && GetOrCreateSave() is { } save)
        {
            save.WonReward = RewardGetItemsDataKey;
            LevelSaveData.SaveAtCurrentTier();
        }

        OnWaveCleared.Invoke();
        if (ClaimLabel is null)
            GrantReward();
    }

    private void RefreshWaveLabel()
    {
        // With five spawned and two left, this gives 3, shown as 3/5.
        var killed = _generatedEnemyCount - Enemies.Count;
        if (ClonedMapPropLabel is MapPropLabel_EnemySpawnPoint progress)
        {
            progress.SetRewardItemIcon(MonsterIconResourcePath);
            progress.SetProgressText(killed, _generatedEnemyCount);
        }
        else if (ClaimLabel is { } claim)
        {
            TaskReward.Show(claim, MonsterIconResourcePath, RewardGetItemsDataKey);
            // Blank when the win came from the save, where the size of the wave is no longer known
            // and 0/0 would be shown.
            claim.SetAmountText(_generatedEnemyCount > 0 ? $"{killed}/{_generatedEnemyCount}" : "");
            claim.SetPanelState(showClosePanel: CanClaimReward);
            claim.ClaimRewardButton.Interactable = CanClaimReward;
        }
    }

    private void GrantReward()
    {
        // Without a reward row nothing is paid or saved and the stage stays Cleared, so a later
        // press of the button tries again.
        if (TaskReward.ResolveRewardData(RewardGetItemsDataKey) is not { } reward)
        {
            Warn($"Missing GetItemsData '{RewardGetItemsDataKey}'.");
            return;
        }

        TaskReward.Grant(reward, Transform, isClaimed: ClaimLabel is not null);
        // Marked before the save below, so that the claim is stored with it. Without a record the
        // mark is skipped.
        GetOrCreateSave()?.RewardClaimed = true;
        LevelSaveData.SaveAtCurrentTier();
        Area0NpcMissionTelemetry.TrackCompleted(RewardGetItemsDataKey);
        Complete();
        OnRewardGranted.Invoke();
    }

    /// <summary>
    /// Reached after a payment and also from OnStarted for a point paid earlier, so it must not
    /// grant anything. IsBusy stays true during the delay, until Retire destroys the object or
    /// switches the component off.
    /// </summary>
    private void Complete()
    {
        _stage = Stage.Paid;
        TaskReward.ApplyCompletedPresentation(NPC);
        ClonedMapPropLabel?.Object.Active = false;
        CallAfter(TaskReward.CompletedDisableDelaySeconds, Retire);
    }

    private void Retire()
    {
        if (HideObjectOnFinish)
            Object.Destroy();
        else
            Enabled = false;
    }

    /// <summary>Stands on the same spot as the person who is attacked.</summary>
    [Template("RewardFight")]
    private static void BuildFight(SceneObject root)
    {
        root.Add(new SphereCollider { Radius = 1.2f, IsTrigger = true }); // who only passes by calls no foes
        root.Add(new MapProp_SpawnKillReward { MinDonut = 3.5f, MaxDonut = 6f, MapPropLabelTemplate = Template.Named("RewardFightLabel") });
    }

    /// <summary>
    /// Waiting comes first because a new point starts with the default value. The only way back is
    /// from Fighting to Waiting, when a foe is taken away alive. A save can lead straight to
    /// Cleared or Paid.
    /// </summary>
    private enum Stage
    {
        Waiting,
        Fighting,
        Cleared,
        Paid,
    }
}
