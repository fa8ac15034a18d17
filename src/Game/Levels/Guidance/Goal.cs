namespace Velmoor.Game.Levels.Guidance;

/// <summary>Where the arrow leads now.</summary>
internal readonly record struct Goal(Transform Place, GoalSign Sign = GoalSign.Marker);

/// <summary>What shows a goal once the hero is near. From afar the arrow does.</summary>
internal enum GoalSign
{
    /// <summary>A marker over it.</summary>
    Marker,

    /// <summary>The arrow still, until he is healed: a marker over the stone might stand on his head.</summary>
    Arrow,

    /// <summary>A foe comes into the picture by himself, and needs no arrow while he is in it.</summary>
    Foe,

    /// <summary>Nothing.</summary>
    None,
}
