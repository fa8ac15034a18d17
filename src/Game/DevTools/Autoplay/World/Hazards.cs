using Velmoor.Engine.Collisions;
using Velmoor.Engine.Drawing;
using Velmoor.Engine.Pathfinding;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.Levels.Props;
using Velmoor.Game.Levels.Props.Tasks;

namespace Velmoor.Game.DevTools.Autoplay.World;

/// <summary>
/// Where the test player doesn't want to stand: in warnings, on burning ground, and in a passage or a boss's ring that it has
/// not come for.
/// </summary>
internal sealed class Hazards
{
    private const float Margin = 0.6f; // metres kept from an edge
    private const float ReactionShare = 0.25f; // of a warning's time passes before a person moves

    private readonly List<GroundMark> _warnings = [];
    private readonly List<SphereCollider> _places = [];

    /// <param name="goal">A passage or ring that lies there is no hazard.</param>
    public void Look(Vector3? goal)
    {
        _warnings.Clear();
        _warnings.AddRange(Scene.InPlay<GroundMark>().Where(static mark => mark.Color == GroundMark.Danger && mark.Fill > ReactionShare));

        var fields = Scene.InPlay<AttackDamageOverTime>().Where(static field => field.Attacker is Enemy);
        var rings = Scene.InPlay<MapProp_SpawnKillReward>().Where(static ring => ring is { TriggerOnce: false, Enemies: [] });
        var triggers = rings.Concat<Component>(Scene.InPlay<AreaSwitchTrigger>())
            .Where(trigger => goal is not { } place || Vector3.Distance(place, trigger.Transform.Position) > 1f);
        _places.Clear();
        _places.AddRange(triggers.Concat(fields).Select(static thing => thing.Find<SphereCollider>()).OfType<SphereCollider>());
    }

    public bool Cover(Vector3 place)
    {
        foreach (var warning in _warnings)
        {
            if (warning.Covers(place, Margin))
                return true;
        }

        foreach (var sphere in _places)
        {
            if ((place - sphere.Transform.Position).Flat().Length() < sphere.Radius + 2f * Margin)
                return true;
        }

        return false;
    }

    /// <summary>The shortest straight way out of all of them; null while the hero stands in none.</summary>
    public Vector3? FindWayOut(Vector3 from)
    {
        if (!Cover(from))
            return null;

        for (var metres = 1f; metres <= 8f; metres++)
        {
            for (var degrees = 0f; degrees < 360f; degrees += 30f)
            {
                var way = Vector3.Transform(Vector3.UnitZ * metres, Angle.AroundUp(degrees));
                if (IsFree(from, way))
                    return way;
            }
        }

        return null;
    }

    /// <summary>The direction itself, or the nearest that leads past a hazard; zero when there is none.</summary>
    public Vector3 Bend(Vector3 from, Vector3 direction)
    {
        const float Step = 0.7f;
        if (!Cover(from + direction * Step))
            return direction;

        foreach (var degrees in (ReadOnlySpan<float>)[30f, -30f, 60f, -60f, 90f, -90f])
        {
            var bent = Vector3.Transform(direction, Angle.AroundUp(degrees));
            if (IsFree(from, bent * Step))
                return bent;
        }

        return Vector3.Zero;
    }

    private bool IsFree(Vector3 from, Vector3 way) => !Cover(from + way) && !Navigation.RayCast(from, from + way, out _);
}
