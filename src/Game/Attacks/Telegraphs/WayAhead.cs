using Velmoor.Engine.Areas;
using Velmoor.Game.Attacks.Flights;

namespace Velmoor.Game.Attacks.Telegraphs;

/// <summary>
/// The red line on the ground before a shot. Its warning goes as it leaves, and whoever stepped back at once would be hit by what he
/// no longer saw coming.
/// </summary>
public sealed class WayAhead : Component
{
    public required BulletProjectile Shot { get; init; }
    public required DynamicAttackIndicataor_Line Line { get; init; }

    public static void Add(SceneObject look, BulletProjectile shot, float radius)
    {
        var line = DynamicAttackIndicataor_Line.Add(look, 2f * radius);
        line.SetFill(1f);
        line.Object.Add(new WayAhead { Shot = shot, Line = line });
        line.Object.Active = true;
    }

    protected override void OnLateFrameUpdate()
    {
        Transform.Position = Slopes.OnGround(Shot.Transform.Position);
        Line.SetLength(Shot.GetTravelDistanceLimit() - Shot.DistanceTraveled);
    }
}
