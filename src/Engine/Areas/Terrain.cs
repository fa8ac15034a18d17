using Velmoor.Engine.Drawing.Shapes;

namespace Velmoor.Engine.Areas;

/// <summary>How high the ground of an area is at every place, and how far its ways are.</summary>
internal sealed class Terrain
{
    private const float Ledge = 1.9f; // metres on which the pieces of the edge stand

    private readonly Land _land;
    private readonly StretchMap<Ground> _ground;
    private readonly StretchMap<Water> _water;
    private readonly Hill[] _hills;

    public Terrain(AreaFile area, Land land)
    {
        _land = land;
        _ground = new StretchMap<Ground>(area.Ground);
        _water = new StretchMap<Water>(area.Water);
        _hills = area.Hills;
        AreWaysLevel = area.Ground.All(ground => ground.IsLevel);
    }

    /// <summary>People walk at height 0 everywhere.</summary>
    public bool AreWaysLevel { get; }

    /// <summary>The upright box around all ways.</summary>
    public (Vector2 Min, Vector2 Max) Bounds
    {
        get
        {
            var bounds = _ground.All.Select(ground => ground.Bounds).ToArray();
            return (bounds.Select(box => box.Min).Aggregate(Vector2.Min), bounds.Select(box => box.Max).Aggregate(Vector2.Max));
        }
    }

    /// <summary>The height at which people walk: also that of a jetty, which stands over the water. No hill reaches onto a way.</summary>
    public float WalkHeight(Vector2 point) => AreWaysLevel ? 0f : Blend(point, withDecks: true, out _);

    /// <summary>
    /// The same on the ways. Beyond them it goes on level, so that a shot over the edge of a stair neither climbs nor falls. Only in areas
    /// with hills it follows the ground there.
    /// </summary>
    public float FightHeight(Vector2 point)
    {
        if (AreWaysLevel)
            return 0f;

        var height = Blend(point, withDecks: true, out var beyond);
        if (beyond <= 0f || _hills.Length > 0)
            return height;

        var (weights, sum) = (0f, 0f);
        foreach (var ground in _ground.All) // a shot may fly on to where no way is near
        {
            var weight = 1f / Cube(0.3f + ground.DistanceTo(point, out height));
            weights += weight;
            sum += weight * height;
        }

        return sum / weights;
    }

    /// <summary>What things fall on.</summary>
    public float FloorHeight(Vector2 point) => Beyond(point) <= 0f ? WalkHeight(point) : Height(point);

    /// <summary>The height of the ground itself.</summary>
    public float Height(Vector2 point)
    {
        var height = AreWaysLevel && _hills.Length == 0 ? 0f : Blend(point, withDecks: false, out _);
        var beyond = Beyond(point);
        if (beyond > 0f)
            height += (Noise.Patches(point.X * 1.3f + 9f, point.Y * 1.3f) - 0.45f) * _land.Roll * Curves.SmoothStep(beyond / 4f) + CliffAt(point, beyond);

        foreach (var water in _water.Near(point))
        {
            var bank = MathF.Min(-water.DistanceTo(point, out _), Beyond(point, withDecks: false)); // it also runs under decks
            height += (water.Level - 0.8f - height) * Curves.SmoothStep(bank / 1.6f + 0.25f);
        }

        return height;
    }

    /// <summary>Where a thing stands, or floats.</summary>
    public float StandHeight(Vector2 point)
    {
        var height = FloorHeight(point);
        foreach (var water in _water.Near(point))
        {
            if (water.DistanceTo(point, out _) < 0f)
                height = MathF.Max(height, water.Level);
        }

        return height;
    }

    /// <summary>Metres to the nearest ground on which people walk, negative on it.</summary>
    public float Beyond(Vector2 point, bool withDecks = true)
    {
        var nearest = StretchMap<Ground>.Reach;
        foreach (var ground in _ground.Near(point))
        {
            if (withDecks || ground.Deck is null)
                nearest = MathF.Min(nearest, ground.DistanceTo(point, out _));
        }

        return nearest;
    }

    /// <summary>Metres to the nearest bank, negative in the water.</summary>
    public float ToWater(Vector2 point)
    {
        var nearest = StretchMap<Water>.Reach;
        foreach (var water in _water.Near(point))
            nearest = MathF.Min(nearest, water.DistanceTo(point, out _));
        return nearest < StretchMap<Water>.Reach ? MathF.Max(nearest, -Beyond(point, withDecks: false)) : nearest; // ways lead over it on dry ground
    }

    /// <summary>Each way keeps its height up to its edge; between them, and down to the hills, the ground slopes.</summary>
    /// <param name="beyond">Metres to the nearest way, 0 on it.</param>
    private float Blend(Vector2 point, bool withDecks, out float beyond)
    {
        const float OfHills = 0.02f;
        var weights = OfHills;
        var sum = OfHills * HillsAt(point);
        beyond = StretchMap<Ground>.Reach;
        foreach (var ground in _ground.Near(point))
        {
            if (!withDecks && ground.Deck is not null)
                continue;
            var distance = MathF.Max(ground.DistanceTo(point, out var height), 0f);
            beyond = MathF.Min(beyond, distance);
            var weight = MathF.Max(1f / Cube(0.3f + distance) - 1f / Cube(0.3f + StretchMap<Ground>.Reach), 0f);
            weights += weight;
            sum += weight * height;
        }

        return sum / weights;
    }

    private float HillsAt(Vector2 point)
    {
        var height = 0f;
        foreach (var hill in _hills)
            height += hill.Height * Curves.SmoothStep(1f - Vector2.Distance(hill.At.Place, point) / hill.Radius);
        return height;
    }

    /// <summary>Full height where the rock faces the camera, a low step where it would hide whoever walks behind it.</summary>
    private float CliffAt(Vector2 point, float beyond)
    {
        var crags = 0.75f + 0.5f * Noise.Patches(point.X * 3f, point.Y * 3f);
        if (_land.Cliff <= 0f)
            return _land.Cliff * crags * Curves.SmoothStep((beyond - Ledge) / 1.6f);
        var facing = Beyond(point + Vector2.UnitY * 0.6f) - Beyond(point - Vector2.UnitY * 0.6f);
        var share = 0.18f + 0.82f * Curves.SmoothStep(facing / 1.2f * 0.7f + 0.45f);
        return _land.Cliff * share * crags * Curves.SmoothStep((MathF.Min(beyond, ToWater(point)) - 0.15f) / 1.3f);
    }

    private static float Cube(float value) => value * value * value;
}
