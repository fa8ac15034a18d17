using Velmoor.Engine.Scenes;

namespace Velmoor.Engine.Ui;

/// <summary>Fades a part of the screen, or takes it out of the player's reach.</summary>
public sealed class CanvasGroup : UiComponent
{
    /// <summary>0 hides, but does not by itself keep fingers off.</summary>
    public float Alpha { get; set => Show(ref field, value); } = 1f;

    /// <summary>Whether buttons and the like react.</summary>
    public bool Interactable { get; set => Show(ref field, value); } = true;

    /// <summary>Off lets fingers through to what lies behind.</summary>
    public bool BlocksPointer { get; set; } = true;

    public bool IgnoresParentGroups { get; set => Show(ref field, value); }

    internal bool Acts => Enabled && !IsGone;

    internal override void PutOn(SceneObject owner)
    {
        base.PutOn(owner);
        Box.Fader = this;
    }

    /// <summary>Whether all groups around an object let it react.</summary>
    internal static bool LetsInteract(SceneObject thing)
    {
        for (var at = thing; at is not null; at = at.Parent)
        {
            if (at.Transform.Box?.Fader is not { Acts: true } group)
                continue;
            if (!group.Interactable)
                return false;
            if (group.IgnoresParentGroups)
                break;
        }

        return true;
    }

    /// <summary>How solid an object is by all groups around it.</summary>
    internal static float AlphaOver(SceneObject? thing)
    {
        var alpha = 1f;
        for (var at = thing; at is not null; at = at.Parent)
        {
            if (at.Transform.Box?.Fader is not { Acts: true } group)
                continue;
            alpha *= group.Alpha;
            if (group.IgnoresParentGroups)
                break;
        }

        return alpha;
    }
}
