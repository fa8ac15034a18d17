using Velmoor.Engine.Collisions;

namespace Velmoor.Game.Levels.Props.Waystones;

/// <summary>The unseen band across the road at which a waystone saves, so that nobody can miss it. It is deeper than the ring, which may open the map.</summary>
public sealed class WaystoneSaveTrigger : MapPropBase
{
    public required MapProp_Waystone Waystone { get; init; }

    public override void OnPlayerEnter() => Waystone.SaveWaystone();

    internal static void Add(MapProp_Waystone waystone)
    {
        var band = waystone.Object.AddChild("SaveVolume", new BoxCollider { Size = new Vector3(18f, 6f, 4f), IsTrigger = true });
        band.Object.Add(new WaystoneSaveTrigger { Waystone = waystone });
    }
}
