/*
 * Builds a line of text over a track whose bar grows from the left, and leaves it to the caller to
 * report progress, since it keeps no time of its own.
 */
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Levels.Props.Labels;

/// <summary>Words over a bar that fills while the hero waits.</summary>
public sealed class MapPropLabel_TimedAction : MapPropLabel
{
    public required Image FillBar { get; init; }

    /// <summary>
    /// Progress is a share of the whole: 0.25 fills a quarter, 1.2 counts as 1 and -0.1 as 0.
    /// </summary>
    public void SetProgressBar(float progress) => FillBar.Fill = FillBar.Fill with { Amount = Math.Clamp(progress, 0f, 1f) };

    [Template(nameof(MapPropLabel_TimedAction))]
    private static void Build(SceneObject root)
    {
        var text = AddText(AsColumn(root));
        var track = root.AddChild("Track", new Image { Sprite = new PanelSprite(15f), Color = Palette.Dark }).Sized(240f, 30f);
        var bar = track.Object.AddChild("Bar", new Image { Sprite = new PanelSprite(11f), Color = Palette.Gold });
        bar.Fill = new Fill(0f, FillSide.Left);
        root.Add(new MapPropLabel_TimedAction { LabelText = text, FillBar = bar.Filling(4f), Offset = Vector3.UnitY * 2.6f });
    }
}
