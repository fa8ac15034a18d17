using Velmoor.Engine.Input;
using Velmoor.Engine.Pathfinding;
using Velmoor.Game.Actors;

namespace Velmoor.Game.DevTools.Autoplay;

/// <summary>Finds the way over the ground. The test player and the automation driver steer by it.</summary>
public sealed class Legs
{
    private readonly NavPath _path = new();

    /// <summary>Holds the stick in a direction on the ground; zero lets go.</summary>
    public static void Steer(Vector3 direction)
    {
        var flat = direction.Flat().Normalized(); // the camera looks north
        Controls.MovePadStick(new Vector2(flat.X, flat.Z));
    }

    /// <summary>Where to head now on the way to a place, or as near as the ground leads.</summary>
    public Vector3 DirectionTo(HeroPlayer hero, Vector3 place)
    {
        var from = hero.Transform.Position;
        return ((hero.Agent.CalculatePath(place, _path) ? _path.FindNextFrom(from) : place) - from).Flat();
    }

    /// <summary>Metres to walk; infinite where the ground leads no nearer than <paramref name="within"/>.</summary>
    public float DistanceTo(HeroPlayer hero, Vector3 place, float within = 1f) =>
        hero.Agent.CalculatePath(place, _path) && (_path.Corners[^1] - place).Flat().Length() <= within
            ? _path.Length
            : float.PositiveInfinity;
}
