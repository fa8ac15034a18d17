using Velmoor.Engine.Collisions;
using Velmoor.Engine.Storage;
using Velmoor.Game.Actors.Templates;
using Velmoor.Game.Attacks;

namespace Velmoor.Game.Actors.Triggers;

/// <summary>Tries a while after it comes into play.</summary>
public class GameTrigger_OnEnable : GameTriggerBase
{
    public float DelayTime { get; set; }

    protected override void OnActivated() => CallAfter(DelayTime, AttemptEvent);
}

/// <summary>Tries whenever any foe dies.</summary>
public sealed class GameTrigger_OnEnemyDied : GameTriggerBase
{
    protected override void OnActivated() => Enemy.OnEnemyKilled += Attempt;
    protected override void OnDeactivated() => Enemy.OnEnemyKilled -= Attempt;

    private void Attempt(Enemy killed) => AttemptEvent();
}

/// <summary>Tries once on this device, when the hero first steps into its volume. A failed try counts too.</summary>
public sealed class GameTrigger_OneTime : GameTriggerBase
{
    public string Key { get; set; } = "";

    protected override void OnOverlapBegin(Collider other)
    {
        if (other.Object.Tag != HeroTemplate.Tag || Preferences.GetInt(Key) != 0)
            return;

        AttemptEvent();
        Preferences.SetInt(Key, 1);
        Preferences.Save();
    }
}

/// <summary>Tries after each hit of an actor that may set off skills.</summary>
public sealed class GameTrigger_OnAttackHit : GameTriggerBase
{
    public required GameActor GameActor { get; init; }

    protected override void OnStarted() => GameActor.OnAttackAfterHit.Add(Attempt);
    protected override void OnTeardown() => GameActor.OnAttackAfterHit.Remove(Attempt);

    private void Attempt(AttackMessage hit)
    {
        if (hit.attackData is { CanProcSkills: true })
            AttemptEvent();
    }
}

/// <summary>A trigger that knows the actor on whom it hangs.</summary>
public class GameTrigger_GameActorTrigger : GameTriggerBase, IOwnerSettable
{
    public GameActor? GameActor { get; private set; }

    public virtual void SetOwner(GameActor? actor) => GameActor = actor;
}

/// <summary>For templates to wire to a block of their actor; it listens to nothing by itself.</summary>
public sealed class GameActorTrigger_OnBlock : GameTrigger_GameActorTrigger;
