using Velmoor.Game.Data;
using Velmoor.Game.Gear.Rows;

namespace Velmoor.Game.Shop.Rows;

/// <summary>The companion that the pass features in a month.</summary>
[Table("BattlePassMonthlyUniqueEquipmentData")]
public sealed class BattlePassMonthlyUniqueEquipmentData : IGameData, ICheckedRow
{
    /// <summary>The month, from 1 to 12.</summary>
    public int ID { get; init; }

    public string Key { get; init; } = "";
    public int UniqueEquipmentID { get; init; }

    public EquipmentData? GetUniqueEquipmentData() => GameDataManager.Instance.GetGameDataWithID<EquipmentData>(UniqueEquipmentID);

    public string? FindMistake() =>
        GetUniqueEquipmentData() is null ? $"UniqueEquipmentID: found {UniqueEquipmentID}, expected the ID of a row of EquipmentData" : null;
}
