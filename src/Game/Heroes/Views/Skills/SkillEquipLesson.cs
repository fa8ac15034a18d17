using Velmoor.Engine.Ui;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Missions.Tutorial;
using Velmoor.Game.Missions.Tutorial.Highlight;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Heroes.Views.Skills;

/// <summary>Points at a button of its screen on the way to the first bought skill, while that screen is on top.</summary>
public sealed class SkillEquipLesson : Component
{
    private SharedButtonTutorialOverlay? _overlay;

    /// <summary>Null while the screen has nothing to do with that skill.</summary>
    public Button? Target { get; set; }
    public TutorialPointerMode PointerMode { get; init; }

    /// <summary>Without a free slot the player must be able to make room.</summary>
    private bool IsDue => Target is { IsInteractable: true } && Skill102EquipTutorialGate.IsPending()
        && UIController.IsOnTop(Object) && SkillSlots.GetFreeSlotIndex() >= 0;

    protected override void OnFrameUpdate()
    {
        if (!IsDue)
        {
            RemoveOverlay();
        }
        else if (_overlay is null)
        {
            _overlay = SharedButtonTutorialOverlay.Create(UILayers.Prompts);
            _overlay.BindToTarget(Target!, PointerMode);
            UIController.SetBackNavigationBlocked(this, true);
        }
    }

    protected override void OnDeactivated() => RemoveOverlay();

    public void RemoveOverlay()
    {
        _overlay.OrNull()?.Object.Destroy();
        _overlay = null;
        UIController.SetBackNavigationBlocked(this, false);
    }
}
