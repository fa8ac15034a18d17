namespace QV.Pooling;

/// <summary>Keeps copies of templates for their next use. Its settings say how many, and for how long.</summary>
public sealed class PoolingSystem : Component
{
    private const float SecondsBetweenTrims = 5f;

    [ThreadStatic] private static PoolingSystem? _instance;

    private readonly Dictionary<SceneObject, Entry> _entries = [];
    private readonly Dictionary<Template, List<Entry>> _available = []; // used as stacks; may hold destroyed entries
    private float _nextTrimTime;

    /// <summary>The pool that was made last, if there is one.</summary>
    public static PoolingSystem? Instance => _instance.OrNull();

    /// <summary>Off, every copy is made anew and destroyed when it comes back.</summary>
    public bool UsePooling { get; set; }

    /// <summary>Idle copies stay without limit until <see cref="ClearPool"/>.</summary>
    public bool RetainUntilClear { get; set; }

    public int MaxIdlePerPrefab { get; set; } = 8;
    public int MaxIdleTotal { get; set; } = 128;

    /// <summary>Unscaled seconds.</summary>
    public float IdleRetentionSeconds { get; set; } = 30f;

    public int IdleCount { get; private set; }

    protected override void OnCreated() => _instance = this;

    protected override void OnFrameUpdate()
    {
        if (RetainUntilClear || Time.UnscaledNow < _nextTrimTime)
            return;
        _nextTrimTime = Time.UnscaledNow + SecondsBetweenTrims;
        TrimIdlePool();
    }

    protected override void OnTeardown()
    {
        ClearPool();
        if (_instance == this)
            _instance = null;
    }

    /// <param name="childOfPoolingSystem">Puts the copy under the pool, else at the root of the scene.</param>
    public SceneObject GetObjectFromPool(Template template, bool childOfPoolingSystem)
    {
        var copy = Rent(template, childOfPoolingSystem);
        copy.Active = true;
        return copy;
    }

    /// <summary>Placed before its hooks run.</summary>
    public SceneObject GetObjectFromPoolAtPosition(
        Template template, bool childOfPoolingSystem, Vector3 position, Quaternion rotation, bool activate = true)
    {
        var copy = Rent(template, childOfPoolingSystem);
        copy.Transform.Place(position, rotation);
        copy.Active = activate;
        return copy;
    }

    /// <summary>The same, giving a component of the copy, or null when it has none such.</summary>
    public T? GetObjectFromPoolAtPosition<T>(
        Template template, bool childOfPoolingSystem, Vector3 position, Quaternion rotation, bool activate = true) where T : class =>
        GetObjectFromPoolAtPosition(template, childOfPoolingSystem, position, rotation, activate).Find<T>();

    /// <summary>
    /// Takes a copy back after some game time. If it is rented anew before that, the new renter keeps it. What the pool
    /// did not make is destroyed.
    /// </summary>
    public void ReturnObjectToPool(SceneObject? instance, float time, bool childOfPoolingSystem)
    {
        if (!instance.Exists())
            return;

        if (!_entries.TryGetValue(instance, out var entry))
        {
            if (time > 0f)
                instance.DestroyAfter(time);
            else
                instance.Destroy();
        }
        else if (time <= 0f)
        {
            Return(entry, entry.Lease, childOfPoolingSystem);
        }
        else if (!entry.IsAvailable && !entry.IsReturning && !entry.IsReturnPending)
        {
            entry.IsReturnPending = true;
            Start(ReturnLater(entry, entry.Lease, time, childOfPoolingSystem));
        }
    }

    public void DestroyObjectFromPool(SceneObject? instance)
    {
        if (instance is null)
            return;

        if (_entries.Remove(instance, out var entry))
        {
            entry.Lease++; // a return under way comes too late
            if (entry.IsAvailable)
                IdleCount--;
            entry.IsAvailable = false;
        }

        if (!instance.Exists())
            return;
        instance.Active = false;
        instance.Destroy();
    }

