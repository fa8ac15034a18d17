using Velmoor.Game.Data;
using Velmoor.Game.Gear.Records;

namespace Velmoor.Game.Gear.Merging;

public enum FoodRequirement
{
    /// <summary>The same piece at the same tier.</summary>
    SameCard = 0,

    /// <summary>The same piece at the lowest tier of the rarity.</summary>
    SameCardNoSubTier = 1,

    /// <summary>Any piece of the group at the lowest tier of the rarity.</summary>
    SameTypeNoSubTier = 2,
}

/// <summary>What a piece must be fed to rise by one tier.</summary>
public readonly record struct MergeRule(FoodRequirement FoodRequirement, bool NeedFoodB)
{
    public int FoodCount => NeedFoodB ? 2 : 1;

    public static MergeRule Of(int targetTier) => targetTier switch
    {
        0 or 1 or 2 => new(FoodRequirement.SameCard, NeedFoodB: true),
        3 or 6 or 7 or 8 => new(FoodRequirement.SameTypeNoSubTier, NeedFoodB: false),
        4 => new(FoodRequirement.SameTypeNoSubTier, NeedFoodB: true),
        9 => new(FoodRequirement.SameCardNoSubTier, NeedFoodB: true),
        _ => new(FoodRequirement.SameCard, NeedFoodB: false),
    };

    public static FoodKind FoodOf(UniqueEquipmentSaveData target) => Of(target.Tier).FoodRequirement switch
    {
        FoodRequirement.SameCard => FoodKind.Card(target),
        FoodRequirement.SameCardNoSubTier => FoodKind.Card(target) with { Tier = GameValue.GetBaseRarityTier(target.Tier) },
        _ => FoodKind.AnyOfGroup(target) with { Tier = GameValue.GetBaseRarityTier(target.Tier) },
    };
}

/// <summary>Pieces of one tier, and either of one row or of one group.</summary>
public readonly record struct FoodKind(int? ID, string? Group, int Tier)
{
    public static FoodKind Card(UniqueEquipmentSaveData piece) => new(piece.ID, null, piece.Tier);

    /// <summary>A piece without a row belongs to no group.</summary>
    public static FoodKind AnyOfGroup(UniqueEquipmentSaveData piece) =>
        piece.Row is { } row ? new(null, row.EquipmentGroup, piece.Tier) : Card(piece);

    public bool Includes(UniqueEquipmentSaveData piece) => this == (ID is null ? AnyOfGroup(piece) : Card(piece));
}
