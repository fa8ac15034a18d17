/*
 * Turns a press on a floating button into OnSuccess. A click runs AttempAction, which asks
 * CheckCondition and invokes OnSuccess only if that agrees, so a subclass sets its price by
 * overriding CheckCondition alone. AddTo puts the button, its follower and its confirm key
 * together on a root.
 */
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Ui;
using Velmoor.Game.Hud;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Following;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Levels.Props.Treasure;

/// <summary>A button that floats over a prop. This one is free.</summary>
public class InteractiveButton : ScreenSpaceUIElement
{
    private const float FarthestAside = 200f;

    public required KitButton Button { get; init; }
    public EventList OnSuccess { get; } = new();

    internal override int Turn => ScreenSpaceTurns.Labels;

    public override void RefreshScreenPosition(ScreenSpaceUIReferences references)
    {
        base.RefreshScreenPosition(references);
        // Shifts the position that the base call has just set, so the order matters. A way of
        // (120, 90) is 150 long and is taken; one of (160, 120) is 200 long and is not, and the
        // button stays over its prop.
        if (FreePlace.FindWay(this, WordsIn(references.MainCanvas), references) is { } way && way.Length() < FarthestAside)
            Transform.LocalPosition += new Vector3(way, 0f);
    }

    protected override void OnStarted()
    {
        base.OnStarted();
        Button.OnClick.Add(AttempAction);
    }

    public virtual void AttempAction()
    {
        // Ask once per press: an override may take the payment while answering.
        if (CheckCondition())
            OnSuccess.Invoke();
    }

    /// <summary>Takes the price, if there is one.</summary>
    public virtual bool CheckCondition() => true;

    internal override Rect WordsIn(Box window) => Button.Box.RectIn(window);

    /// <summary>
    /// Does nothing on a button built without a note.
    /// </summary>
    public void SetCost(string text) => Button.Note?.Text = text;

    public void SetActionText(string text) => Button.Caption?.Text = text;

    public void SetImage(Sprite sprite) => Button.Object.FindChild("Icon")?.Get<Image>().Sprite = sprite;

    /// <summary>Makes a root the follower of a prop.</summary>
    protected static void AddTo(SceneObject root, InteractiveButton follower)
    {
        root.Add(new Box()).Sized(0f, 0f);
        follower.UiLayer = ScreenSpaceLayers.Prompts;
        follower.Offset = Vector3.UnitY * 1.9f;
        // The follower joins the root inside this initializer, after its layer and offset are set.
        follower.Button.At(Spot.Bottom).Object.Add(new ConfirmKey { Button = follower.Button, Follower = root.Add(follower) });
    }

    [Template("OpenButton")]
    private static void Build(SceneObject root) =>
        AddTo(root, new InteractiveButton { Button = Kit.Button(root, "Open", "Levels/Open", Meaning.Go, icon: "Chest").Sized(270f, 108f) });
}

/// <summary>A free button whose <see cref="InteractiveButton.OnSuccess"/> is wired to a change of hero.</summary>
public sealed class InteractiveButton_ChangeHero : InteractiveButton;
