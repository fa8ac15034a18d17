using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Ui;

/// <summary>One short message: it rises, stays, fades and is gone, also while the game is paused.</summary>
public sealed class HintMessage : Component
{
    private const float MoveDurationSeconds = 0.5f;
    private const float FadeDurationSeconds = 0.5f;
    private const float RiseHeight = 10f;
    private const float Side = 48f;
    private const float Gap = 12f;

    private Tween? _life;
    private float _shownAt;
    private float _risen;
    private float _pushedUp;

    public required Label Label { get; set; }
    public required CanvasGroup CanvasGroup { get; set; }

    public string Message => Label.Text;

    /// <summary>The part of its time that is over.</summary>
    internal float Progress => (Time.UnscaledNow - _shownAt) / _life!.Seconds;

    /// <summary>As a share of the window's height: over a screen it takes the title's place, in the world it stays below the HUD.</summary>
    private static float FreeHeight => UIController.HasOpenUI() || CoverView.IsAnyOpen ? 0.9f // with room for one earlier message above it
        : IsNewsShown ? 0.92f
        : Canvas.IsWindowWide ? 0.8f
        : 0.68f;

    /// <summary>Good news, such as a reached mission, is told in large letters below the HUD.</summary>
    private static bool IsNewsShown =>
        Scene.InPlay<TimedPopupBase>().Count > 0 || UIController.GetRectTransformWithLayer(UILayers.Notices) is { Children.Count: > 0 };

    protected override void OnLateFrameUpdate()
    {
        var box = Box.Of(Object);
        box.AnchorMin = box.AnchorMax = new Vector2(0.5f, FreeHeight); // a screen may open while it is shown
    }

    public void SetMessage(string text, bool expandToFit)
    {
        Label.Text = text;
        var box = Box.Of(Object);
        box.Resize(width: Math.Clamp(Label.Width.Preferred + 2f * Side, 420f, 860f));
        if (expandToFit)
            box.Resize(height: MathF.Max(80f, Label.HeightFor(Label.Box.Width).Preferred + 24f));
    }

    /// <summary>Begins anew and lasts so long, at least a second.</summary>
    public void SetDisplayDuration(float seconds)
    {
        _life?.Kill();
        _shownAt = Time.UnscaledNow;
        CanvasGroup.Alpha = 1f;
        Rise(0f);
        _life = new Sequence()
            .Append(Tween.Value(0f, RiseHeight, MoveDurationSeconds, Rise))
            .Wait(MathF.Max(1f, seconds) - MoveDurationSeconds - FadeDurationSeconds)
            .Append(Tween.Value(1f, 0f, FadeDurationSeconds, alpha => CanvasGroup.Alpha = alpha))
            .On(this)
            .Unscaled()
            .OnEnd(Object.Destroy);
    }

    internal void MakeRoomFor(HintMessage newer)
    {
        _pushedUp += (Box.Of(Object).Height + Box.Of(newer.Object).Height) / 2f + Gap;
        Rise(_risen);
    }

    private void Rise(float height)
    {
        _risen = height;
        Box.Of(Object).AnchoredPosition = new Vector2(0f, _risen + _pushedUp);
    }

    [Template("HintMessage")]
    private static void Build(SceneObject root)
    {
        var box = root.Add(new Panel { Look = Palette.Toast, CatchesPointer = false }).Sized(860f, 108f).Box;
        box.AnchorMin = box.AnchorMax = new Vector2(0.5f, 0.8f);
        var label = Kit.Label(root, "Text", "", Letters.Centered, Palette.Cream, outline: 3f).Filling(new Margins(Side, 12f));
        root.Add(new HintMessage { Label = label, CanvasGroup = root.Add<CanvasGroup>() });
    }
}
