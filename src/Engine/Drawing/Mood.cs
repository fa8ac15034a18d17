namespace Velmoor.Engine.Drawing;

/// <summary>The light and air of a land. As it stands: late morning in a meadow.</summary>
public sealed record Mood
{
    public Color Sun { get; init; } = Color.Hex(0xFFEDCC);
    public float SunStrength { get; init; } = 1.55f;

    /// <summary>The way the light falls: from behind the camera's left, rather low.</summary>
    public Vector3 SunDirection { get; init; } = new(0.55f, -1.05f, 0.38f);

    public Color Sky { get; init; } = Color.Hex(0x9EBDF2);
    public float SkyStrength { get; init; } = 0.75f;

    /// <summary>Light thrown back by the ground.</summary>
    public Color Bounce { get; init; } = Color.Hex(0x8C8566);
    public float BounceStrength { get; init; } = 0.45f;

    public Color Haze { get; init; } = Color.Hex(0x99BDD1);
    public float HazeStrength { get; init; } = 0.5f;

    /// <summary>Where the haze begins and where it is thickest: metres farther from the eye than the hero is.</summary>
    public float HazeFrom { get; init; } = 1f;

    /// <inheritdoc cref="HazeFrom"/>
    public float HazeTo { get; init; } = 26f;

    /// <summary>How dark the shadows of small clouds are that pass over the ground. 0: none.</summary>
    public float Clouds { get; init; }

    /// <summary>What people get of sun and sky, as red, green and blue: at night they keep their own colours. Lamps light all alike.</summary>
    public Vector3 Limelight { get; init; } = Vector3.One;

    /// <summary>What the ground keeps of the light: it stays quieter than foes, and never red.</summary>
    public Color Floor { get; init; } = Color.White;

    /// <summary>How much more lamps shine than by day. Windows and all that glows faintly gain most.</summary>
    public float LampStrength { get; init; } = 1f;

    /// <summary>The line round small bodies that sets them off from the ground. An area that names none gets a dark or a pale one.</summary>
    public Color Contour { get; init; }

    /// <summary>How little another <see cref="Hour"/> changes it, 0 to 1: more than 0 in rooms, and on snow, which has to stay white.</summary>
    public float Steady { get; init; }

    /// <summary>Under a roof: the x and z of the spot on the ground that the sun still reaches, and metres across. 0: open sky.</summary>
    public Vector3 Opening { get; init; }
}
