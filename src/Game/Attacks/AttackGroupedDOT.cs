using Velmoor.Engine.Areas;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks.Hits;

namespace Velmoor.Game.Attacks;

/// <summary>A box that hurts over time and does not stack: all volumes of one row hit an actor once a tick between them.</summary>
public sealed class AttackGroupedDOT : Attack
{
    private bool _hasJoined;

    /// <summary>From the object to the center of the box, in the object's own axes.</summary>
    public Vector3 Offset { get; set; }

    public Vector3 BoxSize { get; set; } = Vector3.One;

    private HitArea Area =>
        new(IsBox: true, Slopes.Follow(Transform.Position, Transform.DirectionToWorld(Offset)), Transform.Rotation, BoxSize, Radius: 0f);

    protected override void OnActivated() => Start(WaitAndProcessAttackGroup());

    protected override void OnDeactivated()
    {
        if (_hasJoined)
            AttackManager.Instance?.RemoveAttackGroupToProcess(this);
        _hasJoined = false;
    }

    /// <summary>Adds those inside who are not on the list yet.</summary>
    internal void GetDefenders(List<GameActor> defenders)
    {
        if (Attacker.Exists())
            TargetQuery.Collect(Area, Attacker.CampID, defenders);
    }

    private IEnumerator<Wait> WaitAndProcessAttackGroup()
    {
        yield return Wait.Frame; // it gets its owner after it wakes
        if (!Enabled || AttackData is not { AttackGroup: true } || AttackManager.Instance is not { } manager)
            yield break;

        _hasJoined = true;
        manager.AddAttackGroupToProcess(this);
        manager.SpawnGizmo(Area);
    }
}