    /// <summary>Destroys what has been idle for too long or is too much.</summary>
    public void TrimIdlePool()
    {
        foreach (var entry in _entries.Values) // no hooks run in here: the idle are inactive
        {
            var isStale = entry.IsAvailable && !RetainUntilClear && Time.UnscaledNow - entry.ReturnedAt >= IdleRetentionSeconds;
            if (isStale || !entry.Object.Exists())
                DestroyObjectFromPool(entry.Object);
        }

        foreach (var idle in _available.Values)
        {
            idle.RemoveAll(static entry => !entry.IsAvailable);
            while (!RetainUntilClear && idle.Count > 0 && (idle.Count > MaxIdlePerPrefab || IdleCount > MaxIdleTotal))
                DestroyObjectFromPool(TakeLast(idle).Object);
        }
    }

    /// <summary>Destroys every copy, also those in use.</summary>
    public void ClearPool()
    {
        StopAll();
        var instances = _entries.Keys.ToArray();
        _entries.Clear();
        _available.Clear();
        IdleCount = 0;
        foreach (var instance in instances)
            DestroyObjectFromPool(instance);
    }

    private SceneObject Rent(Template template, bool childOfPoolingSystem)
    {
        var entry = TakeIdle(template);
        if (entry is null)
        {
            entry = new Entry(template, template.Instantiate(active: false));
            _entries[entry.Object] = entry;
        }

        entry.IsReturnPending = false;
        entry.Lease++;
        entry.Object.SetParent(childOfPoolingSystem ? Object : null);
        return entry.Object;
    }

    private Entry? TakeIdle(Template template)
    {
        if (!UsePooling || !_available.TryGetValue(template, out var idle))
            return null;

        while (idle.Count > 0)
        {
            var entry = TakeLast(idle);
            if (!entry.IsAvailable)
                continue;
            entry.IsAvailable = false;
            IdleCount--;
            if (entry.Object.Exists())
                return entry;
            _entries.Remove(entry.Object);
        }

        return null;
    }

    private static Entry TakeLast(List<Entry> idle)
    {
        var last = idle[^1];
        idle.RemoveAt(idle.Count - 1);
        return last;
    }

    private IEnumerator<Wait> ReturnLater(Entry entry, int lease, float seconds, bool childOfPoolingSystem)
    {
        yield return Wait.Seconds(seconds);
        Return(entry, lease, childOfPoolingSystem);
    }

    private void Return(Entry entry, int lease, bool childOfPoolingSystem)
    {
        if (entry.Lease != lease || entry.IsAvailable || entry.IsReturning || !entry.Object.Exists() || !_entries.ContainsKey(entry.Object))
            return;

        entry.IsReturnPending = false;
        entry.IsReturning = true; // its last hooks may return it again
        entry.Object.Active = false;
        if (childOfPoolingSystem)
            entry.Object.SetParent(Object);

        if (!_available.TryGetValue(entry.Template, out var idle))
            _available[entry.Template] = idle = [];
        if (UsePooling && entry.Object.Exists() && (RetainUntilClear || (idle.Count < MaxIdlePerPrefab && IdleCount < MaxIdleTotal)))
        {
            entry.IsAvailable = true;
            entry.ReturnedAt = Time.UnscaledNow;
            idle.Add(entry);
            IdleCount++;
        }
        else
        {
            DestroyObjectFromPool(entry.Object);
        }

        entry.IsReturning = false;
    }

    /// <summary>One copy that the pool has made, in use or idle.</summary>
    private sealed class Entry(Template template, SceneObject instance)
    {
        public Template Template => template;
        public SceneObject Object => instance;
        public bool IsAvailable { get; set; }

        /// <summary>Counts its uses, so that a late return of an earlier one does nothing.</summary>
        public int Lease { get; set; }

        public bool IsReturnPending { get; set; }
        public bool IsReturning { get; set; }
        public float ReturnedAt { get; set; }
    }
}
