using Velmoor.Engine.Drawing.Effects;

namespace QV.NormalizedTimeEvents;

/// <summary>Plays all particles on its object and below it.</summary>
public sealed class NormalizedTimeEventHandler_PlayParticleSystem : NormalizedTimeEventHandlerBase
{
    private readonly List<ParticleSystem> _systems = [];

    protected override void HandleNormalizedTimeReached()
    {
        _systems.Clear();
        Object.FindAllInChildren(_systems);
        foreach (var system in _systems)
        {
            if (system.ActiveAndEnabled)
                system.Play(withChildren: false); // those below are in the list, too
        }
    }
}
