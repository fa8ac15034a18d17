using Velmoor.Engine.Drawing.Shapes;

namespace Velmoor.Engine.Drawing.Effects;

public enum ParticleForm
{
    Glow,
    Puff,
    Spark,
    Ring,
    Petal,

    /// <summary>A ring that lies on the ground.</summary>
    Wave,

    /// <summary>A part of the kit that takes light and throws a shadow: chips, coins, leaves.</summary>
    Solid,
}

public enum ParticleSpace
{
    /// <summary>Particles stay where they were thrown.</summary>
    World,

    /// <summary>They move with the object.</summary>
    Local,

    /// <summary>They move with <see cref="ParticleSystem.CustomSpace"/>.</summary>
    Custom,
}

/// <summary>What particles look like and how they fly. Pairs of numbers are the smallest and the largest value.</summary>
public sealed record ParticleSettings
{
    /// <summary>Seconds for which it throws; a looping one begins again.</summary>
    public float Duration { get; init; } = 1f;

    public bool Loops { get; init; }
    public bool PlaysByItself { get; init; } = true;

    /// <summary>Goes on while the game is paused.</summary>
    public bool UsesUnscaledTime { get; init; }

    /// <summary>How many at the beginning of each round.</summary>
    public int Burst { get; init; }

    /// <summary>How many a second.</summary>
    public float Rate { get; init; }

    public Vector2 Life { get; init; } = new(0.5f, 0.8f);
    public Vector2 Speed { get; init; } = new(1f, 2f);
    public Vector2 Size { get; init; } = new(0.1f, 0.2f);

    /// <summary>Degrees a second.</summary>
    public Vector2 Spin { get; init; }

    /// <summary>Where they fly, in the object's own axes, and how many degrees around it.</summary>
    public Vector3 Aim { get; init; } = Vector3.UnitY;

    public float Spread { get; init; } = 30f;

    /// <summary>The middle of where they begin, in the object's own space.</summary>
    public Vector3 At { get; init; }

    /// <summary>The half axes of the room in which they begin.</summary>
    public Vector3 Room { get; init; }

    /// <summary>The radius of a circle on which they begin, evenly spaced when a burst throws them together.</summary>
    public float Circle { get; init; }

    /// <summary>Degrees a second by which they go round the object's upright.</summary>
    public float Orbit { get; init; }

    /// <summary>Metres a second, a second; negative rises.</summary>
    public float Gravity { get; init; }

    /// <summary>The share of its speed that a particle loses in a second.</summary>
    public float Drag { get; init; }

    /// <summary>Solid ones jump off the ground at the object's feet.</summary>
    public bool Bounces { get; init; }

    public ParticleSpace Space { get; init; }

    public ParticleForm Form { get; init; }
    public Shape Shape { get; init; } = Shape.Soft;

    public Color From { get; init; } = Color.White;
    public Color To { get; init; } = Color.White;

    /// <summary>0 covers like paint, 1 adds light like fire.</summary>
    public float Adds { get; init; }

    /// <summary>Its size at the beginning and at the end of its life, as shares.</summary>
    public Vector2 Grows { get; init; } = new(1f, 0f);

    /// <summary>Its size at a share of its life, as a share of the size that it began with.</summary>
    internal float GrownAt(float share) => Grows.X + (Grows.Y - Grows.X) * share;
}
