namespace QV.Bullets;

/// <summary>Flying projectiles by kind, and by who shot them. Kinds ignore case and white space around them.</summary>
public sealed class ProjectileRegistry<TOwner, TProjectile>
    where TOwner : class
    where TProjectile : Component
{
    private readonly Dictionary<TOwner, Dictionary<string, HashSet<TProjectile>>> _bulletsByOwner = [];
    private readonly Dictionary<string, HashSet<TProjectile>> _bulletsByKey = NewShelf();
    private readonly Stack<HashSet<TProjectile>> _spareSets = new(); // one shot more or less must not cost memory
    private readonly Stack<Dictionary<string, HashSet<TProjectile>>> _spareShelves = new();
    private readonly Func<TProjectile, bool> _isActive;
    private readonly Func<TProjectile, string> _resolveKey;

    /// <param name="isActive">Which of those filed still fly.</param>
    /// <param name="resolveKey">The kind of a projectile, where it is not named.</param>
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
        File(_bulletsByKey, key, bullet);
        if (owner is null)
            return;
        if (!_bulletsByOwner.TryGetValue(owner, out var shelf))
            _bulletsByOwner[owner] = shelf = _spareShelves.TryPop(out var spare) ? spare : NewShelf();
        File(shelf, key, bullet);
    }

    public void Unregister(TOwner? owner, string? key, TProjectile? bullet)
    {
        if (bullet is null || string.IsNullOrWhiteSpace(key))
            return;

        key = key.Trim();
        Unfile(_bulletsByKey, key, bullet);
        if (owner is null || !_bulletsByOwner.TryGetValue(owner, out var shelf))
            return;
        Unfile(shelf, key, bullet);
        if (shelf.Count > 0)
            return;
        _bulletsByOwner.Remove(owner);
        _spareShelves.Push(shelf);
    }

    /// <summary>All that are filed, whether they still fly or not. Without an owner those of everybody.</summary>
    public int GetCount(TOwner? owner, string? key) =>
        !string.IsNullOrWhiteSpace(key) && ShelfOf(owner) is { } shelf && shelf.TryGetValue(key.Trim(), out var bullets) ? bullets.Count : 0;

    public bool HasActiveBulletWithin(Vector3 worldPosition, float radius)
    {
        var reach = MathF.Max(radius, 0f);
        return ActiveIn(null, null).Any(bullet => Vector3.DistanceSquared(bullet.Transform.Position, worldPosition) <= reach * reach);
    }

    public void CopyActiveBulletPositions(List<Vector3> positions)
    {
        positions.Clear();
        positions.AddRange(ActiveIn(null, null).Select(bullet => bullet.Transform.Position));
    }

    /// <summary>Any flying one of a kind, or of all kinds without a key; each is as likely.</summary>
    public TProjectile? GetRandomBullet(TOwner? owner, string? key)
    {
        TProjectile? picked = null;
        var seen = 0;
        foreach (var bullet in ActiveIn(owner, key))
        {
            if (Dice.Range(0, ++seen) == 0)
                picked = bullet;
        }

        return picked;
    }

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

    private static Dictionary<string, HashSet<TProjectile>> NewShelf() => new(StringComparer.OrdinalIgnoreCase);

    private string? KeyOf(TProjectile? bullet) => bullet is null ? null : _resolveKey(bullet);

    private Dictionary<string, HashSet<TProjectile>>? ShelfOf(TOwner? owner) =>
        owner is null ? _bulletsByKey : _bulletsByOwner.GetValueOrDefault(owner);

    private IEnumerable<TProjectile> ActiveIn(TOwner? owner, string? key)
    {
        IEnumerable<HashSet<TProjectile>> sets = ShelfOf(owner) switch
        {
            null => [],
            var shelf when string.IsNullOrWhiteSpace(key) => shelf.Values,
            var shelf => shelf.TryGetValue(key.Trim(), out var bullets) ? [bullets] : [],
        };
        return sets.SelectMany(static bullets => bullets).Where(bullet => bullet.Exists() && _isActive(bullet));
    }

    private void File(Dictionary<string, HashSet<TProjectile>> shelf, string key, TProjectile bullet)
    {
        if (!shelf.TryGetValue(key, out var bullets))
            shelf[key] = bullets = _spareSets.TryPop(out var spare) ? spare : [];
        bullets.Add(bullet);
    }

    private void Unfile(Dictionary<string, HashSet<TProjectile>> shelf, string key, TProjectile bullet)
    {
        if (!shelf.TryGetValue(key, out var bullets) || !bullets.Remove(bullet) || bullets.Count > 0)
            return;
        shelf.Remove(key);
        _spareSets.Push(bullets);
    }
}
