using Velmoor.Engine.Collisions;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks.Hits;
using Velmoor.Game.Attacks.Rows;
using Velmoor.Game.Data.Columns;

namespace Velmoor.Game.Attacks;

/// <summary>A fire, a cloud, a frost: hits whoever enters its trigger at once, and all inside again at each tick of its row.</summary>
public class AttackDamageOverTime : Attack
{
    [KeyOf(typeof(AttackData))] private const string Frostgale = "Frostgale";
    private const float LongFrame = 0.1f;

    private readonly List<GameActor> _targets = [];
    private readonly List<GameActor> _ticking = [];
    private readonly Action<GameActor> _removeTarget;
    private float _lastAttackedTime;
    private bool _hasLoggedMissingAttackData;

    public bool IsActive { get; private set; } = true;

    public AttackDamageOverTime() => _removeTarget = RemoveGameActorFromTarget;

    protected override void OnFrameUpdate()
    {
        if (!Attacker.Exists() || !IsActive)
            return;

        if (AttackData is not { } row)
            LogMissingRowOnce();
        else if (_targets.Count > 0 && Time.Now > _lastAttackedTime + row.GetTickRate())
            Tick(row);
    }

    protected override void OnOverlapBegin(Collider other) => TrackTargetFromCollider(other, attackImmediately: true);
    protected override void OnOverlapStay(Collider other) => TrackTargetFromCollider(other, attackImmediately: false);

    protected override void OnOverlapEnd(Collider other)
    {
        if (TargetQuery.ActorOf(other) is { } actor)
            RemoveGameActorFromTarget(actor);
    }

    protected override void OnDeactivated() => ForgetTargets();

    public void SetActive(bool isActive)
    {
        IsActive = isActive;
        if (!isActive)
            ForgetTargets();
    }

    protected internal override void PrepareAttackMessage(AttackMessage message) => message.isDamageOverTime = true;

    private void LogMissingRowOnce()
    {
        if (!_hasLoggedMissingAttackData)
            Log.Error($"[AttackDamageOverTime] Missing AttackData for sourceKey '{SourceKey}' on '{Object.Name}'.");
        _hasLoggedMissingAttackData = true;
    }

    private void Tick(AttackData row)
    {
        _lastAttackedTime = Time.RecentOrNow(_lastAttackedTime + row.GetTickRate());
        _ticking.AddRange(_targets); // a copy: deaths take targets off the list
        for (var i = _ticking.Count - 1; i >= 0 && IsActive; i--)
        {
            if (_targets.Contains(_ticking[i]))
                Hit(_ticking[i]);
        }

        _ticking.Clear();
    }

    private void TrackTargetFromCollider(Collider collider, bool attackImmediately)
    {
        if (!IsActive || !Attacker.Exists() || TargetQuery.TargetOf(collider, Attacker.CampID) is not { } target)
            return;

        if (!_targets.Contains(target)) // before the hit, which may kill the target or end the volume
        {
            if (_targets.Count == 0 && attackImmediately)
                _lastAttackedTime = Time.Now; // else the first to enter would take a tick in the same frame
            _targets.Add(target);
            target.OnUnavailable.Add(_removeTarget);
        }

        if (attackImmediately)
            Hit(target);
    }

    private void Hit(GameActor target)
    {
        if (WaveVictims is not null)
        {
            if (WaveVictims.TryGetValue(target, out var last) && Time.Now < last + AttackData?.GetTickRate() - LongFrame) // ticks wait for a frame
                return;
            WaveVictims[target] = Time.Now;
        }

        InitAttack();
        if (AttackHit(Attacker, target, Transform.Position) is { isDodge: false } message && SourceKey == Frostgale)
            target.ApplyStatusEffect("Frost", Attacker, target, message);
    }

    private void RemoveGameActorFromTarget(GameActor actor)
    {
        if (_targets.Remove(actor))
            actor.OnUnavailable.Remove(_removeTarget);
    }

    private void ForgetTargets()
    {
        while (_targets.Count > 0)
            RemoveGameActorFromTarget(_targets[^1]);
    }
}
