using Velmoor.Game.Levels.Rows;

namespace Velmoor.Game.Levels.Transition;

/// <summary>An area that is asked for, with all that is to change on the way. A request that fails leaves none of it behind.</summary>
internal sealed record AreaRequest(AreaData Area)
{
    /// <summary>The hero arrives in full health.</summary>
    public bool Heals { get; init; }

    public bool AtWaystone { get; init; }

    /// <summary>The waystone becomes the party's last one.</summary>
    public bool SavesAtWaystone { get; init; }

    /// <summary>There is no game to stay in: the hero is dead, or no area stands.</summary>
    public bool MustArrive { get; init; }

    /// <summary>Null keeps the tier.</summary>
    public int? Tier { get; init; }

    /// <summary>Takes the price of a way in that has one.</summary>
    public Action? Pay { get; init; }

    /// <summary>The request that failed, when this one goes home in its place.</summary>
    public AreaRequest? InPlaceOf { get; init; }
}
