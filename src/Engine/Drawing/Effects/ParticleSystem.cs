using Velmoor.Engine.Areas;
using Velmoor.Engine.Collisions;
using Velmoor.Engine.Drawing.Shapes;
using Velmoor.Engine.Scenes;
using Velmoor.Engine.Timing;
using Velmoor.Engine.Ui;

namespace Velmoor.Engine.Drawing.Effects;

/// <summary>
/// Throws particles. They fly in every game, with a window or without, since some of them hurt; chance comes from the
/// system's own source, so that they don't change what else happens. On an object of the interface they are part of it,
/// drawn over its other graphics; there a metre is a hundred units.
/// </summary>
public sealed class ParticleSystem : Renderer
{
    private const int MostParticles = 512;

    private readonly List<Particle> _entered = [];
    private Particle[] _particles = new Particle[16];
    private float _age;
    private float _emitRemainder;
    private int _randomIndex;

    /// <summary>Gets the particles that have just flown into the <see cref="Target"/>. The list is used again.</summary>
    public event Action<List<Particle>>? OnEntered;

    public ParticleSettings Settings { get; set; } = new();

    /// <summary>Whom the particles may hit.</summary>
    public Collider? Target { get; set; }

    /// <summary>Moves the particles when the settings say so.</summary>
    public Transform? CustomSpace { get; set; }

    /// <summary>The switch of the source: live particles fly on.</summary>
    public bool EmissionEnabled { get; set; } = true;

    /// <summary>Between <see cref="Play"/> and the end of its duration or a stop.</summary>
    public bool IsPlaying { get; private set; }

    public int Count { get; private set; }

    internal ReadOnlySpan<Particle> Live => _particles.AsSpan(0, Count);

    /// <summary>Begins anew; what flies already flies on.</summary>
    public void Play(bool withChildren = true)
    {
        Each(withChildren, static system =>
        {
            system.IsPlaying = true;
            system._age = 0f;
            system._emitRemainder = 0f;
            system.Emit(system.Settings.Burst);
        });
    }

    /// <summary>Throws no more; what flies finishes its flight.</summary>
    public void Stop(bool withChildren = true) => Each(withChildren, static system => system.IsPlaying = false);

    public void Clear(bool withChildren = true) => Each(withChildren, static system => system.Count = 0);

    public void StopAndClear(bool withChildren = true)
    {
        Stop(withChildren);
        Clear(withChildren);
    }

    public void Emit(int count)
    {
        if (!EmissionEnabled)
            return;
        for (var i = 0; i < count && Count < MostParticles; i++)
        {
            if (Count == _particles.Length)
                Array.Resize(ref _particles, Count * 2);
            _particles[Count++] = Make((float)i / count);
        }
    }

    /// <summary>
    /// While the game stands still, lets what was thrown once finish its flight, so that a puff doesn't hang in the air. What is
    /// thrown all the time waits, and so does what may hit somebody.
    /// </summary>
    public void Settle(float seconds)
    {
        if (Target is null && !IsOnScreen && !Settings.UsesUnscaledTime && !(IsPlaying && Settings.Loops))
            Move(seconds);
    }

    /// <summary>Copies the live particles and tells how many there are.</summary>
    public int GetParticles(Span<Particle> into)
    {
        var count = Math.Min(into.Length, Count);
        _particles.AsSpan(0, count).CopyTo(into);
        return count;
    }

    public void SetParticles(ReadOnlySpan<Particle> particles)
    {
        if (_particles.Length < particles.Length)
            Array.Resize(ref _particles, particles.Length);
        particles.CopyTo(_particles);
        Count = particles.Length;
    }

    /// <summary>Where a point of the particles' space lies in the world.</summary>
    public Vector3 ToWorld(Vector3 position) => Space is { } home ? home.PointToWorld(position) : position;

    protected override void OnCreated()
    {
        if (Object.Parent?.Transform.Box is not null)
            Box.Of(Object);
    }

    protected override void OnActivated()
    {
        base.OnActivated();
        if (Settings.PlaysByItself)
            Play(withChildren: false);
    }

    protected override void OnDeactivated()
    {
        base.OnDeactivated();
        IsPlaying = false;
        Count = 0;
    }

    protected override void OnFrameUpdate()
    {
        var delta = Settings.UsesUnscaledTime ? Time.UnscaledDelta : Time.Delta;
        if (delta <= 0f)
            return;
        if (IsPlaying)
            EmitOverTime(delta);
        if (Count == 0)
            return;
        Move(delta);
        if (IsOnScreen)
            Changes.MarkLook();
    }

    /// <summary>Among the boxes of the interface, which draws it in its turn.</summary>
    internal bool IsOnScreen => Transform.Box is not null;

    private Transform? Space => Settings.Space switch
    {
        _ when IsOnScreen => Transform,
        ParticleSpace.Local => Transform,
        ParticleSpace.Custom => CustomSpace,
        _ => null,
    };

    private void Each(bool withChildren, Action<ParticleSystem> act)
    {
        if (withChildren)
            Each(Object, act);
        else
            act(this);
    }

    private static void Each(SceneObject at, Action<ParticleSystem> act)
    {
        for (var i = 0; i < at.Components.Count; i++)
        {
            if (at.Components[i] is ParticleSystem system)
                act(system);
        }

        for (var i = 0; i < at.Children.Count; i++)
            Each(at.Children[i], act);
    }

