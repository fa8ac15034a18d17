using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;
using Velmoor.Game.Data;
using Velmoor.Game.Gear.Cards;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Gear.Details;

/// <summary>The top of the detail view: the piece's card, its rarity, kind and level, and two switches.</summary>
public sealed class EquipmentHeader : Component
{
    public required UniqueEquipmentCardBase Card { get; init; }
    public required Label ItemTierText { get; init; }
    public required Label EquipmentTypeText { get; init; }
    public required Label LevelText { get; init; }
    public required SceneObject FitsNobodyNote { get; init; }
    public required KitButton FavouriteButton { get; init; }
    public required KitButton DetailsToggleButton { get; init; }

    public void Show(in CardFace face, int heroID, bool isPreview, bool withDetails)
    {
        var piece = face.Piece;
        Card.Bind(face with { Level = "" }, heroID);
        ItemTierText.Text = GameValue.GetRarityTextFromTier(piece.Tier);
        ItemTierText.Color = EquipmentColorManager.GetUISetting(piece.Tier).NameTextColor;
        EquipmentTypeText.Text = face is { NeedsReset: false, Row: { } row } ? EquipmentTexts.GetTypeLine(piece, row) : "";
        FitsNobodyNote.Active = face.FitsNobody;
        LevelText.Text = EquipmentLevels.HasLevels(face.Group) ? EquipmentTexts.GetLevelLine(piece) : "";

        FavouriteButton.Object.Active = !isPreview;
        var heart = FavouriteButton.Object.GetInChildren<Image>();
        (heart.Sprite, heart.Color) = piece.Favourited ? ("Health", EquipmentCardBase.FavouriteColor) : ("HeartEmpty", Palette.FadedInk);
        DetailsToggleButton.Object.Active = !isPreview && !face.NeedsReset && EquipmentTexts.HasDetails(piece);
        DetailsToggleButton.Panel.Look = Palette.Of(withDetails ? Meaning.Go : Meaning.Plain);
    }

    public void PlayHammerVFX()
    {
        Template.Named(nameof(UpgradeHammer)).Instantiate(Card.Object);
        Tween.CompleteAll(Card.Transform);
        Card.Transform.PunchScale(new Vector3(0.12f, -0.12f, 0f), 0.3f, swings: 6).After(0.1f).Unscaled();
    }

    internal static EquipmentHeader Add(Pane parent)
    {
        var row = parent.Row("Header", spacing: 27f);
        var card = row.Card("Card", side: 216f);
        card.Enabled = false;
        card.Icon.Between(0.12f, 0.12f, 0.88f, 0.88f);
        var lines = row.Column("Lines", spacing: 3f, Spot.Left).Fill();
        var switches = row.Column("Switches");
        row.Box.FlexibleHeight = 0f;
        return row.Object.Add(new EquipmentHeader
        {
            Card = card.Object.Add(new UniqueEquipmentCardBase(card)),
            ItemTierText = lines.Text("", "Tier", Letters.Heading with { Size = 52f }),
            EquipmentTypeText = lines.Text("", "Type", color: Palette.FadedInk),
            LevelText = lines.Heading("", "Level"),
            FitsNobodyNote = lines.Text("EquipmentView_FitsNobody", "FitsNobody", Letters.Small, TextColors.Missing.GetColorFromHex()).Object,
            FavouriteButton = switches.Button("Favourite", "", Meaning.Plain, "HeartEmpty").Sized(102f, 102f),
            DetailsToggleButton = switches.Button("Details", "", Meaning.Plain, "Info").Sized(102f, 102f),
        });
    }
}
