using Velmoor.Engine.Areas;
using Velmoor.Game.Attacks;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Actors;

/// <summary>
/// Keeps the copies of all that comes and goes in play: foes, projectiles, effects, numbers, drops. A copy is in use
/// while it is active in the hierarchy and idle while it is not; the pool keeps no other mark.
/// </summary>
public sealed class PoolingSystem : Singleton
{
    [ThreadStatic] private static Dictionary<Template, List<SceneObject>>? _poolDictionary; // outlives the pool's object

    private readonly Dictionary<SceneObject, PendingReturn> _pendingReturns = [];
    private readonly List<SceneObject> _dueReturns = [];

    /// <summary>The pool of the running game. A scene that has none gets one.</summary>
    public static PoolingSystem Instance => Newest<PoolingSystem>() ?? new SceneObject(nameof(PoolingSystem)).Add<PoolingSystem>();

    /// <summary>Off, every copy is made anew and destroyed when it comes back.</summary>
    public bool UsePooling { get; set; } = true;

    /// <summary>Idle copies beyond it are destroyed; 0 sets no limit.</summary>
    public int MaxPoolSizePerTemplate { get; set; } = 200;

    public int RetainedInstancesPerTemplateOnAreaTransition { get; set; } = 4;

    private static Dictionary<Template, List<SceneObject>> PoolDictionary => _poolDictionary ??= [];

    protected override void OnFrameUpdate()
    {
        foreach (var (instance, pending) in _pendingReturns)
        {
            if (pending.IsDue)
                _dueReturns.Add(instance);
        }

        foreach (var instance in _dueReturns) // asked again: the last hooks of one may rent or return another
        {
            if (_pendingReturns.TryGetValue(instance, out var pending) && pending.IsDue)
                TakeBack(instance, pending.ChildOfPoolingSystem);
        }

        _dueReturns.Clear();
    }

    /// <summary>Shows an effect at a place for some game time. It is placed before it wakes.</summary>
    public static SceneObject PlayEffect(Template effect, Vector3 position, float seconds = 2f, Quaternion? rotation = null, float scale = 1f)
    {
        var pool = Instance;
        var copy = pool.GetInactiveObjectFromPool(effect, childOfPoolingSystem: true);
        copy.SetParent(pool.Object);
        copy.Transform.Place(position, rotation ?? Quaternion.Identity);
        copy.Transform.LocalScale = new Vector3(scale);
        copy.Active = true;
        pool.ReturnObjectToPool(copy, seconds, childOfPoolingSystem: true);
        return copy;
    }

    /// <summary>Sends a projectile off, after the first target among its owner and that one's owners.</summary>
    public static Bullet LaunchBullet(
        Template bulletTemplate,
        Vector3 firePoint,
        Quaternion rotation,
        GameActor? owner,
        bool forceIgnoreTarget = false,
        bool useLaunchDirectionForTrajectory = false)
    {
        var pool = Instance;
        var bullet = pool.GetInactiveObjectFromPool(bulletTemplate, childOfPoolingSystem: true).Get<Bullet>();
        bullet.Object.SetParent(pool.Object);
        bullet.Transform.Place(firePoint, rotation);
        bullet.Init(owner, forceIgnoreTarget ? null : owner.FindTargetInOwners()?.Transform, firePoint, useLaunchDirectionForTrajectory);
        pool.TrimPoolContainingObject(bullet.Object);
        return bullet;
    }

    /// <summary>Shots from one point in a fan that begins at half the arc to the left and stops one step short on the right.</summary>
    /// <param name="shots">A list to add them to, instead of a new one.</param>
    public static List<FirePointSetting> GetFireArc(
        Vector3 firePoint, Vector3 forwardDirection, int count, float arcAngle, List<FirePointSetting>? shots = null)
    {
        shots ??= [];
        var aim = Angle.Look(forwardDirection);
        for (var i = 0; i < count; i++)
            shots.Add(new FirePointSetting(firePoint, aim * Angle.AroundUp(arcAngle / count * i - arcAngle / 2f)));
        return shots;
    }

    /// <summary>Shots that all face forward, each a step farther out, up to the angle to either side.</summary>
    public static List<FirePointSetting> GetFirePoint_Cone(
        Vector3 firePoint, Vector3 forwardDirection, int count, float arcAngle, float distanceInterval, List<FirePointSetting>? shots = null)
    {
        shots ??= [];
        var aim = Angle.Look(forwardDirection);
        for (var i = 0; i < count; i++)
        {
            var direction = Vector3.Transform(forwardDirection, Angle.AroundUp(Dice.Range(-arcAngle, arcAngle)));
            shots.Add(new FirePointSetting(Slopes.Follow(firePoint, direction * distanceInterval * i), aim));
        }

        return shots;
    }

    public SceneObject GetObjectFromPool(Template template, bool childOfPoolingSystem) =>
        RentObject(template, childOfPoolingSystem, activateOnRent: true);

