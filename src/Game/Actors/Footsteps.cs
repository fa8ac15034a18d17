using Velmoor.Engine.Areas;
using Velmoor.Engine.Drawing;
using Velmoor.Engine.Sound;

namespace Velmoor.Game.Actors;

/// <summary>Lets the steps of a body be heard, each on what it meets. The clips say when a foot comes down.</summary>
public sealed class Footsteps : Component
{
    private const float Stride = 0.7f; // legs also run on the spot, in a layer that nobody sees

    private Vector3 _last;

    protected override void OnActivated() => _last = Transform.Position;

    private void FootL() => Step();

    private void FootR() => Step();

    private void Step()
    {
        if (Vector3.DistanceSquared(Transform.Position, _last) < Stride * Stride)
            return;

        _last = Transform.Position;
        var sound = AreaInPlay.GrainAt(_last) switch
        {
            Grain.Grass => "steps/Grass",
            Grain.Sand => "steps/Sand",
            Grain.Cobbles or Grain.Rock => "steps/Stone",
            Grain.Planks => "steps/Wood",
            Grain.Snow => "steps/Snow",
            _ => "steps/Earth",
        };
        Audio.Play(sound, _last);
    }
}
