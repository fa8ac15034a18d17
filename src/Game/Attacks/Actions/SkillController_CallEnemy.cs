using QV.StylizedAnimation;
using Velmoor.Game.Actors;
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Attacks.Launchers;
using Velmoor.Game.CoreRunes;
using Velmoor.Game.Data;
using Velmoor.Game.Levels.Spawns;

namespace Velmoor.Game.Attacks.Actions;

/// <summary>One kind of foe that may answer a call, and how likely it is to.</summary>
public sealed record CalledEnemySpawnEntry(string EnemyKey, float Weight = 1f);

/// <summary>A foe's action that calls a wave of helpers, who may protect it. It calls no more while one of them lives.</summary>
public sealed class SkillController_CallEnemy : StylizedAnimationEffectListener
{
    private const float SecondsToBeSeen = 0.6f; // they may come up beside the hero

    private readonly List<Enemy> _calledEnemies = [];
    private readonly OwnerProtection _protection;

    /// <summary>With the place at which each one appears.</summary>
    public EventList<Vector3> OnEnemyCalled { get; } = new();

    public List<CalledEnemySpawnEntry> EnemyEntries { get; set; } = [];
    public int EnemyLevelOffset { get; set; }
    public int SpawnCount { get; set; } = 1;
    public bool SetSpawnedEnemiesToAlert { get; set; } = true;
    public bool CalledEnemiesCanDropCoins { get; set; }
    public bool CalledEnemiesCanDropItems { get; set; }

    public bool DeductOwnerHealth { get; set; }
    public float OwnerHealthCostPercent { get; set; } = 10f;
    public bool OwnerHealthCostCanKill { get; set; }

    public bool OwnerIsDamageImmuneWhileCalledEnemiesAlive { get; set; } = true;
    public bool OwnerIsAlwaysDamageImmune { get; set; }
    public float CalledEnemiesAliveDamageReductionPercent { get; set; }

    public SpawnPointType SpawnPointType { get; set; }
    public Vector3 Offset { get; set; }

    /// <summary>Metres around the spawn point within which they appear.</summary>
    public float PositionErrorRadius { get; set; }

    public bool HasLivingCalledEnemies => _calledEnemies.Count > 0;

    public SkillController_CallEnemy() => _protection = new OwnerProtection(this);

    /// <summary>The helpers stay in the world.</summary>
    protected override void OnDeactivated()
    {
        base.OnDeactivated();
        foreach (var enemy in _calledEnemies)
            enemy.OnUnavailable.Remove(Forget);
        _calledEnemies.Clear();
        _protection.Clear();
    }

    public override void SetOwner(GameActor? actor)
    {
        base.SetOwner(actor);
        RefreshOwnerProtection();
    }

    public override void Play()
    {
        if (HasLivingCalledEnemies)
        {
            ReleaseAction();
        }
        else if (Animation is not null && CharacterActor is not null)
        {
            base.Play();
        }
        else
        {
            InvokeConfiguredAnimationEvent(AnimationEventType.StateEnter);
            CallNextWave();
            InvokeConfiguredAnimationEvent(AnimationEventType.ActionPoint);
            HandleEndPointEvent();
        }
    }

    public void CallNextWave()
    {
        if (!HasLivingCalledEnemies && SpawnEnemies() > 0)
            DeductOwnerHealthCost();
    }

    protected override void HandleActionPointEvent() => CallNextWave();

    private static CalledEnemySpawnEntry SelectSpawnEntry(List<CalledEnemySpawnEntry> entries) => Dice.Pick(entries, entry => entry.Weight);

    private int SpawnEnemies()
    {
        if (GetValidSpawnEntries() is not { Count: > 0 } entries)
            return 0;

        var level = Math.Max(1, (CharacterActor?.level ?? 1) + EnemyLevelOffset);
        for (var i = 0; i < Math.Max(1, SpawnCount); i++)
        {
            if (EnemySpawnPoint.DynamicSpawnEnemy(SelectSpawnEntry(entries).EnemyKey, level, GetSpawnPosition()) is { } enemy)
                Enlist(enemy);
        }

        RefreshOwnerProtection();
        return _calledEnemies.Count;
    }

