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
    private const float Edge = 3f;
    private const float MarginsOfMany = 24f; // above and below more than two lines, which would touch the rim
    private const float Narrowest = 420f;
    private const float Broadest = 1040f; // an upright window has 1080
    private const float Lowest = 72f; // one line, or two in small letters: more would lie over a screen's last buttons
    private const float Gap = 12f;
    private const float HighestOverScreen = Lowest + Gap;

    private Tween? _life;
    private float _shownAt;
    private float _risen;
    private float _pushedUp;

    public required Label Label { get; set; }
    public required CanvasGroup CanvasGroup { get; set; }

    public string Message => Label.Text;

    /// <summary>The part of its time that is over.</summary>
    internal float Progress => (Time.UnscaledNow - _shownAt) / _life!.Seconds;

    /// <summary>
    /// In units from the foot of the window: below the last row of buttons of a screen, which stops the game, and in the world between
    /// the hero, or good news below him, and the rows at the foot. So it covers no title, no price over a gate and no good news.
    /// </summary>
    private static float FreeHeight => IsOverScreen ? 3f - RiseHeight
        : IsNewsShown ? Canvas.IsWindowWide ? 202f : 459f
        : Canvas.IsWindowWide ? 348f : 492f;

    private static bool IsOverScreen => UIController.HasOpenUI() || (UIPauseManager.HasActivePauseRequesters && !IsNewsShown);

    /// <summary>It may stop the game, too, but leaves the buttons in sight.</summary>
    private static bool IsNewsShown => Scene.InPlay<TimedPopupBase>().Count > 0;

    protected override void OnLateFrameUpdate()
    {
        Place(); // a screen may open while it is shown
        if (UIController.IsStageGiven) // nobody sees it
            _life?.Pause();
        else
            _life?.Play();
    }

    public void SetMessage(string text, bool expandToFit)
    {
        Label.Text = text;
        var box = Box.Of(Object);
        var width = Label.Width.Preferred + 2f * Side;
        if (width > Broadest)
            Label.Style = Label.Style with { Size = Letters.Small.Size };
        box.Resize(width: Math.Clamp(width, Narrowest, Broadest));
        var height = Label.HeightFor(Label.Box.Width).Preferred;
        box.Resize(height: expandToFit && height + 2f * Edge > Lowest ? height + MarginsOfMany : Lowest);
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

    /// <summary>Over a screen there is room for two: a third would lie over the next price of who buys quickly.</summary>
    internal void MakeRoomFor(HintMessage newer)
    {
        _pushedUp += Box.Of(newer.Object).Height + Gap;
        if (IsOverScreen && _pushedUp > HighestOverScreen)
            Object.Destroy();
        else
            Place();
    }

    private void Rise(float height)
    {
        _risen = height;
        Place();
    }

    private void Place() => Box.Of(Object).AnchoredPosition = new Vector2(0f, FreeHeight + _risen + _pushedUp);

    [Template("HintMessage")]
    private static void Build(SceneObject root)
    {
        root.Add(new Panel { Look = Palette.Toast, CatchesPointer = false }).Sized(Broadest, Lowest).At(Spot.Bottom);
        var label = Kit.Label(root, "Text", "", Letters.Centered, Palette.Cream, outline: 3f).Filling(new Margins(Side, Edge));
        root.Add(new HintMessage { Label = label, CanvasGroup = root.Add<CanvasGroup>() });
    }
}
