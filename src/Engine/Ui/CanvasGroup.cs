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

    /// <summary>The next group that counts for what this one counts for.</summary>
    internal CanvasGroup? Outer => IgnoresParentGroups ? null : Around(Object.Parent);

    /// <summary>The nearest group that counts for an object.</summary>
    internal static CanvasGroup? Around(SceneObject? thing)
    {
        for (; thing is not null; thing = thing.Parent)
        {
            if (thing.Transform.Box?.Fader is { Acts: true } group)
                return group;
        }

        return null;
    }

    /// <summary>Whether all groups around an object let it react.</summary>
    internal static bool LetsInteract(SceneObject thing)
    {
        var group = Around(thing);
        while (group is { Interactable: true })
            group = group.Outer;
        return group is null;
    }

    /// <summary>How solid an object is by all groups around it.</summary>
    internal static float AlphaOver(SceneObject? thing)
    {
        var alpha = 1f;
        for (var group = Around(thing); group is not null; group = group.Outer)
            alpha *= group.Alpha;
        return alpha;
    }
}
