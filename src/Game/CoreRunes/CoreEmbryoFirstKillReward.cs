using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Data.Columns;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Records;

namespace Velmoor.Game.CoreRunes;

/// <summary>The first wolf that falls in the second tier drops a core embryo for sure. It has a switch of its own, which is off.</summary>
public static class CoreEmbryoFirstKillReward
{
    [KeyOf(typeof(CharacterData))] public const string WolfCharacterKey = "Wolf";

    [field: ThreadStatic]
    public static bool IsEnabled { get; set; }

    /// <summary>When it has dropped, the caller stores the tier's record.</summary>
    public static bool TryDrop(int tier, string characterKey, LevelSaveData tierSave, Action spawnPickup)
    {
        if (tier != (int)ChapterDifficulty.Nightmare || characterKey != WolfCharacterKey || tierSave.FirstNightmareWolfCoreEmbryoDropped)
            return false;

        spawnPickup();
        tierSave.FirstNightmareWolfCoreEmbryoDropped = true;
        return true;
    }
}
