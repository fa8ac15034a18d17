using Velmoor.Engine.Ui;
using Velmoor.Game.Missions.Tutorial.Highlight;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Missions.Tutorial;

/// <summary>One step on the way to equipping the first piece or skill: it points at a button of its screen and blocks the way back.</summary>
public sealed class EquipLesson : Component
{
    private const int EquipmentEquipTutorialUiLayer = UILayers.Prompts;

    private Routine? _wait;
    private SharedButtonTutorialOverlay? _overlay;

    /// <summary>The gate of the lesson that the step belongs to.</summary>
    public required Func<bool> IsPending { get; init; }

    public TutorialPointerMode PointerMode { get; init; } = TutorialPointerMode.AboveTarget;

    protected override void OnDeactivated() => StopEquipmentEquipTutorial();

    /// <summary>Does nothing unless the lesson is pending.</summary>
    /// <param name="findTarget">Null while there is nothing to point at.</param>
    public void StartEquipmentEquipTutorialReadinessWait(Func<Button?> findTarget)
    {
        StopEquipmentEquipTutorial();
        if (IsPending())
            _wait = Start(WaitForEquipmentEquipTutorialReady(findTarget));
    }

    public void StopEquipmentEquipTutorial()
    {
        _wait?.Stop();
        _wait = null;
        RemoveOverlay();
    }

    /// <summary>It keeps watching, since a grid may show the same thing on another card later.</summary>
    private IEnumerator<Wait> WaitForEquipmentEquipTutorialReady(Func<Button?> findTarget)
    {
        yield return Wait.Frame;
        Button? pointedAt = null;
        while (IsPending())
        {
            var target = findTarget() is { IsInteractable: true } button ? button : null;
            if (target is null)
                RemoveOverlay();
            else if (target != pointedAt)
                ShowEquipmentEquipTutorial(target);

            pointedAt = target;
            UIController.SetBackNavigationBlocked(this, _overlay is { IsSuppressed: false });
            yield return Wait.Frame;
        }

        RemoveOverlay();
    }

    private void ShowEquipmentEquipTutorial(Button button)
    {
        _overlay ??= SharedButtonTutorialOverlay.Create(EquipmentEquipTutorialUiLayer);
        _overlay.BindToTarget(button, PointerMode);
    }

    private void RemoveOverlay()
    {
        _overlay.OrNull()?.Object.Destroy();
        _overlay = null;
        UIController.SetBackNavigationBlocked(this, false);
    }
}
