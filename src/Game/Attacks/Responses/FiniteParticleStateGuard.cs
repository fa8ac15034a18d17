using Velmoor.Engine.Drawing.Effects;

namespace Velmoor.Game.Attacks.Responses;

/// <summary>Takes particles whose numbers have run wild out of the system on its object. It runs last, just before the frame is drawn.</summary>
[HookOrder(int.MaxValue)]
public sealed class FiniteParticleStateGuard : Component
{
    private Particle[] _buffer = new Particle[64];

    private ParticleSystem Particles => field ??= Get<ParticleSystem>();

    protected override void OnLateFrameUpdate()
    {
        if (Particles.Count > _buffer.Length)
            _buffer = new Particle[BitOperations.RoundUpToPowerOf2((uint)Particles.Count)];

        var count = Particles.GetParticles(_buffer);
        var kept = 0;
        foreach (var particle in _buffer.AsSpan(0, count))
        {
            if (IsFinite(particle.Position) && IsFinite(particle.Velocity) && IsFinite(particle.StartSize)
                && IsFinite(particle.Rotation) && IsFinite(particle.AngularVelocity))
                _buffer[kept++] = particle;
        }

        if (kept < count)
            Particles.SetParticles(_buffer.AsSpan(0, kept));
    }

    private static bool IsFinite(Vector3 vector) => float.IsFinite(vector.X) && float.IsFinite(vector.Y) && float.IsFinite(vector.Z);
}
