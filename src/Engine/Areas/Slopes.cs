namespace Velmoor.Engine.Areas;

/// <summary>
/// Fights are level: what stands, strikes, flies or lies somewhere has a height above the ground there, and only that counts.
/// Whoever works out where something goes works in level places, as if all ground had the height 0, and raises the result.
/// </summary>
public static class Slopes
{
    /// <summary>Some of the ways here rise.</summary>
    public static bool AreHere => AreaInPlay.Terrain is { AreWaysLevel: false };

    /// <summary>The height at which people walk there. It goes on level beside the ways.</summary>
    public static float HeightAt(Vector3 place) => AreaInPlay.Terrain?.FightHeight(place.XZ()) ?? 0f;

    /// <summary>A place of the world as it would be on level ground.</summary>
    public static Vector3 Level(Vector3 place) => place - Vector3.UnitY * HeightAt(place);

    /// <summary>A level place as it lies in the world.</summary>
    public static Vector3 Raise(Vector3 place) => place + Vector3.UnitY * HeightAt(place);

    /// <summary>The spot on the ground below a place, or above it.</summary>
    public static Vector3 OnGround(Vector3 place) => place with { Y = HeightAt(place) };

    /// <summary>How far two places are apart on level ground.</summary>
    public static float Distance(Vector3 a, Vector3 b) => Vector3.Distance(Level(a), Level(b));

    /// <summary>Where a way leads that is given as on level ground.</summary>
    public static Vector3 Follow(Vector3 from, Vector3 way) => Raise(Level(from) + way);
}
