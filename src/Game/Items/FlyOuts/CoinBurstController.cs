/*
 * Turns rewards into flights of icons. PlayRewardBurst groups the entries by kind, TryPlayReward
 * finds the icon and the counter and reserves the frame, and Burst hands the icons to FlyingIcons,
 * whose arrivals bounce the counter. Counters have to be registered beforehand, or a corner stands
 * in where there is one. The bag for picked-up drops is held apart in _inventory, but shares the
 * rest scales in BurstDestinations.
 */
using System.Diagnostics.CodeAnalysis;
using Velmoor.Engine.Drawing.Effects;
using Velmoor.Engine.Sound;
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;
using Velmoor.Game.Items.RewardViews;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Ui.Following;

namespace Velmoor.Game.Items.FlyOuts;

/// <summary>
/// Lets rewards burst out as icons and fly to their counters. It only shows: nothing is granted here. A burst starts at
/// any transform, of the screen or of the world. It is a part of "GameUi".
/// </summary>
public sealed class CoinBurstController : Singleton
{
    public const float UsualRadius = 300f;

    private readonly BurstDestinations _destinations = new();
    /// <summary>
    /// The frame in which each normalized kind last burst. Nothing is cleared: an old entry simply
    /// no longer equals Time.Frame.
    /// </summary>
    private readonly Dictionary<ItemType, int> _rewardBurstFrames = [];
    private Box? _inventory;
    private ParticleSystem? _inventoryArrivalFx;

    public static CoinBurstController? Instance => Newest<CoinBurstController>();

    /// <summary>Something that was won is on its way to its counter.</summary>
    public static bool IsFlying => Instance is { Flights.IsAnyInTheAir: true };

    /// <summary>
    /// Must be at least 1, since Math.Clamp in Burst throws when the upper bound is below the
    /// lower.
    /// </summary>
    public int MaxBurstCount { get; set; } = 30;

    /// <summary>Of two for one kind the later counts.</summary>
    public List<CoinBurstPrefabEntry> BurstPrefabs { get; set; } = CoinBurstPrefabEntry.Usual();

    private FlyingIcons Flights => field ??= new FlyingIcons(Box.Of(Object));

    protected override void OnTeardown() => _destinations.RestAll();

    /// <param name="onFinished">Runs once: after the last burst, or at once when nothing flies.</param>
    public void PlayRewardBurst(IEnumerable<GetItem> rewards, Transform start, Action? onFinished = null, float radius = UsualRadius)
    {
        // The extra 1 stands for this method, so onFinished cannot run before all kinds are
        // started. With two kinds, one flying and one refused: 1, 2, 3, back to 2 at the refusal,
        // 1 at the Finish below the loop, and 0 when the flying one is done.
        var pending = 1;
        foreach (var kind in rewards.GroupBy(static reward => NormalizeBurstItemType(reward.itemType)))
        {
            var first = kind.First(); // only one burst of a kind plays in a frame, so of several materials or scrolls the first flies
            var isMaterial = kind.Key == ItemType.RawItem;
            // Summed as long, so that several large int amounts do not overflow. A material counts
            // only the first entry, as the icon shows only that one.
            var amount = isMaterial ? first.value : kind.Sum(static reward => (long)GetItemsData.ResolveRewardAmount(reward));
            // Null leaves the choice to the entry's icon. The type differs from the key only for a
            // scroll that was normalized, which then flies with its own currency icon.
            var icon = isMaterial ? GetItemsData.ResolveRewardData<RawItemData>(first)?.GetIcon()
                : first.itemType != kind.Key && GetItemsData.TryGetCurrencyType(first.itemType, out var scroll) ? GetItemsData.GetCurrencyIcon(scroll)
                : null;
            pending++;
            // An entry that resolves to 0 still shows one icon, because TryPlayReward refuses
            // amounts below 1. A refused burst never calls Finish itself, so it is called here.
            if (!TryPlayReward(kind.Key, Math.Max(1, amount), icon, start, radius, Finish))
                Finish();
        }

        Finish();

        void Finish()
        {
            if (--pending == 0)
                onFinished?.Invoke();
        }
    }

