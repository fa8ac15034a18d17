using Velmoor.Engine.Animation;
using Velmoor.Engine.Input;
using Velmoor.Engine.Pathfinding;
using Velmoor.Engine.Windows;

namespace Velmoor.Game.DevTools.Outings;

/// <summary>Walks where the player points: a drag is a stick, and so are arrow keys, WASD and the pad.</summary>
public sealed class Walker : Component
{
    private static readonly int Forward = AnimatorParameter.HashOf("y");

    private const float FullDrag = 0.12f; // of the picture's width

    protected override void OnFrameUpdate()
    {
        var way = Controls.Mouse.IsHeld()
            ? (Controls.Mouse.Position - Controls.Mouse.PressPosition) / (FullDrag * Screen.Width)
            : Controls.Stick;
        if (way.LengthSquared() > 1f)
            way = way.Normalized();

        var agent = Get<NavAgent>();
        var velocity = new Vector3(way.X, 0f, way.Y) * agent.Speed;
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
