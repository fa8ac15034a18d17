using Velmoor.Engine.Sprites;
using Velmoor.Engine.Text;
using Velmoor.Engine.Ui;
using Velmoor.Game.Shop.Shows;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Shop.Views;

/// <summary>What the shop's cards have in common.</summary>
internal static class ShopKit
{
    public static readonly TextStyle Name = Letters.Centered with { Weight = 900 };
    public static readonly TextStyle Note = Letters.Small with { Align = TextAlign.Center };

    /// <summary>A section with a heading. Its object is the parent of what is returned.</summary>
    public static Pane Section(this Pane page, string name, string title, string requiredArea = "")
    {
        var section = page.Column($"ShopMenu ({name})");
        var body = section.Column("Body");
        body.Ribbon(title);
        section.Object.Add(new ShopMenuController { Body = body.Object, RequiredAreaKey = requiredArea });
        return body;
    }

    public static void Ribbon(this Pane parent, string title)
    {
        var ribbon = parent.Object.AddChild("Ribbon", new Panel { Look = Palette.Banner with { Radius = 24f, EdgeWidth = 4f, HasShadow = false } });
        ribbon.Sized(height: 66f).Flexible(width: 1f);
        Kit.Label(ribbon.Object, "Title", title, Letters.Caption with { Size = 38f }, Palette.Cream, outline: 3.5f);
    }

    /// <summary>A picture in a halo, on the colour of a rarity. Without a width it is as wide as its card.</summary>
    public static Image Showcase(this Pane card, Sprite? icon, int rarity, float height, float? width = null)
    {
        var look = Palette.Cards[rarity] with { HasShadow = false, Rays = 0.22f };
        var tile = card.Object.AddChild("Showcase", new Panel { Look = look, CatchesPointer = false }).Sized(width, height);
        if (width is null)
            tile.Flexible(width: 1f);
        return Kit.Icon(tile.Object, "ShopItem_Image", icon, height * 0.8f);
    }

    /// <summary>A small button at the corner of a showcase that tells more.</summary>
    public static void AddInfoButton(this Image picture, Action tell) => InfoButton(picture.Object.Parent!, tell).At(Spot.TopRight, -9f, -9f);

    public static KitButton InfoButton(SceneObject parent, Action tell)
    {
        var button = Kit.Button(parent, "InfoButton", "", Meaning.Plain, "Info").Sized(84f, 87f);
        button.OnClick.Add(tell);
        return button;
    }

    /// <summary>A button that pays as often as a timer allows, and otherwise says how long that will take.</summary>
    public static RewardVideoHandlerWithSaveTimer FreeButton(this Pane card, string timerKey, bool needsShow = true)
    {
        var button = card.Button("Free", "ShopRelated/ShopView_Free", Meaning.Go, needsShow ? "Ad" : "Gift");
        var wait = card.Button("Wait", "0s", Meaning.Plain, "TimerIcon");
        wait.Caption?.Style = wait.Caption.Style with { Wrap = false, MinSize = Letters.Small.Size };
        var handler = card.Object.Add(new RewardVideoHandlerWithSaveTimer
        {
            KEY = timerKey,
            NeedsShow = needsShow,
            PurchaseButton = button,
            NotificationDot = Badge.Add(button.Object),
            DefaultPurchaseOption = button.Object,
            AlternatePurchaseOption = wait.Object,
            TimerText = wait.Caption,
        });
        button.OnClick.Wire(handler.PlayRewardedVideo);
        wait.OnClick.Wire(handler.PlayRewardedVideo); // which says why not
        handler.OnVideoFailed.Add(TellShowFailed);
        return handler;
    }

    /// <summary>An arrow on the left or right edge of a card.</summary>
    public static KitButton PagingButton(this SceneObject parent, bool isNext) => Kit
        .Button(parent, isNext ? "Next" : "Previous", "", Meaning.Plain, isNext ? "ArrowRight" : "ArrowLeft")
        .Sized(96f, 78f).At(isNext ? Spot.TopRight : Spot.TopLeft, 0f, 4f);

    public static void TellShowFailed() => HintViewManager.PlayMessage("Ad failed");
}