    /// <summary>Activate it before renting again: until then it counts as idle.</summary>
    public SceneObject GetInactiveObjectFromPool(Template template, bool childOfPoolingSystem) =>
        RentObject(template, childOfPoolingSystem, activateOnRent: false);

    /// <param name="childOfPoolingSystem">Puts a new copy under the pool. One that is used again keeps its parent.</param>
    public SceneObject RentObject(Template template, bool childOfPoolingSystem, bool activateOnRent)
    {
        var parent = childOfPoolingSystem ? Object : null;
        if (!UsePooling)
            return template.Instantiate(parent, activateOnRent);

        if (!PoolDictionary.TryGetValue(template, out var copies))
            PoolDictionary[template] = copies = [];

        if (FindIdle(copies) is { } idle)
        {
            _pendingReturns.Remove(idle);
            idle.Active = activateOnRent;
            return idle;
        }

        var copy = template.Instantiate(parent, activateOnRent);
        copies.Add(copy);
        if (activateOnRent && MaxPoolSizePerTemplate > 0)
            TrimPool(copies, MaxPoolSizePerTemplate);
        return copy;
    }

    /// <summary>Deactivates it after some game time, unless it is rented or returned anew before that.</summary>
    public void ReturnObjectToPool(SceneObject? instance, float delay, bool childOfPoolingSystem)
    {
        if (!instance.Exists())
            return;

        if (!UsePooling && delay > 0f)
            instance.DestroyAfter(delay);
        else if (!UsePooling)
            instance.Destroy();
        else if (delay > 0f)
            _pendingReturns[instance] = new PendingReturn(Time.Now + delay, childOfPoolingSystem);
        else
            TakeBack(instance, childOfPoolingSystem);
    }

    public void DestroyObjectFromPool(SceneObject instance)
    {
        _pendingReturns.Remove(instance);
        instance.Destroy();
        TrimPoolContainingObject(instance);
    }

    public void TrimPoolContainingObject(SceneObject instance)
    {
        if (instance.Template is not { } template || !PoolDictionary.TryGetValue(template, out var copies))
            return;

        if (MaxPoolSizePerTemplate > 0 && (copies.Count > MaxPoolSizePerTemplate || !instance.Exists()))
            TrimPool(copies, MaxPoolSizePerTemplate);
        if (copies.Count == 0)
            PoolDictionary.Remove(template);
    }

    /// <summary>Takes every copy back, also those in use, and keeps only a few of each template.</summary>
    public void PrepareForAreaTransition(bool requestHeavyCleanup)
    {
        var destroyedAny = false;
        foreach (var (template, copies) in PoolDictionary.ToArray()) // snapshots: last hooks may rent and return
        {
            foreach (var copy in Enumerable.Reverse(copies).ToArray())
            {
                copy.Active = false;
                copy.SetParent(Object, keepWorldPlacement: false); // a piece of the interface would keep the canvas's scale
            }

            destroyedAny |= TrimPool(copies, Math.Max(0, RetainedInstancesPerTemplateOnAreaTransition));
            if (copies.Count == 0)
                PoolDictionary.Remove(template);
        }

        _pendingReturns.Clear();
        if (requestHeavyCleanup && destroyedAny)
            UICleanup.RequestHeavyCleanup();
    }

    /// <summary>Destroys every copy, also those in use.</summary>
    public void ClearPool()
    {
        foreach (var copy in PoolDictionary.Values.SelectMany(copies => copies).ToArray())
            copy.Destroy();
        PoolDictionary.Clear();
        _pendingReturns.Clear();
        UICleanup.RequestHeavyCleanup();
    }

    private static SceneObject? FindIdle(List<SceneObject> copies)
    {
        for (var i = 0; i < copies.Count; i++)
        {
            if (copies[i].ActiveInHierarchy)
                continue;
            if (copies[i].Exists())
                return copies[i];
            copies.RemoveAt(i--);
        }

        return null;
    }

    /// <summary>Destroys idle copies, newest first, down to the limit. True when it destroyed any.</summary>
    private static bool TrimPool(List<SceneObject> copies, int limit)
    {
        copies.RemoveAll(static copy => !copy.Exists());
        var before = copies.Count;
        for (var i = before - 1; i >= 0 && copies.Count > limit; i--)
        {
            if (copies[i].ActiveInHierarchy)
                continue;
            copies[i].Destroy();
            copies.RemoveAt(i);
        }

        return copies.Count < before;
    }

    private void TakeBack(SceneObject instance, bool childOfPoolingSystem)
    {
        _pendingReturns.Remove(instance);
        if (!instance.Exists())
            return;

        instance.Active = false;
        if (childOfPoolingSystem)
            instance.SetParent(Object, keepWorldPlacement: false);
        TrimPoolContainingObject(instance);
    }

    private readonly record struct PendingReturn(float At, bool ChildOfPoolingSystem)
    {
        public bool IsDue => Time.Now >= At;
    }
}
