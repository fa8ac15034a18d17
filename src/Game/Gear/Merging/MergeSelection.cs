using Velmoor.Game.Data;
using Velmoor.Game.Gear.Details;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Items;
using Velmoor.Game.Save;

namespace Velmoor.Game.Gear.Merging;

public enum SelectState
{
    SelectingMergeTarget = 0,
    SelectingFoodA = 1,
    SelectingFoodB = 2,
    AllSelected = 3,
}

/// <summary>The pieces that the player has picked for a merge, what may be picked next, and the merge itself.</summary>
public sealed class MergeSelection
{
    private readonly List<UniqueEquipmentSaveData> _staged = []; // the target, then its foods
    private List<UniqueEquipmentSaveData> _mergeables = [];
    private Dictionary<FoodKind, int> _usableFoods = [];
    private Dictionary<UniqueEquipmentSaveData, int> _previousDisplayOrder = [];

    public UniqueEquipmentSaveData? Target => _staged.ElementAtOrDefault(0);
    public UniqueEquipmentSaveData? FoodA => _staged.ElementAtOrDefault(1);
    public UniqueEquipmentSaveData? FoodB => _staged.ElementAtOrDefault(2);

    public SelectState State => Target is { } target && _staged.Count > MergeRule.Of(target.Tier).FoodCount
        ? SelectState.AllSelected
        : (SelectState)_staged.Count;

    /// <summary>A merge keeps the best level of all that goes into it.</summary>
    public int ResultLevel => _staged.Max(piece => piece.Level);

    /// <summary>Unstages everything, and reads the account anew.</summary>
    public void Clear()
    {
        _staged.Clear();
        _mergeables = SaveHandler.GetAll<UniqueEquipmentSaveData>().FindAll(piece => piece.Tier < GameValue.MaxUniqueEquipmentTier);
        _usableFoods = _mergeables.Where(IsUsableFood)
            .SelectMany(piece => new[] { FoodKind.Card(piece), FoodKind.AnyOfGroup(piece) }.Distinct())
            .CountBy(kind => kind).ToDictionary();
    }

    public bool IsStaged(UniqueEquipmentSaveData piece) => _staged.Contains(piece);

    public bool HasMergables => _mergeables.Exists(IsMergable);

    /// <summary>Whether enough other pieces could feed it.</summary>
    public bool IsMergable(UniqueEquipmentSaveData piece) =>
        piece.Tier < GameValue.MaxUniqueEquipmentTier && CountFoods(piece) >= MergeRule.Of(piece.Tier).FoodCount;

    /// <summary>How many other pieces could feed it.</summary>
    public int CountFoods(UniqueEquipmentSaveData piece)
    {
        var food = MergeRule.FoodOf(piece);
        var itself = IsUsableFood(piece) && food.Includes(piece) ? 1 : 0;
        return _usableFoods.GetValueOrDefault(food) - itself;
    }

    public bool MatchesFoodRequirement(UniqueEquipmentSaveData piece) =>
        Target is { } target && !piece.Favourited && MergeRule.FoodOf(target).Includes(piece);

    public bool IsSelectable(UniqueEquipmentSaveData piece) =>
        Target is null ? IsMergable(piece) : MatchesFoodRequirement(piece) && !piece.IsEquippedWeapon;

    /// <summary>All pieces with those first that can be merged; once there is a target, only it and its foods. Equals keep their places.</summary>
    public List<UniqueEquipmentSaveData> ListForDisplay()
    {
        var shown = _mergeables.Where(piece => Target is null || IsStaged(piece) || MatchesFoodRequirement(piece))
            .OrderByDescending(piece => Target is null && IsMergable(piece)).ThenByDescending(piece => piece.Tier).ThenBy(piece => piece.ID)
            .ThenBy(piece => _previousDisplayOrder.GetValueOrDefault(piece, int.MaxValue)).ThenBy(piece => piece.KEY, StringComparer.Ordinal)
            .ToList();
        _previousDisplayOrder = shown.Index().ToDictionary(entry => entry.Item, entry => entry.Index);
        return shown;
    }

    /// <summary>Makes a piece the target or the next food.</summary>
    /// <returns>The hint that tells why not; null when it is staged, or no more is needed.</returns>
    public string? Stage(UniqueEquipmentSaveData piece)
    {
        if (Target is null ? !IsMergable(piece) : !IsUsableFood(piece))
            return Target is null ? "NotEnoughCardToMerge" : FindFoodRefusal(piece);
        if (State != SelectState.AllSelected && !IsStaged(piece) && IsSelectable(piece))
            _staged.Add(piece);
        return null;
    }

    /// <summary>What was picked after it goes too.</summary>
    public void Unstage(UniqueEquipmentSaveData piece)
    {
        var at = _staged.IndexOf(piece);
        _staged.RemoveRange(at, _staged.Count - at);
    }

    /// <summary>The hint that tells why the staged foods can't be eaten, each for itself or all together; null when all is well.</summary>
    public string? FindRefusal()
    {
        var foods = _staged.Skip(1).ToList();
        return foods.Select(FindFoodRefusal).FirstOrDefault(hint => hint is not null)
            ?? (EquipmentActions.DisarmsHero(foods) ? "LastWeaponCantBeFood" : null);
    }

    /// <summary>
    /// Replaces the staged pieces by one of the next tier, with new rolls. All of it happens in one frame, so the account holds
    /// either the pieces or the result, worn where it belongs.
    /// </summary>
    public UniqueEquipmentSaveData Merge()
    {
        var (target, level, place) = (_staged[0], ResultLevel, FindPlace());
        _staged.ForEach(piece => piece.SetToUnEquip(UniqueEquipmentSaveData.AnyHero, invoke: true));
        _staged.ForEach(SaveHandler.Remove);

        var result = ItemSystem.GetNewUniqueEquipment(target.ID, target.Tier + 1);
        result.SetLevel(level, invoke: true);
        result.SetFavourited(target.Favourited);
        if (place is var (position, heroID))
            result.SetToEquip(position, heroID);
        foreach (var piece in _staged) // who feeds his piece to another hero's gets no claim to that
            EquipmentPresets.Replace(piece, result, piece == target || place is null ? UniqueEquipmentSaveData.AnyHero : place.Value.HeroID);
        Clear();
        return result;
    }

    /// <summary>A piece whose row is gone feeds nothing, its like included.</summary>
    internal static bool IsUsableFood(UniqueEquipmentSaveData piece) => piece.Row is not null && FindFoodRefusal(piece) is null;

    /// <summary>Where the result belongs: in the slot of the worn target, or else where the leader wears a food. Null in the bag.</summary>
    private (EquipmentPosition Position, int HeroID)? FindPlace() =>
        _staged.Find(piece => piece.IsWorn && (piece == Target || piece.FindWearer()?.ID == PartySaveData.LeaderID)) is { } worn
        && worn.FindWearer() is { } wearer
            ? (worn.EquipmentPosition, wearer.ID)
            : null;

    private static string? FindFoodRefusal(UniqueEquipmentSaveData piece) =>
        piece.Favourited ? "ItemFavourited" : piece.IsEquippedWeapon ? "EquippedWeaponCantBeFood" : null;
}
