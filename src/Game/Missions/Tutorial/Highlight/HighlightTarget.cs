using Velmoor.Engine.Ui;

namespace Velmoor.Game.Missions.Tutorial.Highlight;

/// <summary>What the overlay shows the player.</summary>
/// <param name="Visual">What the hole opens on.</param>
/// <param name="Button">What is to be clicked; null where the visual itself is pressed.</param>
internal sealed record HighlightTarget(Box Visual, Button? Button, TutorialPointerMode Mode)
{
    private const float VisibleCanvasGroupAlphaThreshold = 0.99f;

    public Box Pressed => Button?.Box ?? Visual;

    public bool IsVisible => IsSeen(Visual) && (Button is null || (IsSeen(Button) && Button.IsInteractable));

    private static bool IsSeen(Component thing)
    {
        if (!thing.Exists() || !thing.Object.ActiveInHierarchy)
            return false;

        for (var at = thing.Object; at is not null; at = at.Parent)
        {
            if (at.Find<CanvasGroup>() is not { Enabled: true } group)
                continue;
            if (group.Alpha < VisibleCanvasGroupAlphaThreshold)
                return false;
            if (group.IgnoresParentGroups)
                break;
        }

        return true;
    }
}
