using Velmoor.Engine.Sprites;
using Velmoor.Game.Data;
using Velmoor.Game.Gear.Details;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Gear.Rows;

namespace Velmoor.Game.Gear.Cards;

/// <summary>All that a card looks up about a piece. A grid keeps these, so that it scrolls without making anything.</summary>
/// <param name="Level">Empty where there are none.</param>
/// <param name="Rank">The step within its rarity in Roman numerals; empty on the first.</param>
/// <param name="NeedsReset">The tables have changed under it.</param>
/// <param name="FitsNobody">None of the player's heroes can hold it.</param>
public readonly record struct CardFace(
    UniqueEquipmentSaveData Piece, EquipmentData? Row, EquipmentGroup Group, Sprite? Icon, string Level, string Rank, bool NeedsReset,
    bool FitsNobody)
{
    public const string PREFIX_LEVEL = "Lv. ";

    public static CardFace Of(UniqueEquipmentSaveData piece)
    {
        var row = piece.Row;
        var group = row?.GetEquipmentGroup() ?? EquipmentGroup.None;
        return new CardFace(
            piece, row, group, row?.GetIcon(), EquipmentLevels.HasLevels(group) ? PREFIX_LEVEL + (piece.Level + 1) : "",
            GameValue.ConvertToRomanNumeral(GameValue.GetSubTier(piece.Tier)), piece.EquipmentBalancedUpdated().NeedsReset,
            row is not null && !EquipmentActions.FitsAnyHero(row));
    }

    /// <summary>The plain shape that stands for any piece of a group.</summary>
    public static Sprite? IconOf(EquipmentGroup group) => Icons.Find(group switch
    {
        EquipmentGroup.Pets => "Pet",
        EquipmentGroup.Mounts => "Mount",
        _ => group.ToString(),
    });
}
