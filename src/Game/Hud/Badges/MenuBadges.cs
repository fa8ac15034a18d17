using Velmoor.Engine.Ui;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Hud.Badges;

/// <summary>Makes the marks that badges show. On a button they share one parent, which a lock switches off.</summary>
public static class MenuBadges
{
    public const string Name = "Badges";

    private static readonly PanelLook Tag = Badge.Red with { EdgeWidth = 3f };

    public static T AddSplit<T>(Component button) where T : SplitMenuNotificationBase, new() => button.Object.Add(new T
    {
        NotificationDot = AddDot(button.Object),
        NewNotification = AddNewTag(button.Object),
        UpgradeNotification = AddArrow(button.Object),
    });

    public static SceneObject AddDot(SceneObject button)
    {
        var dot = Badge.Add(RootOn(button), "Dot");
        Box.Of(dot).At(Spot.TopRight, -9f, -9f).Pivot = new Vector2(0.5f);
        dot.Add(new NotificationDot());
        return Hidden(dot);
    }

    public static SceneObject AddNewTag(SceneObject button)
    {
        var tag = RootOn(button).AddChild("New", new Panel { Look = Tag, CatchesPointer = false }).Sized(84f, 39f).At(Spot.TopLeft, -3f, 18f).Object;
        Kit.Label(tag, "Text", "Hud/New", Letters.Caption with { Size = 26f, Wrap = false }, Color.White);
        return Hidden(tag);
    }

    public static SceneObject AddArrow(SceneObject button)
    {
        var arrow = Badge.AddArrow(RootOn(button), "CanUpgrade", 66f, Spot.TopRight, -18f, -6f);
        arrow.Add(new NotificationBob { BobDistance = 12f });
        return arrow;
    }

    private static SceneObject RootOn(SceneObject button) => button.FindChild(Name) ?? button.AddChild(Name, new Box()).Filling().Object;

    private static SceneObject Hidden(SceneObject mark)
    {
        mark.Active = false;
        return mark;
    }
}
