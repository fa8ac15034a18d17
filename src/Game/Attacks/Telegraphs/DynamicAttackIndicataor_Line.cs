using Velmoor.Engine.Drawing;

namespace Velmoor.Game.Attacks.Telegraphs;

/// <summary>The straight warning on the ground. It begins at its object, runs along its z and fills toward the far end.</summary>
public sealed class DynamicAttackIndicataor_Line : Component
{
    private readonly List<GroundMark> _others = [];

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

    /// <summary>For a fan of an odd number of shots: adds the lines to the left and to the right of this one.</summary>
    public void SpreadOver(int count, float degrees)
    {
        foreach (var step in Enumerable.Range(-count / 2, count).Where(step => step != 0))
        {
            _others.Add(Object.AddChild("Side", new GroundMark { Form = MarkForm.Line, Width = Mark.Width, Radius = Length }));
            _others[^1].Transform.LocalRotation = Angle.AroundUp(step * degrees / (count - 1));
        }
    }

    public void SetLength(float newLength)
    {
        Mark.Radius = MathF.Max(0f, newLength);
        foreach (var other in _others)
            other.Radius = Length;
    }

    public void SetFill(float newFill)
    {
        Mark.Fill = Math.Clamp(newFill, 0f, 1f);
        foreach (var other in _others)
            other.Fill = Fill;
    }
}
