using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;

namespace Velmoor.Game.Ui;

/// <summary>
/// A screen that opens over the game and pauses it. It slides in, and goes by its close buttons, the back key or
/// <see cref="CloseView"/>.
/// </summary>
public class PopUpView : Component
{
    private const float SlideWay = 72f;
    private const float SmallScale = 0.94f;
    private const float LargeScale = 1.03f;

    private Tween? _motion;
    private Vector2? _shownPosition;

    /// <summary>Each of them closes it.</summary>
    public List<Button> CloseButtons { get; set; } = [];

    /// <summary>What moves when it opens and closes; all of it when null.</summary>
    public Box? AnimatedRoot { get; set; }

    public float PopupShowDuration { get; set; } = 0.25f;

    /// <summary>0 closes it at once. Not shorter than two closes must lie apart, or the second of two in a row would be refused.</summary>
    public float PopupHideDuration { get; set; } = 0.15f;

    public bool PausesGame { get; set; } = true;
    public UICleanupPolicy CleanupPolicyOnClose { get; set; } = UICleanupPolicy.Auto;

    /// <summary>On its way out.</summary>
    internal bool IsClosing { get; private set; }

    protected virtual bool ShouldPauseGame => PausesGame;

    /// <summary>Grows into place and shrinks away, in place of sliding.</summary>
    protected virtual bool UsePopupOpenBounce => false;

    private Box Root => AnimatedRoot ?? Box.Of(Object);

    private float Alpha
    {
        get => Find<CanvasGroup>()?.Alpha ?? 1f;
        set => Find<CanvasGroup>()?.Alpha = value;
    }

    /// <summary>What it leaves behind. <see cref="UICleanupPolicy.Auto"/> becomes an answer by its present size.</summary>
    public UICleanupPolicy ResolveCleanupPolicyOnClose() =>
        CleanupPolicyOnClose == UICleanupPolicy.Auto ? UICleanup.GetAutoCleanupPolicy(Object) : CleanupPolicyOnClose;

    /// <summary>Closes this very popup, after its animation.</summary>
    public virtual void CloseView()
    {
        var policy = ResolveCleanupPolicyOnClose(); // by what it holds now
        PlayPopupCloseAnimation(() =>
        {
            if (UIController.IsOnTop(Object))
                UIController.PressBack(policy);
            else
                UIController.CloseUI(Object, policy);
            if (this.Exists() && Object.Active)
                ComeBack(); // it was refused
        });
    }

    protected override void OnActivated()
    {
        if (ShouldPauseGame)
            UIPauseManager.AcquirePause(this);
        ComeBack();
        PlayPopupOpenAnimation();
    }

    protected override void OnStarted()
    {
        foreach (var button in CloseButtons)
            button.OnClick.Add(CloseView);
    }

    protected override void OnDeactivated()
    {
        KillPopupTween();
        IsClosing = false;
        UIPauseManager.ReleasePause(this);
    }

    /// <param name="onEnd">Closes it; runs at once where nothing moves, and not at all when it is closing already.</param>
    protected internal void PlayPopupCloseAnimation(Action onEnd)
    {
        if (IsClosing)
            return;
        if (PopupHideDuration <= 0f)
        {
            onEnd();
            return;
        }

        IsClosing = true;
        KillPopupTween();
        SetReachable(false);
        var leave = UsePopupOpenBounce
            ? Root.Transform.ScaleTo(Vector3.One * 0.92f, PopupHideDuration).With(Ease.InBack)
            : SlideTo(_shownPosition!.Value - Vector2.UnitY * SlideWay, PopupHideDuration).With(Ease.InCubic);
        _motion = new Sequence().Append(leave).Join(FadeTo(0f, PopupHideDuration)).On(this).Unscaled().OnEnd(onEnd);
    }

    protected void KillPopupTween() => _motion?.Kill();

    private void PlayPopupOpenAnimation()
    {
        var come = new Sequence();
        if (UsePopupOpenBounce)
        {
            Root.Transform.LocalScale = Vector3.One * SmallScale;
            come.Append(Root.Transform.ScaleTo(Vector3.One * LargeScale, 0.11f).With(Ease.OutBack));
            come.Append(Root.Transform.ScaleTo(Vector3.One, 0.05f));
        }
        else
        {
            Root.AnchoredPosition -= Vector2.UnitY * SlideWay;
            come.Append(SlideTo(_shownPosition!.Value, PopupShowDuration).With(Ease.OutBack));
        }

        Alpha = 0f;
        _motion = come.Insert(0f, FadeTo(1f, 0.1f)).On(this).Unscaled();
    }

    private Tween SlideTo(Vector2 place, float seconds) =>
        Tween.Value(Root.AnchoredPosition, place, seconds, value => Root.AnchoredPosition = value);

    private Tween FadeTo(float alpha, float seconds) => Tween.To(() => Alpha, value => Alpha = value, alpha, seconds);

    /// <summary>Stands in its place, seen and within reach.</summary>
    private void ComeBack()
    {
        IsClosing = false;
        _shownPosition ??= Root.AnchoredPosition;
        Root.AnchoredPosition = _shownPosition.Value;
        Root.Transform.LocalScale = Vector3.One;
        Alpha = 1f;
        SetReachable(true);
    }

    private void SetReachable(bool isReachable)
    {
        if (Find<CanvasGroup>() is { } group)
            (group.Interactable, group.BlocksPointer) = (isReachable, isReachable);
    }
}
