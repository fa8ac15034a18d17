/*
 * Builds its boxes once under the root, then realigns them whenever the overlay calls Place, which
 * it does on each refresh while it blocks the game. Clicks on the proxy go to the button; without
 * a button, press and release go to the visual. Destroy removes both boxes from the root.
 */
using Velmoor.Engine.Ui;

namespace Velmoor.Game.Missions.Tutorial.Highlight;

/// <summary>Stands for the target above the darkness: an unseen area that takes its presses and, if wanted, a copy of its look.</summary>
internal sealed class TargetStandIn
{
    private readonly HighlightTarget _target;
    private readonly Box _root;
    private readonly Box _proxy;
    private readonly Box? _copy;

    public TargetStandIn(HighlightTarget target, Box root, bool withCopy)
    {
        _target = target;
        _root = root;
        var name = target.Visual.Object.Name;
        if (withCopy)
        {
            var copy = target.Visual.Object.Clone(root.Object);
            copy.Name = name + " (TutorialCopy)";
            copy.GetOrAdd<CanvasGroup>().BlocksPointer = false; // its own wires would act a second time
            _copy = Box.Of(copy);
        }

        var proxy = root.Object.AddChild(name + " (TutorialClickProxy)", new Image { Color = Color.Clear });
        if (target.Button is { } button)
            proxy.Object.Add<TutorialButtonClickForwarder>().Bind(button);
        else
            proxy.Object.Add<TutorialPointerEventForwarder>().Bind(target.Visual.Object);
        _proxy = proxy.Box;
    }

    public void Place()
    {
        // Without a copy the whole visual takes the press, so a click anywhere on a panel counts
        // for its button; with one, only the pressed box does.
        Cover(_proxy, _copy is null ? _target.Visual : _target.Pressed);
        if (_copy is not null)
            Cover(_copy, _target.Visual);
    }

    public void Destroy()
    {
        _proxy.Object.Destroy();
        _copy?.Object.Destroy();
    }

    private void Cover(Box standIn, Box original)
    {
        var place = original.RectIn(_root);
        standIn.AnchorMin = standIn.AnchorMax = standIn.Pivot = new Vector2(0.5f);
        standIn.AnchoredPosition = place.Center;
        standIn.SizeDelta = original.Size;
        // The size stays in the original's own units and the scale makes up the difference: 200
        // wide but seen as 100 gives 0.5. The floor avoids dividing by zero.
        standIn.Transform.LocalScale = new Vector3(place.Size / Vector2.Max(original.Size, new Vector2(0.001f)), 1f);
    }
}
