using Velmoor.Engine.Drawing;

namespace Velmoor.Game.Attacks.Telegraphs;

/// <summary>
/// The round warning on the ground. It fills from the middle, and the blow lands when it is full. It has a rim for each blow that lands
/// there, or six would look like one.
/// </summary>
public sealed class DynamicAttackIndicataor_Sphere : Component
{
    private const float SamePlace = 0.15f; // metres; of circles farther apart both rims show
    private const int MostRims = 3; // more would hide how full it is

    public required GroundMark Mark { get; init; }

    public float Radius
    {
        get => Mark.Radius;
        set => Mark.Radius = MathF.Max(0f, value);
    }

    public float Fill => Mark.Fill;

    /// <summary>Adds a hidden warning below an object.</summary>
    public static DynamicAttackIndicataor_Sphere Add(SceneObject? parent, float radius)
    {
        var warning = new SceneObject("Warning", parent) { Active = false };
        return warning.Add(new DynamicAttackIndicataor_Sphere { Mark = warning.Add(new GroundMark { Radius = radius }) });
    }

    public void SetFill(float newFill)
    {
        Mark.Fill = Math.Clamp(newFill, 0f, 1f);
        Mark.Rims = Math.Min(CountBlowsHere(), MostRims);
    }

    /// <summary>A hidden twin beside it, for attacks that land in several places.</summary>
    public DynamicAttackIndicataor_Sphere CreateCopy()
    {
        var copy = Add(Object.Parent, Radius);
        copy.Mark.Color = Mark.Color;
        return copy;
    }

    private int CountBlowsHere()
    {
        var (count, warnings) = (0, Scene.InPlay<DynamicAttackIndicataor_Sphere>());
        for (var i = 0; i < warnings.Count; i++)
        {
            if ((warnings[i].Transform.Position - Transform.Position).Flat().Length() < SamePlace) // on a slope their heights differ
                count++;
        }

        return Math.Max(count, 1);
    }
}
