using Velmoor.Engine.Collisions;
using Velmoor.Game.Actors;

namespace Velmoor.Game.Items.Drops;

/// <summary>The hero's reach: drops inside its trigger are picked up as soon as they have landed.</summary>
public sealed class PickUpTrigger : Component
{
    private readonly List<DropItem> _dropItems = [];
    private float _lastCheckTime;

    public required GameActor GameActor { get; set; }
    public float CheckInterval { get; set; } = 1f;

    protected override void OnOverlapBegin(Collider other)
    {
        if (other.Find<DropItem>() is not { IsPickUpTriggered: false } drop)
            return;

        DropItemManager.RemoveFromAllItems(drop); // what was touched never expires
        if (!drop.PickUpCheck())
            return;

        _dropItems.Add(drop);
        drop.PickUpAction(GameActor);
    }

    protected override void OnOverlapEnd(Collider other)
    {
        if (other.Find<DropItem>() is { } drop)
            _dropItems.Remove(drop);
    }

    protected override void OnPhysicsStep()
    {
        if (Time.Now <= _lastCheckTime + CheckInterval)
            return;

        _lastCheckTime = Time.Now;
        _dropItems.RemoveAll(static drop => !drop.Exists());
        for (var i = 0; i < _dropItems.Count; i++)
            _dropItems[i].PickUpAction(GameActor);
    }

    /// <param name="reach">An object below the hero. The reach grows with its scale.</param>
    public static void Add(SceneObject reach, GameActor hero)
    {
        reach.Layer = Layers.Named("IgnoreQueries");
        reach.Add(new SphereCollider { Radius = 1f, IsTrigger = true });
        reach.Add(new PickUpTrigger { GameActor = hero, CheckInterval = 0.2f });
    }
}
