using Velmoor.Engine.Input;
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;
using Velmoor.Game.Actors.Bars;
using Velmoor.Game.Hud.Unlocks;
using Velmoor.Game.Levels.Props;
using Velmoor.Game.Levels.Views;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Missions.Tutorial.Highlight;

/// <summary>
/// Darkens all but the one button that a lesson wants pressed, points at it, and stops the game meanwhile. It steps aside
/// while that button can't be pressed, so it never traps anybody. Destroy its object to end the step.
/// </summary>
/// <example><c>SharedButtonTutorialOverlay.Create(UILayers.Overlays).BindToTarget(shop, TutorialPointerMode.AboveTarget, 480f);</c></example>
public sealed class SharedButtonTutorialOverlay : Component
{
    public const string SharedButtonTutorialTemplatePath = "Tutorial_SharedButton";

    private const float DefaultInitialHighlightPadding = 240f;
    private const float HighlightShrinkDurationSeconds = 0.15f;

    private HighlightTarget? _target;
    private TargetStandIn? _standIn;
    private float _initialHighlightPadding;
    private float _highlightStartedAt;
    private bool _isBackgroundBlockerEnabled = true;
    private bool _isTargetVisualCloneEnabled = true;

    /// <summary>Holds all that is seen, and is off while the overlay steps aside.</summary>
    public required SceneObject Content { get; set; }

    public required Backdrop Blocker { get; set; }
    public required LightMaskOverlay LightMaskOverlay { get; set; }
    public required Box HighlightRoot { get; set; }
    public required TutorialPointer Pointer { get; set; }
    public float HighlightPadding { get; set; } = 30f;
    public float HighlightEdgeSoftness { get; set; } = 15f;

    public bool HasValidTarget => _target is not null && _target.Visual.Exists();
    public bool IsSuppressed => !Content.Active;

    /// <summary>It holds the game, and is more than a hand.</summary>
    public bool IsBlocking => !IsSuppressed && _isBackgroundBlockerEnabled;

    /// <summary>What it asks the player to press right now.</summary>
    public Box? PointedAt => IsSuppressed ? null : _target?.Pressed;

    private bool IsWayClear => _target is { IsVisible: true } && (_isBackgroundBlockerEnabled || Taps.IsTouchable(_target.Pressed.Object))
        && !TutorialManager.HasActiveOrQueuedDialogue && !StatsBarBoss.IsBossFightActive && !PopUPMenuUI_NewFunctionUnlock.IsOpen;

    /// <summary>An overlay that shows the real button through its hole.</summary>
    public static SharedButtonTutorialOverlay Create(int layer)
    {
        var overlay = Template.Named(SharedButtonTutorialTemplatePath).Instantiate(UIController.GetRectTransformWithLayer(layer))
            .Get<SharedButtonTutorialOverlay>();
        overlay.SetTargetVisualCloneEnabled(false);
        return overlay;
    }

    protected override void OnFrameUpdate()
    {
        if (!Controls.WasConfirmPressed || _isBackgroundBlockerEnabled) // when it blocks the game, the target's stand-in hears the keys
            return;
        if (PointedAt is not null && _target!.Button is { } button && Taps.IsTouchable(button.Object)
            && !Scene.FindAll<ConfirmKey>().Exists(static key => key.TakesKey))
            TutorialButtonClickForwarder.Press(button);
    }

    protected override void OnLateFrameUpdate() => Refresh();

    protected override void OnDeactivated()
    {
        _target = null;
        RemoveStandIn();
        UIPauseManager.ReleasePause(this);
    }

    public void BindToTarget(Button button, TutorialPointerMode mode, float startHighlightPadding = DefaultInitialHighlightPadding) =>
        Bind(new HighlightTarget(button.Box, button, mode), startHighlightPadding);

    /// <summary>Opens the hole on something larger than the button, such as the panel around it.</summary>
    public void BindToTarget(Box visualTarget, Button? button, TutorialPointerMode mode) =>
        Bind(new HighlightTarget(visualTarget, button, mode), DefaultInitialHighlightPadding);

    /// <summary>For what is held and not clicked: it hears press and release.</summary>
    public void BindToTarget(Box target, TutorialPointerMode mode) => BindToTarget(target, button: null, mode);

    /// <summary>Off leaves only the hand: nothing is dark, blocked or paused.</summary>
    public void SetBackgroundBlockerEnabled(bool isEnabled)
    {
        if (_isBackgroundBlockerEnabled == isEnabled)
            return;
        _isBackgroundBlockerEnabled = Blocker.Object.Active = LightMaskOverlay.Object.Active = isEnabled;
        _highlightStartedAt = Time.UnscaledNow;
        RemoveStandIn();
        Refresh();
    }

    /// <summary>On draws a copy of the target above the darkness.</summary>
    public void SetTargetVisualCloneEnabled(bool isEnabled)
    {
        if (_isTargetVisualCloneEnabled == isEnabled)
            return;
        _isTargetVisualCloneEnabled = isEnabled;
        RemoveStandIn();
        Refresh();
    }

    private void Bind(HighlightTarget target, float startHighlightPadding)
    {
        _initialHighlightPadding = MathF.Max(startHighlightPadding, HighlightPadding);
        _highlightStartedAt = Time.UnscaledNow;
        if (target != _target)
        {
            _target = target;
            RemoveStandIn();
            Pointer.Restart();
        }

        Refresh();
    }

    private void Refresh()
    {
        var isShown = IsWayClear;
        if (isShown && IsSuppressed)
        {
            Object.MoveToFront();
            _highlightStartedAt = Time.UnscaledNow;
            Pointer.Restart();
        }

        Content.Active = isShown;
        if (isShown)
            Pointer.PointAt(_target!.Pressed.RectIn(HighlightRoot), _target.Mode);
        if (isShown && _isBackgroundBlockerEnabled)
            Block(_target!);
        else
            UIPauseManager.ReleasePause(this);
    }

    private void Block(HighlightTarget target)
    {
        UIPauseManager.AcquirePause(this); // else the hero could fall, or the mission end, below the darkness
        _standIn ??= new TargetStandIn(target, HighlightRoot, _isTargetVisualCloneEnabled);
        _standIn.Place();

        var closed = Ease.InOutSine.At(MathF.Min(1f, (Time.UnscaledNow - _highlightStartedAt) / HighlightShrinkDurationSeconds));
        var padding = float.Lerp(_initialHighlightPadding, HighlightPadding, closed);
        var place = target.Visual.RectIn(HighlightRoot);
        LightMaskOverlay.SetCircularCutout(HighlightRoot, place.Center, place.Size, padding, HighlightEdgeSoftness);
    }

    private void RemoveStandIn()
    {
        _standIn?.Destroy();
        _standIn = null;
    }

    [Template(SharedButtonTutorialTemplatePath)]
    private static void Build(SceneObject root)
    {
        Box.Of(root);
        var content = root.AddChild("Content", new Box()).Object;
        content.Active = false;
        root.Add(new SharedButtonTutorialOverlay
        {
            Content = content,
            Blocker = content.AddChild("Blocker", new Backdrop { Color = Color.Clear, Blurs = false }),
            LightMaskOverlay = content.AddChild("Darkness", new LightMaskOverlay { Opacity = 0.62f }),
            HighlightRoot = content.AddChild("Highlight", new Box()),
            Pointer = TutorialPointer.Add(content),
        });
    }
}