    public void PlayRewardBurst(GetItem reward, Transform start, float radius = UsualRadius) => PlayRewardBurst([reward], start, null, radius);

    /// <summary>
    /// Unlike the list overload it does not raise the amount to 1: zero or less shows nothing.
    /// </summary>
    public void PlayRewardBurst(ItemType itemType, int amount, Transform start, float radius = UsualRadius) =>
        TryPlayReward(NormalizeBurstItemType(itemType), amount, icon: null, start, radius, onFinished: null);

    /// <summary>So many icons, however many bursts this frame has seen.</summary>
    public void PlayCoinBurst(ItemType itemType, Transform start, int count, float radius = UsualRadius)
    {
        // Neither asks for nor makes a reservation. Without a counter the icons still scatter, but
        // end there with no bounce or sound.
        if (PresentationOf(itemType) is { } entry)
            Burst(entry.Icon, start, count, radius, _destinations.Find(entry.DestinationKey), onFinished: null);
    }

    /// <summary>One icon flies from where a drop lay to the bag.</summary>
    /// <param name="source">The picture that showed the drop.</param>
    public void PlayInventoryPickup(Image? source, Sprite? fallbackIcon, Vector3 worldPosition)
    {
        // Nothing flies without an icon, a bag, or a point in front of the camera.
        if ((source?.Sprite ?? fallbackIcon) is { } icon && _inventory.OrNull() is { } bag && Flights.Locate(worldPosition) is { } start)
            Flights.Carry(icon, start, source?.Box.Width ?? 96f, bag, GreetPickup);
    }

    public void RegisterBurstDestination(CoinBurstDestinationId id, Box target) => _destinations.Register(id, target);

    public void UnregisterBurstDestination(CoinBurstDestinationId id, Box target) => _destinations.Unregister(id, target);

    public bool TryGetBurstDestination(CoinBurstDestinationId id, [NotNullWhen(true)] out Box? target) =>
        (target = _destinations.Find(id)) is not null;

    /// <summary>
    /// When false, id is the default, which equals Gold, so look at the result before using it.
    /// </summary>
    public bool TryGetRewardBurstDestination(ItemType itemType, out CoinBurstDestinationId id)
    {
        var entry = PresentationOf(itemType);
        id = entry?.DestinationKey ?? default;
        return entry is not null;
    }

    public void PlayBurstDestinationFeedback(Box target)
    {
        if (BurstDestinations.CanBounce(target))
            _destinations.Punch(target);
    }

    public void RegisterInventoryDestination(Box target, ParticleSystem? arrivalFx = null)
    {
        // Only a different bag makes the old one forgotten; registering the same one again keeps
        // its first scale, even in the middle of a bounce.
        if (_inventory is not null && _inventory != target)
            _destinations.Forget(_inventory);
        _destinations.Remember(target);
        (_inventory, _inventoryArrivalFx) = (target, arrivalFx);
    }

    public void UnregisterInventoryDestination(Box target)
    {
        // A bag that was already replaced must not clear its successor.
        if (_inventory != target)
            return;

        _destinations.Forget(target);
        (_inventory, _inventoryArrivalFx) = (null, null);
    }

    /// <summary>Several grants of one kind in a frame make one burst: false when it was played already.</summary>
    public bool TryReserveRewardBurst(ItemType itemType)
    {
        if (WasRewardBurstPlayedThisFrame(itemType))
            return false;

        _rewardBurstFrames[NormalizeBurstItemType(itemType)] = Time.Frame;
        return true;
    }

    public bool WasRewardBurstPlayedThisFrame(ItemType itemType) =>
        _rewardBurstFrames.GetValueOrDefault(NormalizeBurstItemType(itemType), -1) == Time.Frame;

