using Velmoor.Engine.Areas;
using Velmoor.Engine.Drawing;
using Velmoor.Game.Attacks.Flights;

namespace Velmoor.Game.Attacks.Telegraphs;

/// <summary>
/// The red line on the ground before a shot. Its warning goes as it leaves, and whoever stepped back at once would be hit by what he
/// no longer saw coming.
/// </summary>
public sealed class WayAhead : Component
{
    public required BulletProjectile Shot { get; init; }
    public required GroundMark Mark { get; init; }

    /// <summary>Metres that it flies.</summary>
    public required float Range { get; init; }

    public static void Add(SceneObject look, BulletProjectile shot, float range, float radius)
    {
        var way = look.AddChild("Way");
        var mark = way.Add(new GroundMark { Form = MarkForm.Line, Width = 2f * radius, Fill = 1f });
        way.Add(new WayAhead { Shot = shot, Mark = mark, Range = range });
    }

    protected override void OnLateFrameUpdate()
    {
        Transform.Position = Slopes.OnGround(Shot.Transform.Position);
        Mark.Radius = MathF.Max(Range - Shot.DistanceTraveled, 0f) + Mark.Width / 2f; // it hits half its width farther, as its warning said
    }
}
