using Velmoor.Engine.Collisions;
using Velmoor.Game.Analytics;

namespace Velmoor.Game.Levels.Props;

/// <summary>Marks where a level begins.</summary>
public sealed class StartPoint : Component;

/// <summary>Marks where a level ends.</summary>
public sealed class ExitPoint : Component;

/// <summary>Marks the button that starts a level.</summary>
public sealed class LevelStartButton : Component;

/// <summary>Marks a decoration whose distance to the hero is of interest.</summary>
public sealed class MapVisual_ProximityCheck : Component;

/// <summary>Remembers that the hero has walked into it.</summary>
public sealed class Portal : MapPropBase
{
    public bool Triggered { get; private set; }

    public override void OnPlayerEnter() => Triggered = true;
}

/// <summary>Tells analytics that the hero has come to a spot.</summary>
public sealed class GATracker : MapPropBase
{
    public string EventName { get; set; } = "";

    /// <summary>Without it, once for an account.</summary>
    public bool Repeatable { get; set; }

    public override void OnPlayerEnter() => GameAnalyticEventHandler.SendDesignEvent(EventName, 0f, Repeatable);

    [Template(nameof(GATracker))]
    private static void Build(SceneObject root)
    {
        root.Add(new SphereCollider { Radius = 3f, IsTrigger = true });
        root.Add<GATracker>();
    }
}
