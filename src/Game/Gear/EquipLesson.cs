using Velmoor.Engine.Ui;
using Velmoor.Game.Missions.Tutorial;
using Velmoor.Game.Missions.Tutorial.Highlight;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Gear;

/// <summary>One step of the lesson in which the first piece is put on: it points at a button of its screen and blocks the way back.</summary>
public sealed class EquipLesson : Component
{
    private const int EquipmentEquipTutorialUiLayer = UILayers.Prompts;

    private Routine? _wait;
    private SharedButtonTutorialOverlay? _overlay;

    protected override void OnDeactivated() => StopEquipmentEquipTutorial();

    /// <summary>Does nothing unless the lesson is pending.</summary>
    /// <param name="findTarget">Null while there is nothing to point at.</param>
    public void StartEquipmentEquipTutorialReadinessWait(Func<Button?> findTarget, TutorialPointerMode mode)
    {
        StopEquipmentEquipTutorial();
        if (EquipmentEquipTutorialGate.IsPending())
            _wait = Start(WaitForEquipmentEquipTutorialReady(findTarget, mode));
    }

    public void StopEquipmentEquipTutorial()
    {
        _wait?.Stop();
        _overlay.OrNull()?.Object.Destroy();
        (_wait, _overlay) = (null, null);
        UIController.SetBackNavigationBlocked(this, false);
    }

    /// <summary>It keeps watching, since a grid may show the same piece on another card later.</summary>
    private IEnumerator<Wait> WaitForEquipmentEquipTutorialReady(Func<Button?> findTarget, TutorialPointerMode mode)
    {
        Button? pointedAt = null;
        while (true)
        {
            yield return Wait.Frame;
            if (findTarget() is { IsInteractable: true } button && button != pointedAt)
            {
                pointedAt = button;
                ShowEquipmentEquipTutorial(button, mode);
            }

            UIController.SetBackNavigationBlocked(this, _overlay is { IsSuppressed: false });
        }
    }

    private void ShowEquipmentEquipTutorial(Button button, TutorialPointerMode mode)
    {
        _overlay ??= SharedButtonTutorialOverlay.Create(EquipmentEquipTutorialUiLayer);
        _overlay.BindToTarget(button, mode);
    }
}
