using Velmoor.Engine.Drawing.Effects;

namespace QV.BuffViews;

/// <summary>The particles of a buff. They finish their flight when it ends.</summary>
public sealed class BuffVisual : Component
{
    public List<ParticleSystem> BuffVfxList { get; set; } = [];

    public void PlayBuffVfx() => Switch(isOn: true);
    public void StopBuffVfx() => Switch(isOn: false);

    private void Switch(bool isOn)
    {
        foreach (var particles in BuffVfxList)
        {
            if (!particles.Exists())
                continue;
            particles.EmissionEnabled = isOn;
            if (isOn)
                particles.Play();
            else
                particles.Stop();
        }
    }
}
