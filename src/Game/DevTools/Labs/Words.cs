/*
 * Floats short texts over points in the world, where each rises, fades and is destroyed after its
 * time. Say adds a label and records where and when; the late update moves and fades them all.
 */
using Velmoor.Engine.Drawing.Cameras;
using Velmoor.Engine.Text;
using Velmoor.Engine.Ui;

namespace Velmoor.Game.DevTools.Labs;

/// <summary>Says above somebody's head what has just happened to him.</summary>
public sealed class Words : Component
{
    private const float Seconds = 1.1f;

    private static readonly TextStyle Style = new() { Size = 44f, Weight = 900, Wrap = false };

    private readonly List<(Label Label, Vector3 At, float Since)> _said = [];

    public void Say(Vector3 at, string text, Color color)
    {
        var label = Object.AddChild(text, new Label { Text = text, Style = Style, Color = color, Outline = 5f }).Sized();
        _said.Add((label, at, Time.Now));
        // Placed at once, so it need not wait for the next update to stand in the right spot.
        Place(label, at, rise: 0f);
    }

    protected override void OnLateFrameUpdate()
    {
        // Backwards, so removing an entry does not skip the next.
        for (var i = _said.Count - 1; i >= 0; i--)
        {
            var (label, at, since) = _said[i];
            var share = (Time.Now - since) / Seconds;
            if (share < 1f)
            {
                // Rises fast, then slows: halfway through its time it is at 0.75 of the height.
                Place(label, at, rise: 1f - (1f - share) * (1f - share));
                // Solid for the first three quarters, then fading; at 0.9 alpha is 0.4.
                label.Color = label.Color.WithAlpha(MathF.Min((1f - share) * 4f, 1f));
                continue;
            }

            label.Object.Destroy();
            _said.RemoveAt(i);
        }
    }

    private void Place(Label label, Vector3 at, float rise)
    {
        // Without a camera or a screen point the label stays where it was.
        if (Camera.Main?.WorldToScreen(at + Vector3.UnitY * (rise * 0.8f)) is { } pixel)
            label.Box.AnchoredPosition = Get<Box>().FromWindow(new Vector2(pixel.X, pixel.Y));
    }
}
