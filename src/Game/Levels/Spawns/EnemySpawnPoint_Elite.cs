using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.Clock;
using Velmoor.Game.Clock.Records;
using Velmoor.Game.Heroes;
using Velmoor.Game.Levels.BossRooms;
using Velmoor.Game.Levels.Props;
using Velmoor.Game.Levels.Props.Labels;
using Velmoor.Game.Save;
using Velmoor.Game.Shop.Buffs;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Levels.Spawns;

/// <summary>The home of one named foe. After a kill it stays away for a while, by the game clock and across restarts.</summary>
public sealed class EnemySpawnPoint_Elite : Component, IEnemySpawnQueueItem
{
    private const float WakeDistance = 8f;

    private readonly DistantPooling _parked = new();
    private readonly ReachCheck _reach = new();
    private Lease<Enemy>? _spawned;
    private Enemy? _listenedTo; // outlasts the lease when the area takes the foe away
    private MapPropLabel? _timerText;
    private bool _spawnRequestActive;

    public string EnemyKey { get; set; } = "";

    /// <summary>Of the record that holds the time of the kill. No other point has it; it counts for all tiers.</summary>
    public string KEY { get; set; } = "";

    public float RespawnCoolTime { get; set; } = 180f;

    /// <summary>Added to the area's level.</summary>
    public int AdditionalLevel { get; set; }

    public Template? EliteStatsBar { get; set; }

    /// <summary>Null while it is beaten or parked.</summary>
    public Enemy? SpawnedEnemy => _spawned is { } lease && lease.TryGet(out var enemy) ? enemy : null;

    public bool IsSpawnRequestValid => ActiveAndEnabled && CanSpawnNow();

    private GameTimerSaveData? KillTimer => SaveHandler.IsInitialized ? SaveHandler.GetWithKey<GameTimerSaveData>(KEY) : null;

    protected override void OnActivated()
    {
        _timerText = MapPropLabel.Show(Template.Named("MapPropLabel"), Transform);
        _timerText.SetOffset(Vector3.UnitZ * -2.5f); // on the ground in front, clear of the foe's own bar
        EnemySpawnDirector.RegisterEliteSpawnPoint(this);
        RequestSpawn();
        Tick();
        GameTimerManager.OnTicked += Tick;
        TimeLimitedBuffManager.Changed += Tick;
    }

    protected override void OnFrameUpdate()
    {
        _timerText!.Object.Active = SpawnedEnemy is not { isAlerted: true }; // who fights wears a name of his own there
        if (Time.Delta > 0f && SpawnedEnemy is { isAlerted: false } elite && PartyManager.Instance?.LeaderHeroPlayer is { } hero
            && Vector3.Distance(hero.Transform.Position, Transform.Position) < WakeDistance
            && _reach.IsReachable(hero, Transform.Position))
        {
            elite.SetToAlert(invokeOthers: false);
        }
    }

    protected override void OnDeactivated()
    {
        GameTimerManager.OnTicked -= Tick;
        TimeLimitedBuffManager.Changed -= Tick;
        EnemySpawnDirector.UnregisterEliteSpawnPoint(this);
        Release();
        _spawnRequestActive = false;
        _parked.Clear();
        _timerText?.Object.Destroy();
    }

    public bool TryBeginSpawnRequest()
    {
        if (_spawnRequestActive || !IsSpawnRequestValid)
            return false;

        _spawnRequestActive = true;
        return true;
    }

    public bool SpawnNextQueuedEnemy()
    {
        if (_spawnRequestActive && IsSpawnRequestValid)
            SpawnEnemyAt(Transform.Position, Transform.Position);
        return false;
    }

    public void FinishSpawnRequest(bool cancelled) => _spawnRequestActive = false;

    /// <returns>1 when the elite was parked or brought back, else 0.</returns>
    public int UpdateDistantEnemyPooling(in PoolingScan scan)
    {
        if (_parked.TryTakeSeen(scan, out var record))
        {
            SpawnEnemyAt(record.PooledPosition, record.SpawnOrigin);
            return 1;
        }

        if (SpawnedEnemy is not { } elite || !_parked.IsDue(elite, Transform.Position, scan))
            return 0;

        Release();
        _parked.Park(elite);
        return 1;
    }

    private bool CanSpawnNow() => SpawnedEnemy is null && _parked.ParkedCount == 0
        && SaveHandler.IsInitialized && GameTimerManager.LocalTimeTick > 0 && GetRemainingTime() <= 0f;

    private float GetRemainingTime() => KillTimer is { } kill
        ? RespawnCoolTime * TimeLimitedBuffManager.RespawnMultiplier - GameTimerManager.GetPassedTime(kill.SavedTime)
        : 0f;

    private void RequestSpawn()
    {
        var level = LevelManager.Instance;
        if (level?.CurrentAreaData is not null && EnemySpawnDirector.ShouldUseDistanceManagedSpawning(level.CurrentGameMode))
            EnemySpawnDirector.RequestEliteSpawn(this);
        else if (CanSpawnNow())
            SpawnEnemyAt(Transform.Position, Transform.Position);
    }

    private void SpawnEnemyAt(Vector3 position, Vector3 spawnOrigin)
    {
        Release();
        KillTimer?.RemoveTimer();
        _timerText!.SetLabelText(Translate.T("EliteSpawnPoint_Spawned"));
        var level = EnemySpawner.LevelInCurrentArea(AdditionalLevel);
        if (EnemySpawnPoint.DynamicSpawnEnemy(EnemyKey, level, position, EliteStatsBar) is not { } elite)
            return;

        _spawned = elite.Lease();
        _listenedTo = elite;
        elite.SetSpawnOrigin(spawnOrigin);
        elite.OnDeathEvent.Add(InvokeOnEnemyKilled);
        elite.SetEliteStatus(true);
        elite.SetMustDropItems(true);
    }

    private void InvokeOnEnemyKilled(AttackMessage? message)
    {
        Release();
        new GameTimerSaveData { KEY = KEY }.SetTime(GameTimerManager.LocalTimeTick);
        Tick();
    }

    private void Tick()
    {
        if (KillTimer is null)
            return;

        if (GetRemainingTime() is > 0f and var remaining)
            _timerText!.SetLabelText(BossRoomCooldown.DescribeWait((int)MathF.Ceiling(remaining)));
        else if (TimeScale.Current > 0f) // nobody should look up from a letter into its face
            RequestSpawn();
    }

    private void Release()
    {
        _listenedTo?.OnDeathEvent.Remove(InvokeOnEnemyKilled);
        _spawned = null;
        _listenedTo = null;
    }

    /// <summary>
    /// "Elite", "NightmareElite" and "HellElite" are there from that tier on. An area file sets
    /// "EnemySpawnPoint_Elite.EnemyKey" and "EnemySpawnPoint_Elite.KEY".
    /// </summary>
    [TemplateFamily]
    private static IEnumerable<Template> All() =>
        from tier in Enum.GetValues<ChapterDifficulty>()
        select new Template(tier == ChapterDifficulty.Normal ? "Elite" : $"{tier}Elite", root => Build(root, tier));

    private static void Build(SceneObject root, ChapterDifficulty firstTier) => AreaDifficultyContent.AddChildFrom(root, "Point", firstTier)
        .Add(new EnemySpawnPoint_Elite { EliteStatsBar = Template.Find("StatsBar_Elite") });
}
