/*
 * Keeps the gear of a run's hero as plain values, so that a leaderboard entry can be shown again
 * later. Capture copies a worn piece and its affix rolls into the snapshots, with keys beside the
 * ids. On the way back, FitsItsSlot and ResolveEquipmentData check the stored values against the
 * game's own data, and BuildPreviewSaveData turns them into a record for display with its numbers
 * held in range.
 */
using Velmoor.Game.Data;
using Velmoor.Game.Gear;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Gear.Rows;

namespace Velmoor.Game.EndlessDungeon.Loadouts;

/// <summary>A piece that a run's hero wore.</summary>
public sealed class LeaderboardEquipmentSnapshot
{
    private const int UniqueRarity = 4;

    public int EquipmentId;
    public string EquipmentKey = "";
    public string EquipmentNameTerm = "";
    public int Level;
    public int Tier;
    public int Rarity;
    public EquipmentPosition EquipmentPosition;
    public List<LeaderboardAffixSnapshot?> Affixes = [];

    /// <summary>
    /// The range test comes first, so a slot number from outside these positions is refused before
    /// any group is looked up for it. After that the row's group must equal the slot's.
    /// </summary>
    public bool FitsItsSlot =>
        EquipmentPosition is EquipmentPosition.MainHand or (>= EquipmentPosition.Head and <= EquipmentPosition.Mount)
        && ResolveEquipmentData()?.GetEquipmentGroup() == EquipmentPosition.GetEquipmentGroupForSlot();

    public static LeaderboardEquipmentSnapshot Capture(UniqueEquipmentSaveData piece) => new()
    {
        EquipmentId = piece.ID,
        EquipmentKey = piece.Row?.Key ?? "",
        EquipmentNameTerm = piece.Row is { } row ? "Equipments/EquipmentName_" + row.Key : "",
        Level = piece.Level,
        Tier = piece.Tier,
        Rarity = piece.Rarity,
        EquipmentPosition = piece.EquipmentPosition,
        Affixes = [.. piece.SavedAffixes.Select(LeaderboardAffixSnapshot.Capture)],
    };

    /// <summary>
    /// The id is tried first, and the key only where the id finds no row.
    /// </summary>
    public EquipmentData? ResolveEquipmentData() =>
        GameDataManager.Instance.GetGameDataWithID<EquipmentData>(EquipmentId)
        ?? GameDataManager.Instance.GetGameDataWithKey<EquipmentData>(EquipmentKey);

    /// <summary>A record for cards and the detail view, never to be stored. It is held to what such a piece can be.</summary>
    public UniqueEquipmentSaveData BuildPreviewSaveData()
    {
        var row = ResolveEquipmentData();
        // The tier is clamped before the level, because the highest level allowed depends on it.
        var tier = Math.Clamp(Tier, 0, GameValue.MaxUniqueEquipmentTier);
        // Goes through the row's implicit affixes, not the stored ones, and takes the first stored
        // roll with the same key. Rolls with other keys and repeated rolls drop out, the row's
        // order holds, and a piece without a row ends up with no affixes.
        var known = (row?.GetImplicitAffixes() ?? []).Select(affix => Affixes.Find(rolled => rolled?.Key == affix.Key));
        return new UniqueEquipmentSaveData
        {
            KEY = $"LeaderboardPreview_{EquipmentId}_{EquipmentPosition}",
            amount = 1,
            ID = row?.ID ?? EquipmentId,
            EquipmentPosition = EquipmentPosition,
            Tier = tier,
            Level = Math.Clamp(Level, 0, UniqueEquipmentSaveData.GetMaxLevelForTier(tier)),
            Rarity = Rarity < 1 ? UniqueRarity : Rarity,
            SavedAffixes = [.. known.OfType<LeaderboardAffixSnapshot>().Select(affix => affix.ToAffixSave())],
        };
    }
}

/// <summary>One roll of such a piece.</summary>
public sealed class LeaderboardAffixSnapshot
{
    public string Key = "";
    public int RolledValue;
    public int Rarity;
    public bool IsLocked;
    public bool UsesPercentSupportCalculation;
    public AffixSaveType AffixSaveType;

    public static LeaderboardAffixSnapshot Capture(AffixSave affix) => new()
    {
        Key = affix.Key ?? "",
        RolledValue = affix.rolledValue,
        Rarity = affix.Rarity,
        IsLocked = affix.isLocked,
        UsesPercentSupportCalculation = affix.UsesPercentSupportCalculation,
        AffixSaveType = affix.AffixSaveType,
    };

    public AffixSave ToAffixSave() => new()
    {
        Key = Key,
        rolledValue = Math.Clamp(RolledValue, 0, 100),
        Rarity = Rarity,
        isLocked = IsLocked,
        UsesPercentSupportCalculation = UsesPercentSupportCalculation,
        AffixSaveType = AffixSaveType,
    };
}
