/*
 * Spreads the filling of camps over many frames and limits how many unseen foes are parked or
 * brought back at once. Spawn points are registered through static methods that reach the active
 * director by _instance, and they are worked on between a dungeon's creation and its clearing. A
 * scan at intervals first handles distant foes, then queues the camps within reach of the leading
 * hero, and the queue is worked off a few foes per frame. In EndlessDungeon camps are neither
 * queued nor spawned from here, but distant pooling goes on.
 */
using Velmoor.Engine.Drawing.Cameras;
using Velmoor.Game.Actors;
using Velmoor.Game.Heroes;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Records;

namespace Velmoor.Game.Levels.Spawns;

/// <summary>Lets the camps near the hero fill, a few foes each frame, and has unseen foes parked.</summary>
public sealed class EnemySpawnDirector : Component
{
    /// <summary>
    /// Set while a director is active. Without one, registering does nothing and requests return
    /// false, so a spawn point registered too early is not remembered.
    /// </summary>
    [ThreadStatic] private static EnemySpawnDirector? _instance;

    private readonly EnemySpawnQueue _spawnQueue = new();
    private readonly List<EnemySpawnPoint_ProjectBase> _spawnPoints = [];
    private readonly List<EnemySpawnPoint_Elite> _eliteSpawnPoints = [];
    private bool _areaReady;
    private float _nextScanTime;
    private float _nextDistantPoolingScanTime;
    /// <summary>
    /// The camp at which the next pooling scan starts. It may exceed the list after camps were
    /// removed, so it is wrapped before use.
    /// </summary>
    private int _distantPoolingSpawnPointCursor;

    public int MaxEnemiesPerFrame { get; set; } = 2;
    public float ScanInterval { get; set; } = 0.25f;
    public bool EnableDistantEnemyPooling { get; set; } = true;
    public float DistantPoolingScanInterval { get; set; } = 0.25f;
    public float EnemyMinimumPoolDistance { get; set; }
    public float SpawnPointPoolDistance { get; set; }
    public float EnemyPoolGraceSeconds { get; set; } = 0.5f;
    public float PoolingViewportMargin { get; set; } = 0.15f;
    public int MaxEnemiesPooledPerScan { get; set; } = 4;

    public static EnemySpawnDirector EnsureOn(LevelManager level) =>
        _instance ?? level.Object.GetOrAdd<EnemySpawnDirector>();

    protected override void OnActivated()
    {
        _instance = this;
        LevelManager.OnDungeonCreated += HandleDungeonCreated;
        LevelManager.OnDungeonCleared += HandleDungeonCleared;
    }

    protected override void OnFrameUpdate()
    {
        if (!_areaReady)
            return;

        var manages = ShouldUseDistanceManagedSpawning(LevelManager.Instance!.CurrentGameMode);
        if (Time.UnscaledNow >= _nextScanTime)
        {
            // The floor of 0.05 seconds keeps an interval of zero or less from causing a scan in
            // each frame.
            _nextScanTime = Time.UnscaledNow + MathF.Max(0.05f, ScanInterval);
            ScanSpawnPoints(manages);
        }

        // Runs between scans too, so that a camp queued by one scan fills over the following
        // frames. At least one foe is allowed per frame, or the queue would stand still.
        if (manages)
            _spawnQueue.Process(Math.Max(1, MaxEnemiesPerFrame));
    }

    protected override void OnDeactivated()
    {
        LevelManager.OnDungeonCreated -= HandleDungeonCreated;
        LevelManager.OnDungeonCleared -= HandleDungeonCleared;
        _spawnQueue.Clear();
        // Another director may have become active in the meantime; its entry must stay.
        if (_instance == this)
            _instance = null;
    }

    public static void RegisterSpawnPoint(EnemySpawnPoint_ProjectBase point) => _instance?._spawnPoints.Add(point);
    public static void UnregisterSpawnPoint(EnemySpawnPoint_ProjectBase point) => _instance?._spawnPoints.Remove(point);
    public static void RegisterEliteSpawnPoint(EnemySpawnPoint_Elite point) => _instance?._eliteSpawnPoints.Add(point);
    public static void UnregisterEliteSpawnPoint(EnemySpawnPoint_Elite point) => _instance?._eliteSpawnPoints.Remove(point);

    public static bool RequestEliteSpawn(IEnemySpawnQueueItem item) => _instance?._spawnQueue.Enqueue(item, EnemySpawnPriority.Elite) == true;

    /// <summary>Whether it belongs to a camp or is an elite, both of which sleep until the hero comes near.</summary>
    public static bool IsOfCamp(Enemy enemy) => _instance is { } director
        && (director._spawnPoints.Exists(camp => camp.Enemies.Contains(enemy)) || director._eliteSpawnPoints.Exists(home => home.SpawnedEnemy == enemy));

    public static bool ShouldUseDistanceManagedSpawning(GameMode mode) => mode != GameMode.EndlessDungeon;

    public static bool IsWithinActivationDistance(Vector3 playerPosition, Vector3 spawnPosition, float activationDistance)
    {
        // A negative distance counts as 0 and would otherwise turn positive when squared. The edge
        // itself is within reach.
        var reach = MathF.Max(0f, activationDistance);
        return Vector3.DistanceSquared(playerPosition, spawnPosition) <= reach * reach;
    }

