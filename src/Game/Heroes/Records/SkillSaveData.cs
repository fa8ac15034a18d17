using Velmoor.Game.Save;

namespace Velmoor.Game.Heroes.Records;

/// <summary>A skill that the player owns.</summary>
[SavedIn("SkillSaves")]
public sealed class SkillSaveData : ISaveDataInstance
{
    /// <summary>The skill's row.</summary>
    public int ID;

    public int Level;

    public string KEY { get; set; } = "";
}
