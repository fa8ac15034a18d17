using Velmoor.Engine.Areas;
using Velmoor.Game.Actors;
using Velmoor.Game.Heroes;
using Velmoor.Game.Items.Drops.Kinds;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Items.Drops;

/// <summary>
/// Something that lies in the world to be picked up. It jumps from its source, lands, and is collected when the hero
/// touches it or it has flown to the hero. Make one with <see cref="DropItemManager.Spawn"/>. It is the hero's as soon as it
/// comes to him, or he has touched it: what is seen from then on is only a picture, and nothing is lost with it.
/// </summary>
public class DropItem : Component
{
    private const float LandingFallbackDelaySeconds = 2f;
    private const float PickUpSpeed = 8f;
    private const float MagnetSpeed = 12f;
    private const float Acceleration = 50f;
    private const float CollectDistance = 0.2f;

    [ThreadStatic] private static List<DropItem>? _dropItems;

    private DropJump? _jump;
    private float _landingDeadline; // in real time, for one that is never thrown
    private float _flySpeed; // 0 while it does not fly
    private bool _autoPickUpOnLanding;

    [field: ThreadStatic]
    public static event Action<HapticType>? DropItemHaptic;

    /// <summary>The hero has what it holds, though it may still be on its way.</summary>
    internal event Action? OnGiven;

    /// <summary>Comes twice for what is used up on the spot, such as a potion.</summary>
    public EventList OnPickUp { get; } = new();

    /// <summary>Either lets it fly to the hero soon after it has landed.</summary>
    public bool CanBeMagneted { get; set; }
    public bool AutoMagnet { get; set; }
    public float AutoMagnetDelay { get; set; } = 0.3f;

    public ItemType DropManagerItemType { get; set; }
    public bool ProtectedFromDropCleanup { get; set; }

    /// <summary>Below 0 the registry decides.</summary>
    public float DropLifetimeOverrideSeconds { get; set; } = -1f;

    public DropThrow Throw { get; set; } = new();
    public required DropLook Look { get; set; }

    public bool IsDropItemLanded { get; private set; }

    /// <summary>It is on its way to somebody; the registry leaves it alone.</summary>
    public bool IsPickUpTriggered { get; private set; }

    /// <summary>Null while it is not registered.</summary>
    internal ManagedDropItem? Record { get; set; }

    /// <summary>The hero has what it holds.</summary>
    internal bool IsGiven { get; private set; }

    /// <summary>It lies there for the hero, and follows him if he leaves it behind: see <see cref="LeftLootSaveData"/>.</summary>
    internal bool IsKept { get; private set; }

    /// <summary>What <see cref="LeftLootSaveData"/> keeps of it, and how much. Null for what can't follow the hero.</summary>
    protected virtual (string Key, int Amount)? Loot => null;

    protected GameActor? PickedUpGameActor { get => field.OrNull(); private set; }

    internal static GameActor? Leader => PartyManager.Instance?.LeaderHeroPlayer as GameActor;

    protected override void OnActivated()
    {
        (_dropItems ??= []).Add(this);
        (_jump, _flySpeed, _landingDeadline, PickedUpGameActor) = (null, 0f, float.PositiveInfinity, null);
        IsDropItemLanded = IsPickUpTriggered = _autoPickUpOnLanding = IsGiven = IsKept = false;
        DropItemManager.RegisterDropItem(this);
    }

    protected override void OnFrameUpdate()
    {
        if (_jump is not null)
            FollowJump(_jump);
        else if (!IsDropItemLanded && Time.UnscaledNow >= _landingDeadline)
            Land();

        TryAutoPickUp();
        if (_flySpeed > 0f && IsDropItemLanded)
            Fly();
    }

    protected override void OnDeactivated()
    {
        CancelCall(MagnetToActor);
        _dropItems!.Remove(this);
        DropItemManager.RemoveFromAllItems(this);
    }

    /// <summary>All that are in play.</summary>
    public static IReadOnlyList<DropItem> GetDropItems() => _dropItems ??= [];

    /// <summary>Whether something lies there, or is about to, until somebody comes for it.</summary>
    internal static bool IsAnyWaitingNear(Vector3 place, float distance)
    {
        foreach (var drop in _dropItems ?? [])
        {
            if (!drop.CanBeMagneted && !drop.AutoMagnet && Vector3.Distance(drop._jump?.Landing ?? drop.Transform.Position, place) < distance)
                return true;
        }

        return false;
    }

    /// <summary>Whether something falls or flies to the hero that is his already.</summary>
    internal static bool IsAnyOnItsWay()
    {
        foreach (var drop in _dropItems ?? [])
        {
            if (drop.IsGiven && (drop._jump is not null || drop.PickedUpGameActor is not null))
                return true;
        }

        return false;
    }

    /// <summary>Ends the way of all that comes to the hero by itself, but for potions.</summary>
    public static void CollectPendingAutoPickUpItems()
    {
        if (Leader is not { } leader)
            return;

        var pending = GetDropItems().Where(static drop => drop._autoPickUpOnLanding && drop is not DropItem_Potion).ToList();
        foreach (var drop in pending.Where(static drop => drop.Exists()))
        {
            (drop.PickedUpGameActor, drop.IsDropItemLanded) = (leader, true);
            drop.Collect();
        }
    }

    public static void ClearAllDropItems() => GetDropItems().ToList().ForEach(static drop => drop.DespawnByDropManager());

