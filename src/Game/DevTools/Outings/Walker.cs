using Velmoor.Engine.Animation;
using Velmoor.Engine.Pathfinding;
using Velmoor.Engine.Ui;

namespace Velmoor.Game.DevTools.Outings;

/// <summary>Walks where the player's stick points.</summary>
public sealed class Walker : Component
{
    private static readonly int Forward = AnimatorParameter.HashOf("y");

    public required ScreenStick Stick { get; init; }

    protected override void OnFrameUpdate()
    {
        var agent = Get<NavAgent>();
        var velocity = new Vector3(Stick.Horizontal, 0f, Stick.Vertical) * agent.Speed;
        var from = Transform.Position;
        agent.Velocity = velocity;
        agent.Move(velocity * Time.Delta);
        if (velocity != Vector3.Zero)
            Transform.Rotation = Angle.Toward(Transform.Rotation, Angle.Look(velocity), agent.AngularSpeed * Time.Delta);

        var farthest = agent.Speed * Time.Delta;
        var pace = farthest > 0f ? Vector3.Distance(from, Transform.Position) / farthest : 0f; // nobody runs on the spot at a wall
        Get<Animator>().SetFloat(Forward, MathF.Min(pace, 1f), 0.1f, Time.Delta);
    }
}
