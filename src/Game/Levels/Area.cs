using Velmoor.Engine.Drawing;
using Velmoor.Game.Actors;
using Velmoor.Game.Levels.Props;
using Velmoor.Game.Levels.Props.Waystones;

namespace Velmoor.Game.Levels;

/// <summary>The root of an area that is played: where the hero enters it, and the points to which missions lead.</summary>
public sealed class Area : Component
{
    public required Transform SpawnPoint { get; init; }

    /// <summary>The places of the area's file, by their number.</summary>
    public required IReadOnlyList<Transform> GPSPoints { get; init; }

    /// <summary>Makes an area from its file. Its props find this component above them when they wake.</summary>
    public static Area Instantiate(Template template, SceneObject? parent = null)
    {
        var root = template.Instantiate(parent, active: false);
        var places = root.FindChild("Places")!.Children.Select(place => place.Transform).ToList();
        var area = root.Add(new Area { SpawnPoint = places[0], GPSPoints = places });
        root.Active = true;
        return area;
    }

    protected override void OnActivated()
    {
        LevelManager.OnDifficultyChanged += FollowTier;
        FollowTier();
    }

    protected override void OnDeactivated() => LevelManager.OnDifficultyChanged -= FollowTier;

    protected override void OnStarted()
    {
        foreach (var actor in FindAllInChildren<GameActor>())
            actor.OrNull()?.Initialize(0);
    }

    public List<AreaSwitchTrigger> GetAreaSwitchTriggers() => FindAllInChildren<AreaSwitchTrigger>();

    /// <summary>Null in an area without one.</summary>
    public MapProp_Waystone? GetWaystone() => FindAllInChildren<MapProp_Waystone>().FirstOrDefault();

    /// <summary>Where a hero stands who comes by waystone.</summary>
    public Vector3? WaystonePosition => GetWaystone()?.SpawnPoint.Position;

    private void FollowTier() => Find<Daylight>()?.Hour = (Hour)DifficultySystem.CurrentTier;
}
