using Velmoor.Game.CoreRunes.Catalog;
using Velmoor.Game.CoreRunes.Records;
using Velmoor.Game.Gear;

namespace Velmoor.Game.CoreRunes.Transactions;

/// <summary>Why an order cannot be carried out, whatever the player can pay; null when it can. Screens know some by their words.</summary>
internal static class Refusals
{
    public static Exception? OfFamily(CoreRuneFamily family) => CoreRuneContentCatalog.IsFamilyAvailableForAcquisition(family)
        ? null
        : new InvalidOperationException($"{family} core runes are temporarily unavailable.");

    public static Exception? OfCraft(CoreRuneFamily family, int coreEmbryoAmount, int familyEmbryoAmount)
    {
        if (coreEmbryoAmount < 1)
            return new ArgumentOutOfRangeException(nameof(coreEmbryoAmount), "Core Embryo amount must be at least one.");
        if (familyEmbryoAmount < 0 || familyEmbryoAmount > coreEmbryoAmount)
        {
            return new ArgumentOutOfRangeException(
                nameof(familyEmbryoAmount), "Family Core Embryo amount must be between zero and the Core Embryo amount.");
        }

        if (family == CoreRuneFamily.None && familyEmbryoAmount != 0)
            return new ArgumentException("A concrete family is required when Family Core Embryos are inserted.", nameof(family));
        if (family != CoreRuneFamily.None && familyEmbryoAmount == 0)
            return new ArgumentOutOfRangeException(nameof(familyEmbryoAmount), "A family craft must insert at least one Family Core Embryo.");
        return OfFamily(family);
    }

    public static Exception? OfMerge(IReadOnlyList<CoreRuneSaveData> runes, List<CoreRuneSaveData> owned)
    {
        if (runes.Count != 3)
            return new ArgumentException("Core rune merging requires exactly three runes.", nameof(runes));

        foreach (var (index, rune) in runes.Index())
        {
            if (rune.TryGetInvariantViolation(out var reason))
                return new InvalidOperationException(reason);
            if (!IsAmong(owned, rune))
                return new InvalidOperationException("Only owned core runes can be merged.");
            if (IsAmong(runes.Take(index), rune))
                return new ArgumentException("A core rune cannot fill more than one merge slot.", nameof(runes));
            if (FindMergeMismatch(rune, runes[0]) is { } mismatch)
                return new InvalidOperationException(mismatch);
        }

        return null;
    }

    public static Exception? OfSalvage(IReadOnlyList<CoreRuneSaveData> runes, List<CoreRuneSaveData> owned)
    {
        if (runes.Count == 0)
            return new ArgumentException("At least one core rune must be selected.", nameof(runes));

        foreach (var (index, rune) in runes.Index())
        {
            if (rune.TryGetInvariantViolation(out var reason))
                return new InvalidOperationException(reason);
            if (rune.Favourited)
                return new InvalidOperationException("Favourited core runes cannot be salvaged.");
            if (IsAmong(runes.Take(index), rune))
                return new ArgumentException(DescribeDuplicate(rune), nameof(runes));
            if (!IsAmong(owned, rune))
                return new InvalidOperationException("Only owned core runes can be salvaged.");
        }

        return null;
    }

    /// <summary>Storing a rune that has left the account would bring it back.</summary>
    public static Exception? OfReforge(CoreRuneSaveData rune, List<CoreRuneSaveData> owned) =>
        IsAmong(owned, rune) ? null : new InvalidOperationException("Only owned core runes can be reforged.");

    private static string DescribeDuplicate(CoreRuneSaveData rune) =>
        rune.KEY == "" ? "Duplicate core rune selection." : $"Duplicate core rune selection '{rune.KEY}'.";

    private static string? FindMergeMismatch(CoreRuneSaveData rune, CoreRuneSaveData target) => rune switch
    {
        { EquipmentPosition: not EquipmentPosition.Bag } when rune != target => "Only the first core rune can be equipped during merging.",
        { Favourited: true } when rune != target => "Merge material core runes cannot be favourited.",
        _ when !rune.CanIncreaseRarity() => "Legendary core runes cannot be merged further.",
        _ when rune.GetRarity() != target.GetRarity() => "All three core runes must have the same rarity.",
        _ when rune.Family != target.Family => "All three core runes must belong to the same family.",
        _ => null,
    };

    private static bool IsAmong(IEnumerable<CoreRuneSaveData> runes, CoreRuneSaveData rune) =>
        runes.Any(other => other == rune || (!string.IsNullOrWhiteSpace(rune.KEY) && other.KEY == rune.KEY));
}
