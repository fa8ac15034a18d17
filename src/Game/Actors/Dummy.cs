using Velmoor.Game.Attacks;

namespace Velmoor.Game.Actors;

/// <summary>A foe to practise on: it never moves, reports every hit, and stands up again when it is killed.</summary>
public sealed class Dummy : Enemy
{
    /// <summary>The damage of each hit, also of one that it was immune to.</summary>
    [field: ThreadStatic]
    public static event Action<int>? OnDummyDamageTaken;

    public override bool IsHunting => false;

    protected override void OnStarted() => FreezeDummyMovement();

    public override void Initialize(int level)
    {
        base.Initialize(level);
        SetDropItems(false);
        SetDropGold(false);
        SetStatsBarGoldVisible(false);
    }

    public override void TakeHit(AttackMessage message) { }

    public override void TakeDamage(AttackMessage? message)
    {
        base.TakeDamage(message);
        if (message is null)
            return;

        FreezeDummyMovement();
        OnDummyDamageTaken?.Invoke(message.damage);
    }

    public override void KillGameActor(AttackMessage? message)
    {
        base.KillGameActor(message);
        SetHealthByRatio(100);
        IsDead = false;
    }

    public void FreezeDummyMovement()
    {
        SetLockRotationState(true);
        StopMovement();
        StopAgent();
        Agent.UpdatesRotation = false;
    }

    public string GetName() => Object.Name;

    public int GetAttack() => 10;

    public Vector3 GetForward() => Transform.Forward;
}