    private void Enlist(Enemy enemy)
    {
        enemy.SetDropGold(CalledEnemiesCanDropCoins);
        enemy.SetDropItems(CalledEnemiesCanDropItems);
        enemy.SetStatsBarGoldVisible(false);
        enemy.Transform.Rotation = Angle.AroundUp(Dice.Range(0f, 360f));
        enemy.SetOwner(CharacterActor);
        enemy.ActsFrom = Time.Now + SecondsToBeSeen;
        CoreRuneEffectController.NotifyOwnedActorSpawned(CharacterActor, enemy);
        enemy.OnUnavailable.Add(Forget);
        _calledEnemies.Add(enemy);
        if (SetSpawnedEnemiesToAlert)
            enemy.SetToAlert(invokeOthers: false);
        OnEnemyCalled.Invoke(enemy.Transform.Position);
    }

    /// <summary>It has died or left play.</summary>
    private void Forget(GameActor enemy)
    {
        enemy.OnUnavailable.Remove(Forget);
        _calledEnemies.Remove((Enemy)enemy);
        RefreshOwnerProtection();
    }

    private List<CalledEnemySpawnEntry>? GetValidSpawnEntries()
    {
        if (!GameDataManager.IsInitialized || EnemyEntries.Count == 0)
        {
            Warn(GameDataManager.IsInitialized ? " has no enemy entries." : " cannot spawn enemies because GameDataManager is missing.");
            return null;
        }

        var entries = EnemyEntries.FindAll(entry => !string.IsNullOrWhiteSpace(entry.EnemyKey) && entry.Weight > 0f && IsKnown(entry.EnemyKey));
        if (entries.Count == 0)
            Warn(" has no valid enemy entries with positive weight.");
        return entries;
    }

    private bool IsKnown(string key)
    {
        var isKnown = GameDataManager.Instance.GetGameDataWithKey<CharacterData>(key) is not null;
        if (!isKnown)
            Warn($" cannot find enemy key '{key}'.");
        return isKnown;
    }

    private void Warn(string problem) => Log.Warning("SkillController_CallEnemy on " + Object.Name + problem, this);

    private Vector3 GetSpawnPosition()
    {
        var center = SpawnPointType switch
        {
            SpawnPointType.Owner => GetOwnerPosition() + Offset,
            SpawnPointType.Target => GetTargetPosition() + Offset,
            SpawnPointType.OwnerOwnerTarget => GetOwnerOwnerTargetPosition() + Offset,
            SpawnPointType.Vector3Zero => Offset,
            _ => Transform.Position + Transform.DirectionToWorld(Offset),
        };
        var scatter = Dice.InDisc * MathF.Max(0f, PositionErrorRadius);
        return center + new Vector3(scatter.X, 0f, scatter.Y);
    }

    private Vector3 GetOwnerPosition() => (Owner.OrNull()?.Transform ?? Transform).Position;
    private Vector3 GetTargetPosition() => TargetPositionOf(Owner) ?? GetOwnerPosition();
    private Vector3 GetOwnerOwnerTargetPosition() => TargetPositionOf(Owner?.owner) ?? GetTargetPosition();

    private static Vector3? TargetPositionOf(GameActor? actor) => actor.OrNull()?.Target.OrNull()?.Transform.Position;

    private void DeductOwnerHealthCost()
    {
        if (!DeductOwnerHealth || OwnerHealthCostPercent <= 0f || CharacterActor is not { IsDead: false } owner)
            return;

        var spare = owner.GetCurrentHealth() - (OwnerHealthCostCanKill ? 0 : 1);
        var cost = Math.Min((int)MathF.Ceiling(OwnerHealthCostPercent * owner.GetMaxHealth() / 100f), spare);
        if (cost < 1)
            return;

        owner.SetHealth(-cost);
        if (owner.GetCurrentHealth() >= 1)
            return;

        var here = owner.Transform.Position;
        owner.GameActorHeathReachesZero(new AttackMessage
        {
            damage = cost,
            attacker = owner,
            defender = owner,
            attackerPosition = here,
            defenderPosition = here,
            attackPoint = here,
            showDamageText = false,
        });
    }

    private void RefreshOwnerProtection() => _protection.Set(
        CharacterActor,
        isImmune: OwnerIsAlwaysDamageImmune || (OwnerIsDamageImmuneWhileCalledEnemiesAlive && HasLivingCalledEnemies),
        HasLivingCalledEnemies ? CalledEnemiesAliveDamageReductionPercent : 0f);
}
