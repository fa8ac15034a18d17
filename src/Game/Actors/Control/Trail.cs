using Velmoor.Engine.Areas;
using Velmoor.Engine.Pathfinding;

namespace Velmoor.Game.Actors.Control;

/// <summary>
/// Remembers how the hero has run of late, so that foes can strike at where he will be if he goes on so: straight ahead, or
/// in a ring of any size. Who stands, or has just set out or turned, is struck at where he is: so whoever steps out of one warning
/// doesn't run into the next.
/// </summary>
internal sealed class Trail(HeroPlayer hero)
{
    private const float SecondsBetweenPlaces = 0.1f;
    private const int Half = 8; // places: each half of his way is compared with the other
    private const float SlowestRun = 1f;
    private const float FastestRun = 15f; // whoever is faster dashes, or was warped
    private const float LeastLikeness = 0.8f;

    private readonly Vector3[] _places = new Vector3[2 * Half + 1]; // on the flat, the newest first
    private Vector3 _last;
    private float _nextAt;

    /// <summary>Late in each frame, when all that moves him in its time has moved him.</summary>
    public void Follow()
    {
        if (Time.Delta == 0f)
            return; // a blow or a pause holds time. A warp meanwhile shows in the next frame

        var place = hero.Transform.Position.Flat();
        if ((place - _last).Length() > FastestRun * Time.Delta)
        {
            Array.Fill(_places, place);
            _last = place;
        }

        for (_nextAt = MathF.Max(_nextAt, Time.Now - Time.Delta); _nextAt <= Time.Now; _nextAt += SecondsBetweenPlaces)
        {
            Array.Copy(_places, 0, _places, 1, _places.Length - 1);
            _places[0] = Vector3.Lerp(place, _last, (Time.Now - _nextAt) / Time.Delta);
        }

        _last = place;
    }

    /// <summary>The spot on the ground that he reaches in so many seconds if he goes on as he runs.</summary>
    public Vector3 PlaceIn(float seconds)
    {
        const float HalfSeconds = Half * SecondsBetweenPlaces;
        var position = hero.Transform.Position;
        var (before, now) = (_places[Half] - _places[2 * Half], _places[0] - _places[Half]);
        var isKeptTo = MathF.Min(before.Length(), now.Length()) > LeastLikeness * MathF.Max(before.Length(), now.Length());
        if (!hero.isMoving || !isKeptTo || now.Length() < SlowestRun * HalfSeconds)
            return position;

        // In a ring, each way of so many seconds is turned against the last by the same angle.
        var turn = Angle.SignedBetween(before, now);
        var halves = seconds / HalfSeconds;
        var sinceNewest = (Time.Now - _nextAt + SecondsBetweenPlaces) / HalfSeconds; // he has run on in his ring
        var half = turn / 2f * Angle.ToRadians;
        var longer = MathF.Abs(turn) < 1f ? halves : MathF.Sin(half * halves) / MathF.Sin(half);
        var way = Vector3.Transform(now * longer, Angle.AroundUp(turn * ((1f + halves) / 2f + sinceNewest)));
        Navigation.RayCast(position, Slopes.Follow(position, way), out var end, hero.Agent.Areas, hero.Agent.AgentType);
        return end; // at a wall or an edge he comes no farther
    }
}
