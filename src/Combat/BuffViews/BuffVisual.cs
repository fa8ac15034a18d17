using QV.Pooling;
using Velmoor.Engine.Drawing.Effects;

namespace QV.BuffViews;

/// <summary>The particles that show a buff. Those in the air finish after the buff has ended.</summary>
public sealed class BuffVisual : Component
{
    /// <summary>Left empty, it takes all on and below its object.</summary>
    public List<ParticleSystem> BuffVfxList { get; set; } = [];

    protected override void OnCreated()
    {
        if (BuffVfxList.Count == 0)
            BuffVfxList = FindAllInChildren<ParticleSystem>(includeInactive: true);
    }

    /// <summary>Emission is on again before the next use: particles start as the object wakes, and the first burst would be lost.</summary>
    protected override void OnDeactivated()
    {
        foreach (var particles in BuffVfxList)
            particles.EmissionEnabled = true;
    }

    public void PlayBuffVfx() => SetEmitting(isOn: true);
    public void StopBuffVfx() => SetEmitting(isOn: false);

    /// <summary>Takes the visual that a row names from the pool, or makes one. Any effect will do. Null when it names none.</summary>
    internal static BuffVisual? Spawn(string path, string what)
    {
        if (string.IsNullOrWhiteSpace(path))
            return null;
        if (BuffViewSettings.LoadPrefab(path) is not { } template)
        {
            Log.Warning($"Failed to load {what} prefab: {path}");
            return null;
        }

        var root = PoolingSystem.Instance?.GetObjectFromPool(template, childOfPoolingSystem: true) ?? template.Instantiate();
        return root.GetOrAdd<BuffVisual>();
    }

    /// <summary>Leaves it where it is, and returns it to the pool after a delay.</summary>
    /// <param name="seconds">Time for its particles to finish.</param>
    internal void Release(float seconds)
    {
        if (Object.ActiveInHierarchy)
            Object.SetParent(null);
        else
            Object.Active = false;

        if (PoolingSystem.Instance is { } pool)
            pool.ReturnObjectToPool(Object, seconds, childOfPoolingSystem: true);
        else
            Object.DestroyAfter(seconds);
    }

    private void SetEmitting(bool isOn)
    {
        foreach (var particles in BuffVfxList)
        {
            if (!particles.Exists())
                continue;
            particles.EmissionEnabled = isOn;
            if (!isOn)
                particles.Stop();
            else if (!particles.IsPlaying) // most play by themselves as soon as they are in play
                particles.Play();
        }
    }
}
