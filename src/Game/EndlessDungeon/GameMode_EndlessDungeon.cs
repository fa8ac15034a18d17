using Velmoor.Engine.Drawing.Cameras;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.EndlessDungeon.Records;
using Velmoor.Game.EndlessDungeon.Runs;
using Velmoor.Game.Heroes;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Modes;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Levels.Spawns;

namespace Velmoor.Game.EndlessDungeon;

/// <summary>One wave for each level of a run, from packs that come round again with stronger foes. Each room has a new one.</summary>
public sealed class GameMode_EndlessDungeon : GameMode_WaveBase
{
    private const float IdleScanSeconds = 0.25f;

    [ThreadStatic] private static GameMode_EndlessDungeon? _instance;

    private readonly DistantPooling _parked = new();
    private float _nextDistantPoolingScanTime;
    private int _emptyHanded; // who are still to come and have paid in a run that got no farther

    /// <summary>Null outside the dungeon, and between two of its rooms.</summary>
    public static GameMode_EndlessDungeon? Instance => _instance.OrNull();

    /// <summary>The area whose packs are fought.</summary>
    public string EnemySourceAreaKey { get; set; } = EndlessDungeonFeature.GetDefaultEnemySourceAreaKey();

    public int StartRunLevel { get; set; } = 1;

    /// <summary>The levels that foes gain with each level of the run.</summary>
    public float CurrentRunLevelMultiplier { get; set; } = 3f;

    /// <summary>The levels that foes gain each time the packs have come round.</summary>
    public int AdditionalLevelPerLoop { get; set; }

    public int ActiveEnemyCount => SpawnedEnemies.Count + _parked.ParkedCount;

    private EnemyGroupData CurrentGroup => WaveGroupDatas[CurrentWave % WaveGroupDatas.Count];

    protected override void OnCreated() => _instance = this;

    protected override void OnFrameUpdate()
    {
        if (!QuestInProgress || Time.UnscaledNow < _nextDistantPoolingScanTime)
            return;

        var isPooling = EnemySpawnDirector.TryGetDistantPoolingSettings(out var settings);
        _nextDistantPoolingScanTime = Time.UnscaledNow + (isPooling ? settings.ScanInterval : IdleScanSeconds);
        if (!isPooling || PartyManager.Instance?.LeaderHeroPlayer is not { } hero || Camera.Main is not { } camera)
            return;

        var scan = new PoolingScan(hero.Transform.Position, camera, settings);
        RespawnPooledWaveEnemies(scan, settings.MaxTransitionsPerScan - PoolDistantWaveEnemies(scan));
    }

    protected override bool ShouldAutoStartWaveOnQuestStart() => false;

    protected override void QuestStart()
    {
        base.QuestStart();
        DungeonRooms.Furnish(LevelManager.Instance!.ClonedArea!);
        EndlessDungeonFeature.BeginRun(CurrentArea, EnemySourceAreaKey, Math.Max(StartRunLevel, EndlessDungeonFeature.GetCheckpointStartLevel()));
        WaveGroupDatas = [.. EnemyGroupData.OfArea(EnemySourceAreaKey).OrderBy(group => group.AdditionalEnemyLevel).ThenBy(group => group.ID)];
        if (WaveGroupDatas.Count == 0)
        {
            Log.Warning("[GameMode_EndlessDungeon] Endless Dungeon is not configured."); // the run has begun, so the player can leave it
            QuestInProgress = false;
            return;
        }

        CurrentWave = EndlessDungeonFeature.CurrentRunLevel - 1;
        _emptyHanded = EndlessDungeonProgressSaveData.GetCurrentSeasonSave().PaidOnStart;
        StartWave();
    }

    protected override void StartWave() => Start(SpawnWave(CurrentGroup));

    protected override int GetLevel()
    {
        var scaledRunLevel = (int)MathF.Round(MathF.Max(0f, CurrentRunLevelMultiplier) * (EndlessDungeonFeature.CurrentRunLevel - 1));
        var loopLevelBonus = CurrentWave / WaveGroupDatas.Count * Math.Max(0, AdditionalLevelPerLoop);
        return DifficultySystem.ApplyEnemyLevel(CurrentArea.AreaLevel + scaledRunLevel + loopLevelBonus + CurrentGroup.AdditionalEnemyLevel);
    }

    protected override void SetEnemyInitState(Enemy enemy)
    {
        base.SetEnemyInitState(enemy);
        if (_emptyHanded == 0)
            return;

        enemy.WithholdRewards();
        _emptyHanded--;
    }

    protected override void OnEnemyDeath(AttackMessage? message)
    {
        var fallen = SpawnedEnemies.FindAll(enemy => enemy.IsDead);
        fallen.ForEach(_parked.Forget);
        base.OnEnemyDeath(message);
        var season = EndlessDungeonProgressSaveData.GetCurrentSeasonSave();
        var run = EndlessDungeonFeature.CurrentRunState;
        if (!run.HasOutlastedSeason && (!run.HasClearedFloor || EndlessDungeonFeature.Tracker.IsFighting))
            season.SetPaidOnStart(season.PaidOnStart + fallen.Count(enemy => enemy.GivesExperience));
        if (!QuestInProgress || ActiveEnemyCount > 0 || !EndlessDungeonFeature.Tracker.IsFighting) // hero and foe may fall together
            return;

        var cleared = EndlessDungeonFeature.CurrentRunLevel;
        CurrentWave++;
        _emptyHanded = 0;
        season.SetPaidOnStart(0);
        EndlessDungeonFeature.UpdateCheckpointForClearedRunLevel(cleared);
        EndlessDungeonFeature.AdvanceRunLevel(cleared + 1);
        if (EndlessDungeonFeature.TryRebuildAreaForRunLevelChange(cleared, cleared + 1))
            QuestInProgress = false;
        else
            StartWave();
    }

    /// <returns>How many were parked.</returns>
    private int PoolDistantWaveEnemies(in PoolingScan scan)
    {
        var pooled = 0;
        for (var i = SpawnedEnemies.Count - 1; i >= 0 && pooled < scan.Settings.MaxTransitionsPerScan; i--)
        {
            var enemy = SpawnedEnemies[i];
            if (enemy is Boss or Dummy || !_parked.IsDue(enemy, enemy.SpawnOrigin, scan))
                continue;

            enemy.OnDeathEvent.Remove(OnEnemyDeath);
            SpawnedEnemies.RemoveAt(i);
            _emptyHanded += enemy.GivesExperience ? 0 : 1; // the next that comes back
            _parked.Park(enemy);
            pooled++;
        }

        return pooled;
    }

    private void RespawnPooledWaveEnemies(in PoolingScan scan, int budget)
    {
        for (; budget > 0 && _parked.TryTakeSeen(scan, out var record); budget--)
        {
            var enemy = EnemySpawnPoint.DynamicSpawnEnemy(record.EnemyKey, GetLevel(), record.PooledPosition)!;
            enemy.SetSpawnOrigin(record.SpawnOrigin);
            SpawnedEnemies.Add(enemy);
            enemy.SetToAlert(invokeOthers: false);
            SetEnemyInitState(enemy);
        }
    }
}
