/*
 * Hangs one copy of the effect under its own object, then restarts the copy's particle systems on
 * a timer instead of creating the effect anew.
 */
using Velmoor.Engine.Drawing.Effects;

namespace Velmoor.Game.DevTools.Galleries;

/// <summary>Plays an effect again and again.</summary>
public sealed class Encore : Component
{
    public required Template Effect { get; init; }
    public float EverySeconds { get; set; } = 1.2f;

    protected override void OnStarted()
    {
        Effect.Instantiate(Object);
        // The interval is read once here, so EverySeconds has to be set before the start.
        CallEvery(EverySeconds, EverySeconds, PlayAgain);
    }

    private void PlayAgain()
    {
        foreach (var system in FindAllInChildren<ParticleSystem>())
        {
            // The search already yields nested systems, so playing children too would start them
            // more than once.
            if (!system.Settings.Loops)
                system.Play(withChildren: false);
        }
    }
}
