using Velmoor.Game.CoreRunes.Records;
using Velmoor.Game.Gear;

namespace Velmoor.Game.CoreRunes.Transactions;

/// <summary>All that a transaction reads and changes of the account.</summary>
public interface ICoreRuneInventoryGateway
{
    long GetGold();

    int GetRawItemAmount(string rawItemKey);

    List<CoreRuneSaveData> GetAllRunes();

    void SpendGold(long amount);

    void AddGold(long amount);

    /// <summary>All of them, or none when one is short.</summary>
    void SpendRawItems(IReadOnlyDictionary<string, int> costs);

    void AddRawItem(string rawItemKey, int amount);

    void SaveRune(CoreRuneSaveData rune);

    void RemoveRune(CoreRuneSaveData rune);

    CoreRuneRemovalSnapshot CaptureRemovalSnapshot(CoreRuneSaveData rune);

    void RestoreRemovedRune(CoreRuneSaveData rune, CoreRuneRemovalSnapshot snapshot);
}

/// <summary>Where a rune was, so that it can be put back.</summary>
public sealed record CoreRuneRemovalSnapshot(EquipmentPosition EquipmentPosition, IReadOnlyList<int> EquippedHeroIds);
