using Velmoor.Engine.Pathfinding;

namespace Velmoor.Game.Actors.Behaviours.Tasks;

/// <summary>Walks a quarter of the way round the target. It fails when that takes too long.</summary>
internal sealed class CircleTask : WalkTask
{
    private const float ArrivedWithin = 0.5f;

    private Vector3 _destination;

    public void Run(float seconds, float radius)
    {
        if (IsStarting)
            BeginWalk(radius);
        if (!Runner.InDefaultState)
            return;

        if (HasCome(_destination, ArrivedWithin))
        {
            Finish(success: true, stopMovement: false);
            return;
        }

        MoveTo(_destination);
        if (TimedOut(seconds))
            Finish(success: false);
    }

    private void BeginWalk(float radius)
    {
        ResetAgent();
        _destination = Position;
        if (Owner.Target.OrNull()?.Transform.Position is not { } target)
            return;

        var offset = (target - Position).Flat();
        var way = (offset.LengthSquared() <= 0.0001f ? Owner.Transform.Forward : offset).Normalized();
        var aside = radius * new Vector3(-way.Z, 0f, way.X);
        if (Navigation.RayCast(target, target + aside, out _, Owner.Agent.Areas, Owner.Agent.AgentType))
            aside = -aside; // the ground ends there, and it would walk into the target
        _destination = NavmeshUltility.GetClosestNavMeshPoint(Owner.Agent, target + aside);
        MoveTo(_destination);
    }
}
