using Velmoor.Engine.Drawing;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.Data;
using Velmoor.Game.Heroes;
using Velmoor.Game.Levels.Props.Labels;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Shop.Buffs;

namespace Velmoor.Game.Levels.Spawns;

/// <summary>A camp: its pack comes when the hero is near, wakes as one, and is back a while after it was beaten.</summary>
public class EnemySpawnPoint_ProjectBase : EnemySpawnPoint, IEnemySpawnQueueItem
{
    private const float SecondsOfNotice = 5f;

    private readonly CampAlert _alert;
    private readonly RespawnTimer _respawn = new();
    private readonly DistantPooling _parked = new();
    private (EnemyGroupData Group, List<EnemySpawnData> SpawnDatas)? _request;
    private HashSet<string>? _enemyKeys;
    private bool _hasCompletedInitialSpawn;

    /// <summary>Its pack has seen the hero, and is not awake yet.</summary>
    [field: ThreadStatic]
    public static event Action<EnemySpawnPoint_ProjectBase>? OnHeroNoticed;

    /// <summary>Hears how far the cooldown has come, from 0 to 1, every frame that it lasts.</summary>
    public event Action<float>? OnSpawnCooldownUpdated;

    /// <summary>The key of its pack's row.</summary>
    public string EnemyGroupSourceKey { get; set; } = "Default";

    public float ActivationDistance { get; set; } = 30f;

    /// <summary>Seconds until a beaten pack is back; 0 for never.</summary>
    public float SpawnCooldown { get; set; } = 15f;

    /// <summary>In place of that in the first difficulty, where beginners hunt; null for none.</summary>
    public float? BeginnersCooldown { get; set; }

    /// <summary>Points at the hero whom the camp is about to notice.</summary>
    public GroundMark? AlertIndicator { get; set; }

    public bool IsSpawnRequestValid => ActiveAndEnabled && !IsDisabledForCurrentArea();

    /// <summary>Parked foes too.</summary>
    public int AliveCount => Enemies.Count + _parked.ParkedCount;

    /// <summary>Its pack sees the hero: if he stays there he is attacked in a moment.</summary>
    public bool IsNoticingHero { get; private set; }

    /// <summary>One of its pack is after the hero.</summary>
    public bool IsFighting => Enemies.Exists(static enemy => enemy is { IsHunting: true, IsDead: false });

    /// <summary>Nobody is there, and nobody would come yet.</summary>
    public bool IsEmptied => AliveCount == 0 && _request is null && !IsReadyForSpawn;

    /// <summary>Its pack was beaten before, and may be back.</summary>
    public bool WasBeaten { get; private set; }

    /// <summary>How long nobody will be there; infinite for a pack that doesn't come back.</summary>
    public float SecondsEmpty => !IsEmptied ? 0f : Cooldown > 0f ? _respawn.SecondsLeft : float.PositiveInfinity;

    internal MapPropLabel_EnemySpawnPoint? Label => ClonedMapPropLabel as MapPropLabel_EnemySpawnPoint;

    private bool IsReadyForSpawn => !_hasCompletedInitialSpawn || (Cooldown > 0f && _respawn.IsOver);

    private float Cooldown => DifficultySystem.CurrentTier == 0 ? BeginnersCooldown ?? SpawnCooldown : SpawnCooldown;

    private static HeroPlayer? Leader => PartyManager.Instance?.LeaderHeroPlayer;

    public EnemySpawnPoint_ProjectBase() => _alert = new CampAlert(this);

    protected override void OnActivated()
    {
        base.OnActivated();
        EnemySpawnDirector.RegisterSpawnPoint(this);
    }

    protected override void OnStarted()
    {
        base.OnStarted();
        Label?.LevelText.Text = $"{GetEnemyLevel() + 1}";
    }

    protected override void OnFrameUpdate()
    {
        if (!IsAreaReady || IsDisabledForCurrentArea())
            return;

        DropGoneEnemies();
        if (Leader is { } hero && _alert.Watch(hero))
            SetPointToAlert();
        FollowNotice();
        UpdateRespawnTimer();
    }

    protected override void OnDeactivated()
    {
        EnemySpawnDirector.UnregisterSpawnPoint(this);
        FinishSpawnRequest(cancelled: true);
        while (Enemies.Count > 0)
            Release(Enemies[^1]);
        _parked.Clear();
        base.OnDeactivated();
    }

    public bool IsWithinActivationDistance(Vector3 playerPosition) =>
        EnemySpawnDirector.IsWithinActivationDistance(playerPosition, Transform.Position, ActivationDistance);

    public bool SpawnsEnemy(string? enemyKey) => enemyKey is not null && (_enemyKeys ??= ReadEnemyKeys()).Contains(enemyKey);

