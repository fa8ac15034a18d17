using Velmoor.Engine.Input;
using Velmoor.Engine.Text;
using Velmoor.Engine.Ui;
using Velmoor.Game.Startup;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Items.RewardViews;

/// <summary>
/// Shows what a grant has given. It covers the game, so it pauses it, and takes the keys that would close what lies below.
/// </summary>
public abstract class GetItemView : CoverView
{
    /// <summary>Above all layers.</summary>
    public const int TopSortingOrder = 13;

    private static readonly Key[] TapKeys = [Key.Escape, Key.Enter, Key.Space];

    private int _shownInFrame;
    private bool _wasKeyPressed; // since then: the key that has opened a chest doesn't close what was in it

    /// <summary>Covers the window.</summary>
    public required Button NextButton { get; set; }

    protected override void OnActivated()
    {
        base.OnActivated();
        (_shownInFrame, _wasKeyPressed) = (Time.Frame, false);
    }

    /// <summary>Late, so that the back key which closes this finds the way back still blocked.</summary>
    protected override void OnLateFrameUpdate()
    {
        if (SessionGuard.IsAwaitingRemoteKickResume) // it would lie over the start screen, and its reward may not have been stored
        {
            CloseAtOnce();
            return;
        }

        _wasKeyPressed |= Time.Frame > _shownInFrame && Array.Exists(TapKeys, Controls.WasPressed);
        if (_wasKeyPressed && Array.Exists(TapKeys, Controls.WasReleased))
            NextButton.Click();
    }

    public abstract void Bind(IReadOnlyList<GameItem> items);

    protected abstract void CloseAtOnce();

    /// <summary>The dark ground of a view, all of which can be tapped.</summary>
    protected static Button AddGround(SceneObject root) =>
        root.AddChild("Next", new Backdrop { Color = Palette.Dim.WithAlpha(0.86f) }).Object.Add(new Button());

    protected static Label AddCaption(SceneObject parent, string name, string text, TextStyle style)
    {
        var label = Kit.Label(parent, name, text, style, Palette.Cream, outline: 4f);
        label.CatchesPointer = false;
        return label;
    }
}
