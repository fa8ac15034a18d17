using Velmoor.Game.Save;

namespace Velmoor.Game.Levels.Records;

/// <summary>Chests of one boss that the player has won and not opened. Its KEY is the row of their reward.</summary>
[SavedIn("VictoryChests")]
public sealed class VictoryChestSaveData : ISaveDataInstance
{
    public int Unopened;

    public string KEY { get; set; } = "";

    public static void ChangeUnopened(string rewardKey, int change)
    {
        var record = SaveHandler.GetWithKey<VictoryChestSaveData>(rewardKey) ?? new VictoryChestSaveData { KEY = rewardKey };
        record.Unopened = Math.Max(0, record.Unopened + change);
        SaveHandler.Set(record);
    }
}
