using Velmoor.Engine.Drawing;
using Velmoor.Engine.Drawing.Effects;
using Velmoor.Engine.Scenes;

namespace Velmoor.Engine.Areas;

/// <summary>A beam of daylight in dusty air, from a hole in the roof or between branches.</summary>
public sealed class LightShaft : Component
{
    private const float Height = 11f;
    private const float Brightest = 3f;

    /// <summary>It is brightest a little above the ground, where its two halves meet.</summary>
    public required Line Foot { get; init; }

    public required Line Top { get; init; }

    /// <summary>Metres across.</summary>
    public float Width { get; set; } = 2f;

    public float Strength { get; set; } = 0.16f;

    protected override void OnStarted() // when the area has its hour
    {
        var sun = Daylight.Current;
        var way = -sun.SunDirection / -sun.SunDirection.Y;
        var foot = Transform.Position;
        Foot.Points = [foot, foot + way * Brightest];
        Top.Points = [foot + way * Brightest, foot + way * Height];
        Foot.StartWidth = Foot.EndWidth = Top.StartWidth = Top.EndWidth = Width;
        Foot.StartColor = Top.EndColor = sun.Sun.WithAlpha(0f);
        Foot.EndColor = Top.StartColor = sun.Sun.WithAlpha(Strength);
    }

    [Template("LightShaft")]
    private static void Build(SceneObject root) =>
        root.Add(new LightShaft { Foot = root.Add(new Line { Adds = 1f }), Top = root.Add(new Line { Adds = 1f }) });
}
