namespace Velmoor.Engine.Drawing.Effects;

/// <summary>One live particle, in the space of its system.</summary>
public struct Particle
{
    public Vector3 Position;
    public Vector3 Velocity;
    public Vector3 StartSize;

    /// <summary>In degrees. Flat ones only use Z.</summary>
    public Vector3 Rotation;
    public Vector3 AngularVelocity;
    public float Age;
    public float Life;
    internal bool IsInTarget;
}