    /// <param name="prefix">What its label says, before the amount.</param>
    public virtual void Initialize(string prefix, int amount)
    {
        _landingDeadline = Time.UnscaledNow + LandingFallbackDelaySeconds;
        Look.Write(prefix, amount);
    }

    public void SetAutoPickUpOnLanding(bool enabled) => _autoPickUpOnLanding = enabled;

    /// <summary>Without a kind it keeps that of its template.</summary>
    public void SetDropManagerItemType(ItemType itemType)
    {
        if (itemType != ItemType.None)
            DropManagerItemType = itemType;
    }

    public void SetPickUpActor(GameActor actor) => PickedUpGameActor = actor;

    public void PlayDropAnimationWithScatter() => PlayDropAnimationWithScatter(Throw.ScatterRadius.X, Throw.ScatterRadius.Y);

    /// <summary>Jumps to a place beside the hero that can be walked to.</summary>
    public void PlayDropAnimationWithScatter(float minScatterRadius, float maxScatterRadius, float jumpPower = -1f, float duration = -1f) =>
        PlayDropAnimation(Throw.FindLanding(Transform.Position, minScatterRadius, maxScatterRadius), jumpPower, duration);

    /// <param name="jumpPower">The height of the arc; never less than its own.</param>
    /// <param name="duration">Its own unless above 0.</param>
    public void PlayDropAnimation(Vector3 landingPosition, float jumpPower = -1f, float duration = -1f)
    {
        CancelCall(MagnetToActor);
        IsDropItemLanded = IsPickUpTriggered = false;
        _jump = new DropJump(Transform.Position, landingPosition, MathF.Max(jumpPower, Throw.JumpPower), duration > 0f ? duration : Throw.Duration);
        Look.ShowJump(0f);
    }

    public virtual bool PickUpCheck() => true;

    /// <summary>Lets it fly to somebody, once it has landed.</summary>
    public virtual void PickUpAction(GameActor? pickUpActor)
    {
        if (!IsDropItemLanded || IsPickUpTriggered || !pickUpActor.Exists())
            return;

        (IsPickUpTriggered, PickedUpGameActor) = (true, pickUpActor);
        SetFlyToActor(PickUpSpeed);
        GiveToHero();
    }

    /// <summary>It has fallen for the hero: what comes to him by itself is his at once, and the rest is kept for him.</summary>
    internal void FallForHero()
    {
        if (_autoPickUpOnLanding || AutoMagnet || CanBeMagneted)
            GiveToHero();
        else
            Keep(true);
    }

    internal void MarkGiven() => IsGiven = true;

    /// <summary>It has lain there for too long.</summary>
    internal void Expire()
    {
        Keep(false);
        DespawnByDropManager();
    }

    /// <summary>Goes without giving anything.</summary>
    public virtual void DespawnByDropManager()
    {
        DropItemManager.RemoveFromAllItems(this);
        _dropItems!.Remove(this);
        Object.Destroy();
    }

    protected virtual HapticType GetCollectHapticType() => HapticType.Medium;

    /// <summary>Puts what it holds into the account. Runs once.</summary>
    protected virtual void Give() { }

    /// <summary>The end of its way to the hero.</summary>
    protected virtual void Collect()
    {
        GiveToHero();
        (_flySpeed, _autoPickUpOnLanding) = (0f, false);
        DropItemHaptic?.Invoke(GetCollectHapticType());
        OnPickUp.Invoke();
        Look.ShowCollected();
        DespawnByDropManager();
    }

    private void GiveToHero()
    {
        if (IsGiven)
            return;

        IsGiven = true;
        Keep(false);
        Give();
        OnGiven?.Invoke();
    }

    private void Keep(bool isKept)
    {
        if (IsKept == isKept || Loot is not { } loot)
            return;

        IsKept = isKept;
        LeftLootSaveData.Change(loot.Key, isKept ? loot.Amount : -loot.Amount);
    }

    private void FollowJump(DropJump jump)
    {
        var progress = jump.Advance(Time.UnscaledDelta);
        Transform.Position = jump.PlaceAt(progress);
        Look.ShowJump(progress);
        if (progress >= 1f)
            Land();
    }

    private void Land()
    {
        (_jump, IsDropItemLanded) = (null, true);
        Look.ShowLanded();
        if (_autoPickUpOnLanding || !(CanBeMagneted || AutoMagnet) || Leader is not { } leader)
            return;

        PickedUpGameActor = leader;
        CallAfter(AutoMagnetDelay, MagnetToActor);
    }

    private void TryAutoPickUp()
    {
        if (_autoPickUpOnLanding && IsDropItemLanded && !IsPickUpTriggered)
            PickUpAction(Leader);
    }

    private void MagnetToActor() => SetFlyToActor(MagnetSpeed);

    private void SetFlyToActor(float speed)
    {
        if (PickedUpGameActor is null || _flySpeed > 0f)
            return;

        Look.HideLabel();
        _flySpeed = speed;
    }

    private void Fly()
    {
        if (PickedUpGameActor is not { } actor)
        {
            (_flySpeed, IsPickUpTriggered) = (0f, false);
            Look.ShowLanded();
            return;
        }

        var way = (actor.Transform.Position - Transform.Position).Flat();
        var step = MathF.Min(way.Length(), Time.Delta * _flySpeed);
        Transform.Position = Slopes.Follow(Transform.Position, way.Normalized() * step);
        _flySpeed += Time.Delta * Acceleration;
        if (way.Length() - step <= CollectDistance)
            Collect();
    }
}