    /// <summary>
    /// Goes by the order of ItemType: a value placed between the weapon and boots scrolls counts as
    /// a scroll too, and shares their one burst per frame.
    /// </summary>
    private static ItemType NormalizeBurstItemType(ItemType type) =>
        type is >= ItemType.UpgradeMaterial_Weapon and <= ItemType.UpgradeMaterial_Boots ? ItemType.UpgradeMaterials : type;

    /// <summary>
    /// An entry for one scroll type goes before the common one. TryPlayReward gets normalized
    /// kinds, so there only the common entry is found.
    /// </summary>
    private CoinBurstPrefabEntry? PresentationOf(ItemType type) =>
        BurstPrefabs.FindLast(entry => entry.ItemType == type) ?? BurstPrefabs.FindLast(entry => entry.ItemType == NormalizeBurstItemType(type));

    private bool TryPlayReward(ItemType kind, long amount, Sprite? icon, Transform start, float radius, Action? onFinished)
    {
        // The reservation comes last because it leaves a mark: a kind without an entry or a
        // counter must not use up its burst for this frame.
        if (amount <= 0 || PresentationOf(kind) is not { } entry || _destinations.Find(entry.DestinationKey) is not { } target
            || !TryReserveRewardBurst(kind))
            return false;

        Burst(icon ?? entry.Icon, start, amount, radius, target, onFinished);
        return true;
    }

    private void Burst(Sprite icon, Transform start, long amount, float radius, Box? target, Action? onFinished)
    {
        // Clamped before the cast, so a huge long cannot wrap. With the usual maximum, 7 gives 7
        // icons and 250 gives 30.
        var count = (int)Math.Clamp(amount, 1, MaxBurstCount);
        var remaining = count;
        // A start that is not in view becomes the zero point of the area, so the burst still plays
        // and onFinished still comes.
        var origin = Flights.Locate(start) ?? Vector2.Zero;
        for (var i = 0; i < count; i++)
            Flights.Scatter(icon, origin, radius, target, Arrive);

        void Arrive()
        {
            if (target is not null)
            {
                PlayBurstDestinationFeedback(target);
                Audio.Play("finds/Count");
            }

            // Waits 0.28 seconds after the last icon, the length of a bounce, so that the counter
            // has come to rest before the caller goes on.
            if (--remaining == 0 && onFinished is not null)
                Tween.Call(BurstDestinations.PunchSeconds, onFinished).Unscaled().On(this);
        }
    }

    private void GreetPickup()
    {
        // Looked up again on arrival, since the bag may have been replaced or destroyed during the
        // flight.
        if (_inventory.OrNull() is { } bag)
            _destinations.Punch(bag);
        _inventoryArrivalFx.OrNull()?.StopAndClear();
        _inventoryArrivalFx.OrNull()?.Play();
    }

    /// <summary>Above all screens, and below a reward view, whose cards the icons would hide.</summary>
    internal static SceneObject Add(SceneObject parent, ScreenSpaceUIReferences references)
    {
        var area = parent.AddChild("FlyOuts", new Canvas { Order = GetItemView.TopSortingOrder - 1 }).Object;
        area.Add<CoinBurstController>();
        // Keep this order: Find uses the id as the index into FlyDestinations. Gold, Gems and
        // Stamina go to the top right, the two kinds of experience to the top left.
        for (var id = CoinBurstDestinationId.Gold; id <= CoinBurstDestinationId.DailyExperience; id++)
        {
            var (corner, inward) = id < CoinBurstDestinationId.Experience ? (Spot.TopRight, -150f) : (Spot.TopLeft, 150f);
            references.FlyDestinations.Add(references.Object.AddChild($"{id} destination", new Box()).Sized(60f, 60f).At(corner, inward, -12f));
        }

        return area;
    }
}