    public static bool IsPositionInCameraView(Camera? camera, Vector3 position, float viewportMargin)
    {
        // The picture spans 0 to 1 with its middle at 0.5. A margin of 0.15 gives a reach of 0.65,
        // so positions between -0.15 and 1.15 count as seen on both axes. Z must be positive,
        // since points behind the camera can project into the picture too. Without a camera
        // nothing is seen.
        var reach = 0.5f + Math.Clamp(viewportMargin, 0f, 0.5f);
        return camera?.WorldToViewport(position) is { Z: > 0f } seen && MathF.Abs(seen.X - 0.5f) < reach && MathF.Abs(seen.Y - 0.5f) < reach;
    }

    /// <returns>False while nothing is to be parked.</returns>
    public static bool TryGetDistantPoolingSettings(out DistantPoolingSettings settings)
    {
        settings = default;
        if (_instance is not { EnableDistantEnemyPooling: true } director)
            return false;

        // Lower bound for the times and distances below. Both distances are 0 unless set, and so
        // become 0.1 metres.
        const float Least = 0.1f;
        settings = new DistantPoolingSettings(
            MathF.Max(Least, director.DistantPoolingScanInterval),
            MathF.Max(Least, director.EnemyMinimumPoolDistance),
            MathF.Max(Least, director.SpawnPointPoolDistance),
            MathF.Max(Least, director.EnemyPoolGraceSeconds),
            Math.Clamp(director.PoolingViewportMargin, 0f, 0.5f),
            Math.Max(1, director.MaxEnemiesPooledPerScan));
        return true;
    }

    /// <summary>The foe that the main mission asks for here, if any.</summary>
    private static string? ResolveCurrentMissionEnemyKey() =>
        MainMissionSaveData.GetSave() is { ObjectiveReached: false } mission && mission.GetMissionData() is { } row
        && row.GetMissionObjective() == MissionObjective.DefeatSpecificEnemy && row.CountsInCurrentTier()
        && (string.IsNullOrWhiteSpace(row.AreaKey) || row.AreaKey == LevelManager.Instance!.CurrentAreaData?.Key)
            ? row.DataID
            : null;

    private void HandleDungeonCreated()
    {
        _areaReady = true;
        // Zero makes both scans due in the first frame of the new dungeon.
        _nextScanTime = 0f;
        _nextDistantPoolingScanTime = 0f;
    }

    private void HandleDungeonCleared()
    {
        _areaReady = false;
        _distantPoolingSpawnPointCursor = 0;
        _spawnQueue.Clear();
        // Points of the next dungeon must register after this, or they are lost with the old ones.
        _spawnPoints.Clear();
        _eliteSpawnPoints.Clear();
    }

    private void ScanSpawnPoints(bool manages)
    {
        // Without a leading hero there is nothing to measure from, and the next try comes one scan
        // interval later.
        if (PartyManager.Instance?.LeaderHeroPlayer?.Transform.Position is not { } hero)
            return;

        // Checked within a scan, so pooling cannot run more often than ScanInterval allows. The
        // time moves on only if settings and a camera were there; otherwise the next scan tries
        // again.
        if (Time.UnscaledNow >= _nextDistantPoolingScanTime && TryGetDistantPoolingSettings(out var settings) && Camera.Main is { } camera)
        {
            _nextDistantPoolingScanTime = Time.UnscaledNow + settings.ScanInterval;
            UpdateDistantEnemyPooling(new PoolingScan(hero, camera, settings));
        }

        // Comes after the pooling, which is meant for modes without managed spawning as well.
        if (!manages)
            return;

        var missionKey = ResolveCurrentMissionEnemyKey();
        for (var i = _spawnPoints.Count - 1; i >= 0; i--)
        {
            var point = _spawnPoints[i];
            // Camps holding the foe of the current main mission are queued with their own
            // priority. The key is null when no such foe is wanted here.
            if (point.IsWithinActivationDistance(hero))
                _spawnQueue.Enqueue(point, point.SpawnsEnemy(missionKey) ? EnemySpawnPriority.Mission : EnemySpawnPriority.Nearby);
        }
    }

    /// <summary>Elites come first. The first camp is another one each time, so that a small budget reaches them all.</summary>
    private void UpdateDistantEnemyPooling(in PoolingScan scan)
    {
        var budget = scan.Settings.MaxTransitionsPerScan;
        for (var i = 0; i < _eliteSpawnPoints.Count && budget > 0; i++)
            budget -= _eliteSpawnPoints[i].UpdateDistantEnemyPooling(scan);
        // If the elites used up the budget, the cursor stays, so the camp whose turn it was does
        // not lose it.
        if (_spawnPoints.Count == 0 || budget == 0)
            return;

        // With 5 camps and a cursor of 7 the round starts at camp 2, goes on with 3, 4, 0 and 1
        // while budget remains, and leaves the cursor at 3.
        var start = _distantPoolingSpawnPointCursor % _spawnPoints.Count;
        for (var i = 0; i < _spawnPoints.Count && budget > 0; i++)
            budget -= _spawnPoints[(start + i) % _spawnPoints.Count].UpdateDistantEnemyPooling(scan, budget);
        _distantPoolingSpawnPointCursor = start + 1;
    }
}
