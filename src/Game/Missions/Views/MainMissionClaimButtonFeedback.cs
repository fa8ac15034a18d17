using Velmoor.Engine.Input;
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;

namespace Velmoor.Game.Missions.Views;

/// <summary>Makes a reached mission's panel call for attention, yield under the finger, and bounce before it pays.</summary>
public sealed class MainMissionClaimButtonFeedback : Component
{
    private const float AttentionScale = 1.06f, AttentionRiseDuration = 0.16f, AttentionSettleDuration = 0.18f, AttentionInterval = 0.65f;
    private const float HeldScale = 0.95f, HoldDuration = 0.08f;
    private const float ReleaseScale = 1.1f, ReleaseDuration = 0.16f, ReleaseSettleDuration = 0.12f;
    private const float ReleaseFallbackDelay = 0.05f, CancelDuration = 0.1f;

    private Button? _claimButton;
    private Transform? _visibleTarget;
    private Action? _onClaim;
    private Tween? _tween;
    private Vector3 _restScale = Vector3.One;
    private bool _completed;
    private bool _pointerHeld;
    private bool _claimPending;

    private bool CanInteract => _completed && !_claimPending && _claimButton is { Interactable: true };

    protected override void OnActivated() => TryStartAttention();

    protected override void OnPointerDown(PointerEvent pointer)
    {
        if (pointer.Button != 0 || !CanInteract)
            return;
        _pointerHeld = true;
        Hold();
    }

    protected override void OnPointerEnter(PointerEvent pointer)
    {
        if (_pointerHeld && CanInteract)
            Hold();
    }

    protected override void OnPointerLeave(PointerEvent pointer)
    {
        if (_pointerHeld)
            ScheduleReturn();
    }

    protected override void OnPointerUp(PointerEvent pointer)
    {
        if (pointer.Button != 0 || !_pointerHeld)
            return;
        _pointerHeld = false;
        ScheduleReturn();
    }

    protected override void OnDeactivated()
    {
        _pointerHeld = false;
        if (_claimPending)
            FinishClaim(); // a click pays, even if its bounce is cut short
        else
            Rest();
    }

    /// <param name="target">What is seen to move.</param>
    public void Initialize(Button button, Transform target, Action claimAction)
    {
        _claimButton?.OnClick.Remove(HandleClick);
        _claimButton = button;
        _visibleTarget = target;
        _onClaim = claimAction;
        _restScale = target.LocalScale;
        button.OnClick.Add(HandleClick);
    }

    public void SetCompleted(bool value)
    {
        _completed = value;
        _pointerHeld &= value;
        if (value)
            TryStartAttention();
        else if (!_claimPending)
            Rest();
    }

    private void HandleClick()
    {
        if (!CanInteract)
            return;
        _pointerHeld = false;
        _claimPending = true;
        _claimButton!.Interactable = false;
        Play(Bounce(ReleaseScale, ReleaseDuration, ReleaseSettleDuration).OnEnd(FinishClaim));
    }

    private void FinishClaim()
    {
        _claimPending = false;
        Rest();
        _claimButton!.Interactable = true;
        _onClaim!();
        TryStartAttention(); // the claim may have to wait
    }

    private void TryStartAttention()
    {
        if (CanInteract && !_pointerHeld && ActiveAndEnabled && _tween is not { IsActive: true })
            Play(Bounce(AttentionScale, AttentionRiseDuration, AttentionSettleDuration).Wait(AttentionInterval).Repeat(-1));
    }

    private void Hold() => Play(ScaleTo(HeldScale, HoldDuration));

    private void ScheduleReturn()
    {
        if (!_claimPending)
            Play(ScaleTo(1f, CancelDuration).After(ReleaseFallbackDelay).OnEnd(TryStartAttention));
    }

    private Sequence Bounce(float peak, float riseSeconds, float settleSeconds) =>
        new Sequence().Append(ScaleTo(peak, riseSeconds).With(Ease.OutBack)).Append(ScaleTo(1f, settleSeconds));

    private Tween ScaleTo(float factor, float seconds) => _visibleTarget!.ScaleTo(_restScale * factor, seconds).With(Ease.OutQuad);

    private void Play(Tween tween)
    {
        _tween?.Kill();
        _tween = tween.Unscaled().On(this);
    }

    private void Rest()
    {
        _tween?.Kill();
        _visibleTarget?.LocalScale = _restScale;
    }
}
