/*
 * Draws the state of a toggle by gliding a knob along its track, from wherever it is to 0 for off
 * or 1 for on. The first drawing, and one while inactive, places it at once.
 */
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;

namespace Velmoor.Game.Ui.Widgets;

/// <summary>A knob that lies at one side or the other.</summary>
public sealed class Switch : Toggle
{
    /// <summary>
    /// Negative until the knob is first placed, then its present place, so that a switch turned
    /// back halfway glides from there.
    /// </summary>
    private float _at = -1f;

    public required Panel Track { get; set; }
    public required Box Knob { get; set; }

    protected override void ShowState()
    {
        var to = IsOn ? 1f : 0f;
        Track.Look = IsOn ? Palette.TrackOn : Palette.Track;
        Tween.KillAll(this);
        if (_at < 0f || !ActiveAndEnabled)
            Place(to);
        else
            Tween.Value(_at, to, 0.12f, Place).Unscaled().On(this);
    }

    internal static Switch Add(SceneObject parent, string name, string text)
    {
        var row = new Pane(parent).Row(name);
        row.Text(text).Flexible(width: 1f);
        var track = row.Object.AddChild("Track", new Panel { Look = Palette.Track }).Sized(138f, 72f);
        var knob = track.Object.AddChild("Knob", new Panel { Look = Palette.Knob, CatchesPointer = false }).Sized(66f, 66f).At(Spot.Left);
        row.Object.Add(new Image { Color = Color.Clear }); // the text can be tapped, too
        return row.Object.Add(new Switch { Track = track, Knob = knob.Box });
    }

    private void Place(float at)
    {
        _at = at;
        // Anchor and pivot share one fraction, so the knob meets the left edge at 0 and the right
        // at 1, whatever its width.
        Knob.AnchorMin = Knob.AnchorMax = Knob.Pivot = new Vector2(at, 0.5f);
    }
}
