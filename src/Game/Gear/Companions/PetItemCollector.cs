using Velmoor.Engine.Animation;
using Velmoor.Game.Actors;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Drops;
using Velmoor.Game.Items.Drops.Kinds;

namespace Velmoor.Game.Gear.Companions;

/// <summary>The kinds of drop that a pet may fetch.</summary>
[Flags]
public enum DropKinds
{
    None = 0,
    Gold = 1,
    OtherCurrency = 2,
    UpgradeMaterials = 4,
    RawItems = 8,
    Keys = 16,
    Potions = 32,
    Equipment = 64,

    /// <summary>All but gold and potions, which the player likes to pick up himself.</summary>
    Usual = OtherCurrency | UpgradeMaterials | RawItems | Keys | Equipment,
}

/// <summary>Lets a pet call the drops around it to itself, every few seconds.</summary>
public sealed class PetItemCollector : Component
{
    private const float PickupRadius = 30f;
    private const float ScanInterval = 0.25f;
    private const float CollectionInterval = 3f;

    private readonly List<DropItem> _queued = [];
    private readonly List<DropItem> _onTheirWay = [];
    private float _nextScanTime;
    private float _nextCollectionTime;

    public required Animator animator { get; init; }
    public DropKinds Collects { get; set; } = DropKinds.Usual;

    /// <summary>A drop has reached the pet.</summary>
    public EventList OnFetched { get; } = new();

    public bool IsCollecting => _queued.Count > 0;

    protected override void OnActivated()
    {
        _nextScanTime = 0f;
        _nextCollectionTime = Time.Now + CollectionInterval;
    }

    protected override void OnDeactivated()
    {
        foreach (var drop in _onTheirWay)
            drop.OnPickUp.Remove(OnFetched.Invoke);
        _onTheirWay.Clear();
        _queued.Clear();
    }

    /// <param name="rewardActor">Who drinks the potions.</param>
    /// <returns>Whether it has called any drop in this frame.</returns>
    public bool TryCollect(GameActor rewardActor)
    {
        var isDue = Time.Now >= _nextCollectionTime;
        if (isDue || Time.Now >= _nextScanTime)
            QueueNearbyDrops();
        if (!isDue)
            return false;

        _nextCollectionTime = Time.Now + CollectionInterval;
        var hasCollected = false;
        for (var i = _queued.Count - 1; i >= 0; i--)
            hasCollected |= TryCall(_queued[i], rewardActor);
        _queued.Clear();
        if (hasCollected)
            PlayPickUpFeedback();
        return hasCollected;
    }

    public bool CanCollect(DropItem? drop) => GetCollectBlockReason(drop).Length == 0;

    /// <summary>Why the pet leaves a drop alone; empty when it would fetch it.</summary>
    public string GetCollectBlockReason(DropItem? drop) => drop switch
    {
        null => "dropItem_null",
        _ when !drop.Exists() => "transform_null",
        { IsDropItemLanded: false } => "not_landed",
        { IsPickUpTriggered: true } => "pickup_already_triggered",
        _ when !drop.PickUpCheck() => "pickup_check_failed",
        _ when !IsAllowedDropType(drop) => $"type_not_allowed:{drop.DropManagerItemType}:{drop.GetType().Name}",
        _ => "",
    };

    public void PlayPickUpFeedback() => animator.Play("Cast");

    private static DropKinds KindOf(DropItem drop) => drop switch
    {
        DropItem_Potion or { DropManagerItemType: ItemType.Potion } => DropKinds.Potions,
        DropItemCurrency_Gold => DropKinds.Gold,
        DropItem_Unique or { DropManagerItemType: ItemType.UniqueEquipment or ItemType.MonthlyUniqueEquipment } => DropKinds.Equipment,
        { DropManagerItemType: ItemType.Key or ItemType.SilverKey or ItemType.MagicKey or ItemType.DungeonKey } => DropKinds.Keys,
        DropItem_RawItem or { DropManagerItemType: ItemType.RawItem } => DropKinds.RawItems,
        DropItemCurrency_UpgradeMaterial or { DropManagerItemType: ItemType.UpgradeMaterials } => DropKinds.UpgradeMaterials,
        { DropManagerItemType: >= ItemType.UpgradeMaterial_Weapon and <= ItemType.UpgradeMaterial_Boots } => DropKinds.UpgradeMaterials,
        DropItemCurrency => DropKinds.OtherCurrency,
        _ => DropKinds.None,
    };

    private bool IsAllowedDropType(DropItem drop) => (Collects & KindOf(drop)) != 0;

    private void QueueNearbyDrops()
    {
        _nextScanTime = Time.Now + ScanInterval;
        _onTheirWay.RemoveAll(static drop => !drop.Exists());
        var drops = DropItem.GetDropItems();
        for (var i = drops.Count - 1; i >= 0; i--)
        {
            var drop = drops[i];
            if (!IsAllowedDropType(drop)) // asked first, or every coin would build its reason at every scan
                continue;

            var isNear = Vector3.DistanceSquared(drop.Transform.Position, Transform.Position) <= PickupRadius * PickupRadius;
            if (isNear && CanCollect(drop) && !_queued.Contains(drop))
                _queued.Add(drop);
        }
    }

    private bool TryCall(DropItem drop, GameActor rewardActor)
    {
        if (!CanCollect(drop))
            return false;

        _onTheirWay.Add(drop);
        drop.OnPickUp.Add(OnFetched.Invoke);
        drop.PickUpAction(drop is DropItem_Potion ? rewardActor : Find<GameActor>() ?? rewardActor);
        return true;
    }
}
