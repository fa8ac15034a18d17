using Velmoor.Engine.Animation;
using Velmoor.Engine.Pathfinding;

namespace Velmoor.Game.DevTools.Outings;

/// <summary>Strolls about near where it was put, and stands still now and then.</summary>
public sealed class Stray : Component
{
    private static readonly int Forward = AnimatorParameter.HashOf("y");

    private const float Farthest = 5f;
    private const float WalkingPace = 0.45f; // of its run

    private Vector3 _home;

    protected override void OnStarted()
    {
        _home = Transform.Position;
        Start(Roam());
    }

    protected override void OnFrameUpdate() =>
        Get<Animator>().SetFloat(Forward, Get<NavAgent>().Velocity == Vector3.Zero ? 0f : WalkingPace, 0.15f, Time.Delta);

    private IEnumerator<Wait> Roam()
    {
        var agent = Get<NavAgent>();
        while (true)
        {
            yield return Wait.Seconds(Dice.Range(0.3f, 3f));
            if (Navigation.TryFindRandomPoint(_home, 1f, Farthest, out var next))
                agent.Destination = next.Position;
            yield return Wait.Until(() => agent.RemainingDistance < 0.1f || agent.Velocity == Vector3.Zero);
        }
    }
}
