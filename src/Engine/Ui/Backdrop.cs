using System.Runtime.InteropServices;
using Velmoor.Engine.Scenes;
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Timing;

namespace Velmoor.Engine.Ui;

/// <summary>Dims and blurs the world behind a window, all over the screen, and keeps fingers off it. It comes softly.</summary>
public sealed class Backdrop : Graphic
{
    private const float ComesInSeconds = 0.2f;

    [ThreadStatic] private static List<Backdrop>? _inPlay;

    private float _share;

    /// <summary>Off leaves the world sharp, for what talks about it or points into it.</summary>
    public bool Blurs { get; set; } = true;

    /// <summary>Whether something lies over the world, which then hears neither fingers nor keys.</summary>
    internal static bool IsAnyInPlay => _inPlay is { Count: > 0 };

    /// <summary>How blurred the world is now, 0 to 1.</summary>
    public static float Blur
    {
        get
        {
            var most = 0f;
            foreach (var backdrop in CollectionsMarshal.AsSpan(_inPlay))
            {
                if (backdrop.Blurs)
                    most = MathF.Max(most, backdrop._share * CanvasGroup.AlphaOver(backdrop.Object)); // it leaves with its window
            }

            return most;
        }
    }

    /// <summary>Whether the front screen dims this part of the interface, where nothing should draw the eye.</summary>
    public static bool Dims(Component part) =>
        _inPlay?.FindLast(static backdrop => backdrop.Blurs) is { } front && !part.Object.IsWithin(front.Object.Parent!);

    protected internal override void Draw(UiPainter painter, Vector2 size) =>
        painter.Image(Sprite.White, new Rect(0f, 0f, size.X, size.Y), Color.Faded(_share));

    protected override void OnActivated()
    {
        base.OnActivated();
        Box.CoversWindow = true;
        _share = 0f;
        (_inPlay ??= []).Add(this);
    }

    protected override void OnDeactivated()
    {
        base.OnDeactivated();
        _inPlay!.Remove(this);
    }

    protected override void OnLateFrameUpdate()
    {
        if (_share < 1f)
            Show(ref _share, MathF.Min(1f, _share + Time.UnscaledDelta / ComesInSeconds));
    }
}