    private void EmitOverTime(float delta)
    {
        _emitRemainder += Settings.Rate * delta;
        var whole = (int)_emitRemainder;
        _emitRemainder -= whole;
        Emit(whole);

        _age += delta;
        if (_age < Settings.Duration)
            return;
        if (Settings.Loops)
        {
            _age -= Settings.Duration;
            Emit(Settings.Burst);
        }
        else
        {
            IsPlaying = false;
        }
    }

    /// <param name="share">How far round the circle, for those that are thrown together.</param>
    private Particle Make(float share)
    {
        var settings = Settings;
        var around = NextRandom() * 2f * MathF.PI;
        var aside = Angle.ToRadians * settings.Spread * MathF.Sqrt(NextRandom());
        var way = new Vector3(MathF.Sin(aside) * MathF.Cos(around), MathF.Cos(aside), MathF.Sin(aside) * MathF.Sin(around));
        way = Vector3.Transform(way, Angle.Look(settings.Aim, Vector3.UnitX) * Angle.Rotation(new Vector3(90f, 0f, 0f)));
        var at = settings.At + settings.Room * new Vector3(NextRandom() * 2f - 1f, NextRandom() * 2f - 1f, NextRandom() * 2f - 1f);
        if (settings.Circle > 0f)
        {
            var (sin, cos) = MathF.SinCos((share > 0f || settings.Burst > 1 ? share : NextRandom()) * 2f * MathF.PI);
            at += new Vector3(sin, 0f, cos) * settings.Circle;
            way = Vector3.Transform(way, Quaternion.CreateFromAxisAngle(Vector3.UnitY, MathF.Atan2(sin, cos)));
        }

        if (Space != Transform)
        {
            at = Transform.PointToWorld(at);
            at.Y += RiseTo(at);
            way = Transform.DirectionToWorld(way);
            if (Space is { } other)
                (at, way) = (other.PointToLocal(at), other.DirectionToLocal(way));
        }

        var scale = Space is null ? Transform.Scale.Y : 1f; // a smaller copy of an effect is slower, too
        var isSolid = settings.Form == ParticleForm.Solid;
        var spin = Between(settings.Spin) * (NextRandom() < 0.5f ? -1f : 1f);
        return new Particle
        {
            Position = at,
            Velocity = way * Between(settings.Speed) * scale,
            StartSize = new Vector3(Between(settings.Size) * scale),
            Rotation = isSolid
                ? new Vector3(NextRandom(), NextRandom(), NextRandom()) * 360f
                : new Vector3(0f, 0f, settings.Spin == Vector2.Zero ? 0f : NextRandom() * 360f),
            AngularVelocity = isSolid ? new Vector3(spin, spin * 0.7f, spin * 0.4f) : new Vector3(0f, 0f, spin),
            Life = Between(settings.Life),
        };
    }

    private void Move(float delta)
    {
        var settings = Settings;
        var kept = 0;
        var slowing = MathF.Pow(1f - Math.Clamp(settings.Drag, 0f, 0.999f), delta);
        var middle = Space is null ? Transform.Position : Vector3.Zero;
        var orbit = Angle.AroundUp(settings.Orbit * delta);
        for (var i = 0; i < Count; i++)
        {
            ref var particle = ref _particles[i];
            particle.Age += delta;
            if (particle.Age >= particle.Life)
                continue;

            particle.Velocity.Y -= settings.Gravity * delta;
            particle.Velocity *= slowing;
            particle.Position += particle.Velocity * delta;
            if (settings.Orbit != 0f)
            {
                particle.Position = middle + Vector3.Transform(particle.Position - middle, orbit);
                particle.Velocity = Vector3.Transform(particle.Velocity, orbit);
            }

            particle.Rotation += particle.AngularVelocity * delta;
            if (settings.Bounces && particle.Velocity.Y < 0f)
                Bounce(ref particle);
            CheckTarget(ref particle);
            _particles[kept++] = particle;
        }

        Count = kept;
        if (_entered.Count == 0)
            return;
        OnEntered?.Invoke(_entered);
        _entered.Clear();
    }

    private void Bounce(ref Particle particle)
    {
        var floor = Space is null ? Transform.Position.Y + RiseTo(particle.Position) : 0f;
        var lowest = floor + particle.StartSize.Y * 0.4f;
        if (particle.Position.Y >= lowest)
            return;
        particle.Position.Y = lowest;
        particle.Velocity *= new Vector3(0.6f, -0.4f, 0.6f);
        particle.AngularVelocity *= 0.5f;
    }

    /// <summary>Metres by which the ground lies higher there than below the source.</summary>
    private float RiseTo(Vector3 place) => AreaInPlay.ReliefAt(place) - AreaInPlay.ReliefAt(Transform.Position);

    private void CheckTarget(ref Particle particle)
    {
        if (Target is null || !Target.ActiveAndEnabled)
            return;
        var at = ToWorld(particle.Position);
        var isInside = Vector3.Distance(Target.ClosestPoint(at), at) <= particle.StartSize.X * 0.5f;
        if (isInside && !particle.IsInTarget)
            _entered.Add(particle);
        particle.IsInTarget = isInside;
    }

    private float Between(Vector2 range) => range.X + (range.Y - range.X) * NextRandom();
    private float NextRandom() => Noise.Hash(_randomIndex++, Id, 29);
}
