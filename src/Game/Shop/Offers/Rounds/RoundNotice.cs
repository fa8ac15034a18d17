using Velmoor.Engine.Sound;
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;
using Velmoor.Game.Missions.Views;
using Velmoor.Game.Shop.Offers.Views;
using Velmoor.Game.Shop.Rows;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Shop.Offers.Rounds;

/// <summary>The look that the news of tickets and rounds share: a picture in rays over a banner. A tap on the banner sends it away.</summary>
public sealed class RoundNotice : Component
{
    public required Image PassIcon { get; init; }
    public required Label Title { get; init; }
    public required Label Note { get; init; }
    public required Button CloseButton { get; init; }

    public void Show(IAPData product, string title, string note)
    {
        PassIcon.Sprite = Icons.Find(product.Key) ?? Sprite.None;
        (Title.Text, Note.Text) = (title, note);
        Land(PassIcon, fromScale: 1.5f, seconds: 0.3f);
        Audio.Play("interface/Reward");
    }

    internal static void Land(Image icon, float fromScale, float seconds)
    {
        icon.Transform.LocalScale = new Vector3(fromScale);
        icon.Transform.ScaleTo(Vector3.One, seconds).With(Ease.OutQuad).Unscaled();
    }

    internal static RoundNotice Add(SceneObject root)
    {
        Box.Of(root);
        var stage = root.AddChild("Stage", new Box()).Sized(0f, 0f).At(Spot.Center, 0f, 330f).Object;
        stage.AddChild("Glow", new Image { Sprite = Sprite.Glow, Color = Palette.Gold.WithAlpha(0.9f), CatchesPointer = false })
            .Sized(820f, 820f).At(Spot.Center);
        Showpiece.AddRays(stage, 820f, Palette.Gold.WithAlpha(0.6f));
        MissionSparks.Add(stage, playsAtOnce: true);
        var icon = Kit.Icon(stage, "Pass", null, 280f).At(Spot.Center, 0f, 60f);
        var plate = stage.AddChild("Plate", new Panel { Look = Palette.Toast }).Sized(600f, 110f).At(Spot.Center, 0f, -225f);
        var banner = stage.AddChild("Banner", new Panel { Look = Palette.Banner }).Sized(680f, 124f).At(Spot.Center, 0f, -145f);
        return stage.Add(new RoundNotice
        {
            PassIcon = icon,
            Title = Kit.Label(banner.Object, "Title", "", Letters.Title, Palette.Cream, outline: 5f).Filling(12f),
            Note = Kit.Label(plate.Object, "Note", "", Letters.Centered, Palette.Cream).Filling(new Margins(18f, 40f, 18f, 6f)),
            CloseButton = banner.Object.Add(new TapButton { TargetGraphic = banner }),
        });
    }
}
