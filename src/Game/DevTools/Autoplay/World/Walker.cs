using Velmoor.Game.Heroes;
using Velmoor.Game.Levels.Props;
using static Velmoor.Game.DevTools.Autoplay.Glance;

namespace Velmoor.Game.DevTools.Autoplay.World;

/// <summary>Moves the test player's hero, never into a hazard, and remembers what for.</summary>
internal sealed class Walker
{
    private readonly Legs _legs = new();
    private readonly Hazards _hazards = new();
    private string _doing = "nothing yet";
    private Vector3? _goal;
    private Vector3 _spot;
    private float _spotSince;
    private float _walkedAt;

    /// <returns>Whether the hero stands in a hazard, and is on the way out.</returns>
    public bool TryDodge()
    {
        _hazards.Look(_goal);
        if (_hazards.FindWayOut(Here) is not { } wayOut)
            return false;

        Legs.Steer(wayOut);
        return true;
    }

    /// <inheritdoc cref="Legs.DistanceTo"/>
    public float WayTo(Vector3 place, float within = 2f) => _legs.DistanceTo(Hero, place, within);

    public bool CanReach(Vector3 place) => float.IsFinite(WayTo(place));

    public void WalkTo(Vector3 place, string doing)
    {
        if (place != _goal || Time.Now > _walkedAt + 0.5f || Vector3.Distance(Here, _spot) > 1.2f)
            (_spot, _spotSince) = (Here, Time.Now);
        (_doing, _goal, _walkedAt) = (doing, place, Time.Now);
        Legs.Steer(_hazards.Bend(Here, FindDirection(place).Normalized()));
    }

    public void Stand(string doing)
    {
        (_doing, _goal) = (doing, null);
        Legs.Steer(Vector3.Zero);
    }

    public void LetGoAt(MouseUpRingTrigger? ring, string doing)
    {
        if (ring is null)
            Stand($"waiting before {doing}");
        else if (!ring.IsPlayerInTrigger)
            WalkTo(ring.Transform.Position, doing);
        else if (Time.UnscaledNow % 2f < 0.2f) // who stood there already has to move before letting go
            Legs.Steer(ring.Transform.Position - Here + Vector3.UnitX * 0.01f);
        else
            Stand(doing);
    }

    /// <summary>Who hasn't got on for two seconds steps aside: a hazard lies across the way.</summary>
    private Vector3 FindDirection(Vector3 place) => Time.Now > _spotSince + 2f && Vector3.Distance(Here, place) > 2.4f
        ? Vector3.Cross(Vector3.UnitY, place - Here) * (Time.Now % 8f < 4f ? 1f : -1f)
        : _legs.DirectionTo(Hero, place);

    public override string ToString() => PartyManager.Instance?.LeaderHeroPlayer is null
        ? _doing
        : $"{_doing} at {Name(Here)}" + (_goal is { } goal ? $", {WayTo(goal):0.#} m from {Name(goal)}" : "");

    private static string Name(Vector3 place) => $"({place.X:0.#}, {place.Z:0.#})";
}
