using Velmoor.Engine.Drawing;

namespace Velmoor.Game.Attacks.Telegraphs;

/// <summary>The straight warning on the ground. It begins at its object, runs along its z and fills toward the far end.</summary>
public sealed class DynamicAttackIndicataor_Line : Component
{
    private readonly List<GroundMark> _others = [];

    public required GroundMark Mark { get; init; }

    public float Length { get; private set; }
    public float Fill => Mark.Fill;

    /// <summary>Adds a hidden warning below an object.</summary>
    public static DynamicAttackIndicataor_Line Add(SceneObject? parent, float width, float length = 7f)
    {
        var warning = new SceneObject("Warning", parent) { Active = false };
        var line = warning.Add(new DynamicAttackIndicataor_Line { Mark = warning.Add(new GroundMark { Form = MarkForm.Line, Width = width }) });
        line.SetLength(length);
        return line;
    }

    /// <summary>For a fan of an odd number of shots: adds the lines to the left and to the right of this one.</summary>
    public void SpreadOver(int count, float degrees)
    {
        foreach (var step in Enumerable.Range(-count / 2, count).Where(step => step != 0))
        {
            _others.Add(Object.AddChild("Side", new GroundMark { Form = MarkForm.Line, Width = Mark.Width, Radius = Mark.Radius }));
            _others[^1].Transform.LocalRotation = Angle.AroundUp(step * degrees / (count - 1));
        }
    }

    /// <param name="newLength">The way of what comes along it. That is as wide as the line, and hits half its width farther.</param>
    public void SetLength(float newLength)
    {
        Length = MathF.Max(0f, newLength);
        Mark.Radius = Length + Mark.Width / 2f;
        foreach (var other in _others)
            other.Radius = Mark.Radius;
    }

    public void SetFill(float newFill)
    {
        Mark.Fill = Math.Clamp(newFill, 0f, 1f);
        foreach (var other in _others)
            other.Fill = Fill;
    }
}
