using Velmoor.Engine.Ui;
using Velmoor.Game.Missions.Tutorial;
using Velmoor.Game.Missions.Tutorial.Highlight;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Gear;

/// <summary>One step of the lesson in which the first piece is put on: it points at a button of its screen and blocks the way back.</summary>
public sealed class EquipLesson : Component
{
    private Func<Button?>? _findTarget;
    private TutorialPointerMode _mode;
    private Button? _target;
    private SharedButtonTutorialOverlay? _overlay;

    protected override void OnFrameUpdate()
    {
        if (_findTarget?.Invoke() is not { } button)
            return;

        if (button != _target && button.IsInteractable) // a grid hands its cards round
        {
            _target = button;
            (_overlay ??= SharedButtonTutorialOverlay.Create(UILayers.Prompts)).BindToTarget(button, _mode);
        }

        UIController.SetBackNavigationBlocked(this, _overlay is { IsSuppressed: false });
    }

    protected override void OnDeactivated() => End();

    /// <summary>Does nothing unless the lesson is pending.</summary>
    public void Begin(Func<Button?> findTarget, TutorialPointerMode mode)
    {
        End();
        if (EquipmentEquipTutorialGate.IsPending())
            (_findTarget, _mode) = (findTarget, mode);
    }

    public void End()
    {
        _overlay.OrNull()?.Object.Destroy();
        (_findTarget, _target, _overlay) = (null, null, null);
        UIController.SetBackNavigationBlocked(this, false);
    }
}
