using Velmoor.Engine.Sound;

namespace Velmoor.Game.Ui;

/// <summary>A sound that buttons, animations and props can be wired to.</summary>
public sealed class PlayOneShotSound : Component
{
    public string Sound { get; set; } = "";

    public void Play()
    {
        try
        {
            Audio.Play(Sound);
        }
        catch (ArgumentException mistake)
        {
            Log.Warning($"[Audio] Skipping the one-shot sound of {Object.Name}: {mistake.Message}");
        }
    }
}
