/*
 * Keeps recent diagnostic entries in a queue and rewrites one label from it. Add creates the label
 * and the component that owns it; each Push then stamps an entry with frame and time, adds the
 * caller if CallerOf finds one, and joins all entries anew.
 */
using Velmoor.Engine.Text;
using Velmoor.Engine.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Ui;

/// <summary>The last few diagnostic lines, written over everything.</summary>
public sealed class DebugOverlay : Component
{
    private const int MaxDebugOverlayMessages = 8;

    private readonly Queue<string> _lines = new();

    public required Label Text { get; set; }

    public void Push(string category, string reason, string? callerStack)
    {
        var line = $"[{Time.Frame}|{Time.UnscaledNow:F2}] {category}: {reason}";
        // Making room before adding keeps the queue at eight entries at most, though an entry with
        // a caller takes two lines.
        if (_lines.Count == MaxDebugOverlayMessages)
            _lines.Dequeue();
        _lines.Enqueue(CallerOf(callerStack ?? "") is { } caller ? $"{line}\n{caller}" : line);
        Text.Text = string.Join("\n\n", _lines);
    }

    private static string? CallerOf(string stack)
    {
        var frames = stack.Split(['\r', '\n'], StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);
        // Skips the reporting methods themselves; if nothing else is left, the first frame serves,
        // and an empty stack gives null, so Push writes no caller.
        return Array.Find(frames, static frame => !IsOwn(frame)) ?? frames.FirstOrDefault();

        static bool IsOwn(string frame) =>
            frame.Contains("UIController.ShowGeneralBlackScreen") || frame.Contains("UIController.PushDebugOverlayMessage");
    }

    internal static DebugOverlay Add(SceneObject parent)
    {
        var style = Letters.Small with { VerticalAlign = TextAlign.Start };
        var text = Kit.Label(parent, "DebugOverlay", "", style, Palette.Cream, outline: 3f).Filling(new Margins(30f, 120f));
        text.CatchesPointer = false;
        return text.Object.Add(new DebugOverlay { Text = text });
    }
}
