using Velmoor.Engine.Input;
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Text;
using Velmoor.Engine.Ui;

namespace Velmoor.Game.Ui.Widgets;

/// <summary>An item, skill or hero: icon, rarity, stars, a line at the foot, a dot when it is new.</summary>
public sealed class Card : TapButton
{
    private static readonly Color ChosenColor = Color.Hex(0xFFF3B0);

    private object? _pressed;

    public required Panel Panel { get; set; }
    public required Image Icon { get; set; }
    public required Label Foot { get; set; }
    public required Label Stars { get; set; }
    public required SceneObject New { get; set; }
    public required SceneObject Mark { get; set; }

    /// <summary>What it shows. If that changes under the finger, the press was meant for what has gone.</summary>
    public object? Item { get; set; }

    /// <summary>Which of a list it shows.</summary>
    public int Place { get; set; }

    public bool IsChosen { get => Mark.Active; set => Mark.Active = value; }

    /// <param name="rarity">0 is common.</param>
    public void Show(Sprite? icon, int rarity, string foot = "", int stars = 0, bool isNew = false)
    {
        Panel.Look = Palette.Cards[Math.Clamp(rarity, 0, Palette.Cards.Count - 1)];
        Icon.Sprite = icon ?? Sprite.None;
        Foot.Text = foot;
        Stars.Text = string.Concat(Enumerable.Repeat("<sprite name=\"GoldStar\">", stars));
        New.Active = isNew;
    }

    public void ShowEmpty()
    {
        Item = null;
        Panel.Look = Palette.EmptyCard;
        Icon.Sprite = Sprite.None;
        New.Active = false;
        Foot.Text = Stars.Text = "";
    }

    protected override void OnPointerDown(PointerEvent pointer)
    {
        _pressed = Item;
        base.OnPointerDown(pointer);
    }

    protected override void OnPointerClick(PointerEvent pointer)
    {
        if (Equals(Item, _pressed))
            base.OnPointerClick(pointer);
    }

    internal static Card Add(SceneObject parent, string name, float side = 150f)
    {
        var panel = parent.AddChild(name, new Panel { Look = Palette.EmptyCard }).Sized(side, side);
        var thing = panel.Object;
        var frame = new Image { Sprite = new PanelSprite(33f, Line: 7.5f), Color = ChosenColor, CatchesPointer = false };
        var icon = new Image { KeepsAspect = true, CatchesPointer = false, Shadow = Palette.IconShadow };
        var card = new Card
        {
            Panel = panel,
            TargetGraphic = panel,
            Mark = thing.AddChild("Mark", frame).Filling(-6f).Object,
            Icon = thing.AddChild("Icon", icon).Between(0.13f, 0.2f, 0.87f, 0.9f),
            Foot = Kit.Label(thing, "Foot", "", Letters.Caption with { Size = 29f, Wrap = false }, Color.White, outline: 3f)
                .Between(0f, 0f, 1f, 0.32f, new Margins(6f, 0f, 6f, 4f)),
            Stars = Kit.Label(thing, "Stars", "", Letters.Small with { Size = 22f, MinSize = 0f }, Color.White)
                .Between(0f, 0.78f, 1f, 1f, new Margins(9f, 4f, 9f, 0f)),
            New = Badge.Add(thing, "New"),
        };
        (card.Mark.Active, card.New.Active) = (false, false);
        return thing.Add(card);
    }
}
