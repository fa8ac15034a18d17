using Velmoor.Game.Save;

namespace Velmoor.Game.Analytics;

/// <summary>How often the account has sent one event. Its KEY is the event's name.</summary>
[SavedIn("GARecords")]
public sealed class GARecordSaveData : ISaveDataInstance
{
    public int triggerTimes;

    public string KEY { get; set; } = "";
}
