using Velmoor.Engine.Text;
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;
using Velmoor.Game.Data;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Items.Cards;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Items.RewardViews;

/// <summary>The card of something that was granted, with its name below.</summary>
public sealed class GetItemCard : Component
{
    public required Card Card { get; set; }
    public required Label NameText { get; set; }

    /// <summary>The step within the rarity, for epic and legendary pieces.</summary>
    public required Label RankText { get; set; }

    public GameItem? GameItem { get; private set; }
    public ItemLook Look { get; private set; }

    public void Bind(GameItem item)
    {
        (GameItem, Look) = (item, ItemLook.Of(item));
        Card.Show(Look.Icon, Look.Rarity);
        SetAmountText(item.amount);
        SetNameText(Look.Name);
        RankText.Text = item is UniqueEquipmentSaveData piece ? GameValue.ConvertToRomanNumeral(GameValue.GetSubTier(piece.Tier)) : "";
    }

    public void SetNameText(string text) => NameText.Text = text;

    public void SetAmountText(long amount) => Card.Foot.Text = ItemCardReference.Times(amount);

    public void ShowAmountInNamePosition() => (NameText.Text, Card.Foot.Text) = (Card.Foot.Text, "");

    /// <summary>Flips into sight.</summary>
    internal void TurnIn(float seconds, Ease ease, float delay = 0f)
    {
        Transform.LocalScale = Vector3.Zero;
        Tween.Value(new Vector3(0.2f, 0.9f, 1f), Vector3.One, seconds, scale => Transform.LocalScale = scale).With(ease).After(delay)
            .Unscaled().On(this);
    }

    /// <param name="isOnPaper">Its name is brown; else light, for a dark ground.</param>
    public static GetItemCard Add(SceneObject parent, float side = 150f, bool isOnPaper = false)
    {
        var column = parent.AddChild("Reward", new ColumnLayout { Spacing = 9f, Alignment = Spot.Top }).Object;
        column.Add(new CanvasGroup { BlocksPointer = false });
        var card = Card.Add(column, "Card", side);
        var digits = Letters.Caption with { Size = MathF.Max(29f, side * 0.18f), Wrap = false };
        card.Foot.Style = digits;
        var rank = Kit.Label(card.Object, "Rank", "", digits with { Align = TextAlign.Left }, Palette.Gold, outline: 3f)
            .Between(0.09f, 0.7f, 0.6f, 0.97f);
        var name = Kit.Label(column, "Name", "", Letters.Small with { Align = TextAlign.Center }, isOnPaper ? Palette.Ink : Palette.Cream);
        return column.Add(new GetItemCard { Card = card, NameText = name, RankText = rank });
    }
}
