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
    private bool _isClosing;

    /// <summary>Each of them closes it.</summary>
    public List<Button> CloseButtons { get; set; } = [];

    /// <summary>What moves when it opens and closes; all of it when null.</summary>
    public Box? AnimatedRoot { get; set; }

    public float PopupShowDuration { get; set; } = 0.16f;

    /// <summary>0 closes it at once.</summary>
    public float PopupHideDuration { get; set; } = 0.1f;

    public bool PausesGame { get; set; } = true;
    public UICleanupPolicy CleanupPolicy { get; set; } = UICleanupPolicy.Auto;

    /// <summary>What it leaves behind. <see cref="UICleanupPolicy.Auto"/> becomes an answer by its present size.</summary>
    public virtual UICleanupPolicy CleanupPolicyOnClose => CleanupPolicy == UICleanupPolicy.Auto ? UICleanup.Judge(Object) : CleanupPolicy;

    protected virtual bool ShouldPauseGame => PausesGame;

    /// <summary>Grows into place and shrinks away, in place of sliding.</summary>
    protected virtual bool UsePopupOpenBounce => false;

    private Box Root => AnimatedRoot ?? Box.Of(Object);

    /// <summary>Closes this very popup, after its animation.</summary>
    public virtual void CloseView()
    {
        var policy = CleanupPolicyOnClose; // by what it holds now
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
        _isClosing = false;
        UIPauseManager.ReleasePause(this);
    }

    /// <param name="onEnd">Closes it; runs at once where nothing moves, and not at all when it is closing already.</param>
    protected void PlayPopupCloseAnimation(Action onEnd)
    {
        if (_isClosing)
            return;
        if (PopupHideDuration <= 0f)
        {
            onEnd();
            return;
        }

        _isClosing = true;
        KillPopupTween();
        SetReachable(false);
        var leave = new Sequence();
        if (UsePopupOpenBounce)
        {
            leave.Append(Root.Transform.ScaleTo(Vector3.One * 0.92f, PopupHideDuration).With(Ease.InBack));
        }
        else
        {
            leave.Append(Slide(_shownPosition!.Value, _shownPosition.Value - Vector2.UnitY * SlideWay, PopupHideDuration).With(Ease.InCubic));
            if (Find<CanvasGroup>() is { } group)
                leave.Join(Tween.To(() => group.Alpha, alpha => group.Alpha = alpha, 0f, PopupHideDuration));
        }

        _motion = leave.On(this).Unscaled().OnEnd(onEnd);
    }

    protected void KillPopupTween() => _motion?.Kill();

    private void PlayPopupOpenAnimation()
    {
        var root = Root.Transform;
        if (!UsePopupOpenBounce)
        {
            var shown = _shownPosition!.Value;
            Root.AnchoredPosition = shown - Vector2.UnitY * SlideWay;
            _motion = Slide(Root.AnchoredPosition, shown, PopupShowDuration).With(Ease.OutCubic).On(this).Unscaled();
            return;
        }

        root.LocalScale = Vector3.One * SmallScale;
        _motion = new Sequence()
            .Append(root.ScaleTo(Vector3.One * LargeScale, 0.11f).With(Ease.OutBack))
            .Append(root.ScaleTo(Vector3.One, 0.05f))
            .On(this)
            .Unscaled();
    }

    private Tween Slide(Vector2 from, Vector2 to, float seconds) =>
        Tween.Value(0f, 1f, seconds, part => Root.AnchoredPosition = Vector2.Lerp(from, to, part));

    /// <summary>Stands in its place, seen and within reach.</summary>
    private void ComeBack()
    {
        _isClosing = false;
        _shownPosition ??= Root.AnchoredPosition;
        Root.AnchoredPosition = _shownPosition.Value;
        Root.Transform.LocalScale = Vector3.One;
        Find<CanvasGroup>()?.Alpha = 1f;
        SetReachable(true);
    }

    private void SetReachable(bool isReachable)
    {
        if (Find<CanvasGroup>() is { } group)
            (group.Interactable, group.BlocksPointer) = (isReachable, isReachable);
    }
}