    public bool TryBeginSpawnRequest()
    {
        if (!IsSpawnRequestValid || !IsAreaReady || _request is not null || AliveCount > 0 || !IsReadyForSpawn)
            return false;
        if (GetEnemyGroupData() is not { } group || EnemyGroupData.GetSpawnDatas(group.EnemyGroup) is not { Count: > 0 } spawnDatas)
            return false;

        _request = (group, spawnDatas);
        CurrentBioMass = 0;
        _respawn.Reset();
        Label?.SetFillRing(0f);
        return true;
    }

    public bool SpawnNextQueuedEnemy() => _request is var (group, spawnDatas) && SpawnNextOf(group, spawnDatas);

    public void FinishSpawnRequest(bool cancelled)
    {
        _hasCompletedInitialSpawn |= _request is not null && !cancelled;
        _request = null;
    }

    /// <summary>Brings back those whose place is seen, then parks those that are not.</summary>
    /// <returns>How much of the budget that took.</returns>
    public int UpdateDistantEnemyPooling(in PoolingScan scan, int budget)
    {
        DropGoneEnemies();
        var used = RespawnPooledEnemies(scan, budget);
        for (var i = Enemies.Count - 1; i >= 0 && used < budget; i--)
        {
            var enemy = Enemies[i];
            if (enemy is Boss or Dummy || !_parked.IsDue(enemy, Transform.Position, scan))
                continue;
            Release(enemy);
            _parked.Park(enemy);
            used++;
        }

        return used;
    }

    protected override EnemyGroupData? GetEnemyGroupData() => GameDataManager.Instance.GetGameDataWithKey<EnemyGroupData>(EnemyGroupSourceKey);

    protected override void SetEnemyInitState(Enemy enemy)
    {
        if (enemy.CombatRules is { } rules)
            _alert.Widen(rules);
        enemy.OnTakeDamage.RemoveAllListeners(); // it may carry those of an owner before
        enemy.OnTakeDamage.Add(SetPointToAlert);
        enemy.OnDeathEvent.Remove(RemoveEnemy);
        enemy.OnDeathEvent.Add(RemoveEnemy);
        if (_alert.IsFull)
            enemy.SetToAlert(invokeOthers: false);
    }

    protected override void ReportNoBioMass(EnemyGroupData group) =>
        Log.Error($"Enemy {group.EnemyGroup} has 0 bio mass. This will cause infinite spawning. Please fix the data.", this);

    /// <returns>How many came back.</returns>
    private int RespawnPooledEnemies(in PoolingScan scan, int budget)
    {
        var count = 0;
        for (; count < budget && _parked.TryTakeSeen(scan, out var record); count++)
        {
            var enemy = DynamicSpawnEnemy(record.EnemyKey, GetEnemyLevel(), record.PooledPosition)!;
            enemy.SetSpawnOrigin(record.SpawnOrigin);
            SetEnemyInitState(enemy);
            Enemies.Add(enemy);
        }

        return count;
    }

    private HashSet<string> ReadEnemyKeys() =>
        [.. EnemyGroupData.GetSpawnDatas(GetEnemyGroupData()?.EnemyGroup).Select(entry => entry.Enemy.Sample.Get<Enemy>().SourceKey)];

    /// <summary>A hit on one wakes them all, however far the hero is.</summary>
    private void SetPointToAlert()
    {
        if (Leader is { } hero)
            _alert.Raise(hero);
        foreach (var enemy in Enemies)
        {
            if (enemy is not { IsDead: false, IsRetreating: false, isAlerted: false })
                continue;
            enemy.SetToAlert(invokeOthers: false);
            enemy.OnTakeDamage.Remove(SetPointToAlert);
        }
    }

    private void FollowNotice()
    {
        var wasNoticing = IsNoticingHero;
        IsNoticingHero = Leader is not null && Enemies.Count > 0 && _alert.SecondsToWake < SecondsOfNotice;
        if (IsNoticingHero && !wasNoticing && !_alert.IsFull)
            OnHeroNoticed?.Invoke(this);
    }

    private void UpdateRespawnTimer()
    {
        if (AliveCount > 0 || !_hasCompletedInitialSpawn || _request is not null)
            return;

        WasBeaten = true;
        _respawn.Run(Cooldown * TimeLimitedBuffManager.RespawnMultiplier);
        if (IsPositionInCameraView(Transform.Position))
            Label?.SetFillRing(_respawn.Progress);
        OnSpawnCooldownUpdated?.Invoke(_respawn.Progress);
    }

    // The message can't say who died: a foe can be killed without one.
    private void RemoveEnemy(AttackMessage? message) => DropGoneEnemies();

    private void DropGoneEnemies()
    {
        for (var i = Enemies.Count - 1; i >= 0; i--)
        {
            if (Enemies[i] is { IsDead: true } or { Object.ActiveInHierarchy: false })
                Release(Enemies[i]);
        }
    }

    private void Release(Enemy enemy)
    {
        Enemies.Remove(enemy);
        _parked.Forget(enemy);
        enemy.OnTakeDamage.Remove(SetPointToAlert);
        enemy.OnDeathEvent.Remove(RemoveEnemy);
    }
}
