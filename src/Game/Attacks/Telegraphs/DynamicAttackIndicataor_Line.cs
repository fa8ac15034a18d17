using Velmoor.Engine.Drawing;

namespace Velmoor.Game.Attacks.Telegraphs;

/// <summary>The straight warning on the ground. It begins at its object, runs along its z and fills toward the far end.</summary>
public sealed class DynamicAttackIndicataor_Line : Component
{
    public required GroundMark Mark { get; init; }

    public float Length => Mark.Radius;
    public float Fill => Mark.Fill;

    /// <summary>Adds a hidden warning below an object.</summary>
    public static DynamicAttackIndicataor_Line Add(SceneObject? parent, float width, float length = 7f)
    {
        var warning = new SceneObject("Warning", parent) { Active = false };
        var mark = warning.Add(new GroundMark { Form = MarkForm.Line, Width = width, Radius = length });
        return warning.Add(new DynamicAttackIndicataor_Line { Mark = mark });
    }

    public void SetLength(float newLength) => Mark.Radius = MathF.Max(0f, newLength);
    public void SetFill(float newFill) => Mark.Fill = Math.Clamp(newFill, 0f, 1f);
}
