using Velmoor.Engine.Drawing.Effects;

namespace QV.BuffViews;

/// <summary>The particles of a buff. They finish their flight when it ends.</summary>
public sealed class BuffVisual : Component
{
    /// <summary>Left empty, it takes all on and below its object.</summary>
    public List<ParticleSystem> BuffVfxList { get; set; } = [];

    protected override void OnCreated()
    {
        if (BuffVfxList.Count == 0)
            BuffVfxList = FindAllInChildren<ParticleSystem>(includeInactive: true);
    }

    public void PlayBuffVfx() => Switch(isOn: true);
    public void StopBuffVfx() => Switch(isOn: false);

    private void Switch(bool isOn)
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
