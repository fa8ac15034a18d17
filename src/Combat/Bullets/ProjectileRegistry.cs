/*
 * Keeps projectiles in two indexes, one by key for everybody and one by owner and then key, to
 * count, list, find near a point or draw at random. Unregister needs the owner and key that were
 * given to Register, or an entry stays behind. The counts take the sets as they are, while the
 * other queries go through ActiveIn, which leaves out projectiles that no longer exist or fly.
 * Emptied sets and indexes wait on two stacks for the next shot.
 */
namespace QV.Bullets;

/// <summary>Flying projectiles by key, and by who shot them. Keys ignore case and white space around them.</summary>
public sealed class ProjectileRegistry<TOwner, TProjectile>
    where TOwner : class
    where TProjectile : Component
{
    private const int SetCapacity = 16; // a full volley: the sets change hands, and each would grow to that in its own time

    /// <summary>
    /// Shots without an owner are found only through _bulletsByKey. An owner stays here only while
    /// something is registered for it.
    /// </summary>
    private readonly Dictionary<TOwner, Dictionary<string, HashSet<TProjectile>>> _bulletsByOwner = [];
    private readonly Dictionary<string, HashSet<TProjectile>> _bulletsByKey = NewIndex();
    private readonly Stack<HashSet<TProjectile>> _spareSets = new(); // reused, so that a shot allocates nothing
    private readonly Stack<Dictionary<string, HashSet<TProjectile>>> _spareIndexes = new();
    private readonly Func<TProjectile, bool> _isActive;
    private readonly Func<TProjectile, string> _resolveKey;

    /// <param name="isActive">Whether a registered projectile still flies.</param>
    /// <param name="resolveKey">The key of a projectile, for the overloads that take none.</param>
    public ProjectileRegistry(Func<TProjectile, bool> isActive, Func<TProjectile, string> resolveKey)
    {
        ArgumentNullException.ThrowIfNull(isActive);
        ArgumentNullException.ThrowIfNull(resolveKey);
        _isActive = isActive;
        _resolveKey = resolveKey;
    }

    public bool HasActiveBullets => ActiveIn(null, null).Any();

    public void Register(TOwner? owner, string? key, TProjectile? bullet)
    {
        if (bullet is null || string.IsNullOrWhiteSpace(key))
            return;

        key = key.Trim();
        AddTo(_bulletsByKey, key, bullet);
        if (owner is null)
            return;
        // A spare index was empty when it was pushed and came from NewIndex, so it brings no keys
        // from its last owner and ignores case too.
        if (!_bulletsByOwner.TryGetValue(owner, out var index))
            _bulletsByOwner[owner] = index = _spareIndexes.TryPop(out var spare) ? spare : NewIndex();
        AddTo(index, key, bullet);
    }

    public void Unregister(TOwner? owner, string? key, TProjectile? bullet)
    {
        if (bullet is null || string.IsNullOrWhiteSpace(key))
            return;

        key = key.Trim();
        RemoveFrom(_bulletsByKey, key, bullet);
        if (owner is null || !_bulletsByOwner.TryGetValue(owner, out var index))
            return;
        RemoveFrom(index, key, bullet);
        if (index.Count > 0)
            return;
        // The owner's last key is gone. The index must leave the dictionary before it is reused,
        // or two owners would share it.
        _bulletsByOwner.Remove(owner);
        _spareIndexes.Push(index);
    }

    /// <summary>All that are registered, whether they still fly or not. Without an owner those of everybody.</summary>
    public int GetCount(TOwner? owner, string? key) =>
        !string.IsNullOrWhiteSpace(key) && IndexOf(owner) is { } index && index.TryGetValue(key.Trim(), out var bullets) ? bullets.Count : 0;

    public bool HasActiveBulletWithin(Vector3 worldPosition, float radius)
    {
        // A negative radius counts as 0, which still finds a projectile exactly at the point.
        // Squares are compared to spare a root: a radius of 3 accepts squared distances up to 9.
        var reach = MathF.Max(radius, 0f);
        return ActiveIn(null, null).Any(bullet => Vector3.DistanceSquared(bullet.Transform.Position, worldPosition) <= reach * reach);
    }

    public void CopyActiveBulletPositions(List<Vector3> positions)
    {
        positions.Clear();
        positions.AddRange(ActiveIn(null, null).Select(bullet => bullet.Transform.Position));
    }

    /// <summary>A random flying projectile of this key, or of any key when it is blank.</summary>
    public TProjectile? GetRandomBullet(TOwner? owner, string? key)
    {
        TProjectile? picked = null;
        var seen = 0;
        foreach (var bullet in ActiveIn(owner, key))
        {
            // The nth candidate replaces the pick with a chance of 1 in n, so a single pass is
            // fair without a list. Of three, the first is kept with 1 × 1/2 × 2/3 = 1/3. This
            // relies on Dice.Range leaving out its upper bound.
            if (Dice.Range(0, ++seen) == 0)
                picked = bullet;
        }

        return picked;
    }

    /// <summary>
    /// The list is a copy, so the caller may end or launch projectiles while going through it.
    /// </summary>
    public List<TProjectile> GetAllBullets(TOwner? owner, string? key) => ActiveIn(owner, key).ToList();

    public void Register(TOwner? owner, TProjectile? bullet) => Register(owner, KeyOf(bullet), bullet);
    public void Unregister(TOwner? owner, TProjectile? bullet) => Unregister(owner, KeyOf(bullet), bullet);
    public int GetCount(TOwner? owner, TProjectile? bullet) => GetCount(owner, KeyOf(bullet));
    public TProjectile? GetRandomBullet(TOwner? owner, TProjectile? bullet) => GetRandomBullet(owner, KeyOf(bullet));
    public List<TProjectile> GetAllBullets(TOwner? owner, TProjectile? bullet) => GetAllBullets(owner, KeyOf(bullet));

    public void Clear()
    {
        _bulletsByOwner.Clear();
        _bulletsByKey.Clear();
    }

    private static Dictionary<string, HashSet<TProjectile>> NewIndex() => new(StringComparer.OrdinalIgnoreCase);

    /// <summary>
    /// Null gives a null key: nothing is registered and the count is 0, but GetRandomBullet and
    /// GetAllBullets then take any key.
    /// </summary>
    private string? KeyOf(TProjectile? bullet) => bullet is null ? null : _resolveKey(bullet);

    private Dictionary<string, HashSet<TProjectile>>? IndexOf(TOwner? owner) =>
        owner is null ? _bulletsByKey : _bulletsByOwner.GetValueOrDefault(owner);

    private IEnumerable<TProjectile> ActiveIn(TOwner? owner, string? key)
    {
        IEnumerable<HashSet<TProjectile>> sets = IndexOf(owner) switch
        {
            null => [],
            var index when string.IsNullOrWhiteSpace(key) => index.Values,
            var index => index.TryGetValue(key.Trim(), out var bullets) ? [bullets] : [],
        };
        // Runs lazily over the live sets, so _isActive must not register projectiles: adding to a
        // set breaks its enumeration.
        return sets.SelectMany(static bullets => bullets).Where(bullet => bullet.Exists() && _isActive(bullet));
    }

    private void AddTo(Dictionary<string, HashSet<TProjectile>> index, string key, TProjectile bullet)
    {
        if (!index.TryGetValue(key, out var bullets))
            index[key] = bullets = _spareSets.TryPop(out var spare) ? spare : new(SetCapacity);
        bullets.Add(bullet);
    }

    private void RemoveFrom(Dictionary<string, HashSet<TProjectile>> index, string key, TProjectile bullet)
    {
        // Goes on only when this removal emptied the set, which therefore needs no clearing before
        // another key reuses it.
        if (!index.TryGetValue(key, out var bullets) || !bullets.Remove(bullet) || bullets.Count > 0)
            return;
        index.Remove(key);
        _spareSets.Push(bullets);
    }
}
