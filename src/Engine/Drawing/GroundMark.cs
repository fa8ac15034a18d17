namespace Velmoor.Engine.Drawing;

public enum MarkForm
{
    /// <summary>A soft spot: scorched ground, a puddle, a light round the feet.</summary>
    Spot,

    /// <summary>A thin ring, as round a hero or a waystone.</summary>
    Ring,

    /// <summary>Where a round blow lands. It fills from the middle.</summary>
    Circle,

    /// <summary>Where a charge runs: it starts at the object and runs along its z.</summary>
    Line,

    /// <summary>A sector that opens along the object's z.</summary>
    Fan,
}

/// <summary>Something flat on the ground: warnings that fill up until the blow lands, rings, spots.</summary>
public sealed class GroundMark : Renderer
{
    public static readonly Color Danger = Color.Hex(0xF52A1E);

    public MarkForm Form { get; set; } = MarkForm.Circle;
    public Color Color { get; set; } = Danger;

    /// <summary>Metres; of a line its length.</summary>
    public float Radius { get; set; } = 1.5f;

    /// <summary>Metres across, for lines.</summary>
    public float Width { get; set; } = 1f;

    /// <summary>Degrees that a fan opens.</summary>
    public float FanDegrees { get; set; } = 90f;

    /// <summary>How far it has filled, 0 to 1: at 1 it strikes.</summary>
    public float Fill { get; set; }

    /// <summary>How many bright rims a circle has, one inside the other.</summary>
    public int Rims { get; set; } = 1;

    /// <summary>Whether it lies below a place, or no more than so many metres beside it.</summary>
    public bool Covers(Vector3 place, float margin)
    {
        var local = Vector3.Transform((place - Transform.Position).Flat(), Quaternion.Conjugate(Transform.Rotation));
        var reach = Radius * Transform.Scale.X + margin;
        return Form switch
        {
            MarkForm.Line => local.Z > -margin && local.Z < reach && MathF.Abs(local.X) < Width / 2f + margin,
            MarkForm.Fan => local.Length() < reach && MathF.Abs(MathF.Atan2(local.X, local.Z)) / Angle.ToRadians < FanDegrees / 2f + 15f,
            _ => local.Length() < reach,
        };
    }
}
