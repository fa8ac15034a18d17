using Velmoor.Game.Actors;

namespace Velmoor.Game.Abilities.Calls;

/// <summary>Measures the way of an actor, in straight lines from one look to the next.</summary>
internal sealed class Odometer
{
    private Vector3 _lastPosition;
    private float _traveled;

    /// <summary>True once, however far the actor went beyond the mark; then the count begins anew.</summary>
    public bool HasPassed(GameActor actor, float metres)
    {
        var position = actor.Transform.Position;
        _traveled += Vector3.Distance(_lastPosition, position);
        _lastPosition = position;
        if (_traveled < metres)
            return false;

        _traveled = 0f;
        return true;
    }

    /// <summary>The way since the last look does not count.</summary>
    public void Skip(GameActor actor) => _lastPosition = actor.Transform.Position;

    public void Reset(GameActor actor) => (_lastPosition, _traveled) = (actor.Transform.Position, 0f);
}
