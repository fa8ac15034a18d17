using Velmoor.Engine.Drawing;

namespace Velmoor.Game.Actors.Views;

/// <summary>Anchors that follow points of a body but not its size, so that effects stay as large as they were made.</summary>
public sealed class KivStatusFxAttachments : Component
{
    private readonly List<(Transform Target, SceneObject Anchor)> _attachments = [];

    protected override void OnActivated() => SynchronizeAll();

    protected override void OnLateFrameUpdate() => SynchronizeAll();

    protected override void OnDeactivated() => SynchronizeAll();

    protected override void OnTeardown()
    {
        foreach (var (_, anchor) in _attachments)
            anchor.OrNull()?.Destroy();
    }

    /// <param name="target">Left out, the owner's own place.</param>
    public static Transform GetTarget(Component owner, Transform? target) =>
        owner.Object.GetOrAdd<KivStatusFxAttachments>().GetAnchor(target ?? owner.Transform);

    public Transform GetAnchor(Transform target)
    {
        var anchor = FindAnchor(target);
        if (anchor is null)
        {
            anchor = new SceneObject($"{Object.Name} Status FX ({target.Object.Name})");
            anchor.Add(new PartOf { Whole = Object });
            _attachments.Add((target, anchor));
        }

        Synchronize(target, anchor);
        return anchor.Transform;
    }

    public bool Carries(SceneObject effect) => _attachments.Exists(attachment => attachment.Anchor == effect.Parent);

    private SceneObject? FindAnchor(Transform target)
    {
        foreach (var known in _attachments)
        {
            if (known.Target == target && known.Anchor.Exists())
                return known.Anchor;
        }

        return null;
    }

    private void SynchronizeAll()
    {
        for (var i = _attachments.Count - 1; i >= 0; i--)
        {
            var (target, anchor) = _attachments[i];
            if (target.Object.Exists() && anchor.Exists())
            {
                Synchronize(target, anchor);
                continue;
            }

            anchor.OrNull()?.Destroy();
            _attachments.RemoveAt(i);
        }
    }

    private void Synchronize(Transform target, SceneObject anchor)
    {
        anchor.Transform.Place(target.Position, target.Rotation);
        anchor.Active = ActiveAndEnabled && target.Object.ActiveInHierarchy;
    }
}
