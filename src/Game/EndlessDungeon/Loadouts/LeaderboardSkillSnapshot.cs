/*
 * Holds one equipped skill of a run's hero as ids, keys and numbers. Capture fills it from the
 * save and the skill's row, and ResolveSkillData leads back to a row, by id first and then by key.
 */
using Velmoor.Game.Data;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Rows;

namespace Velmoor.Game.EndlessDungeon.Loadouts;

/// <summary>A skill in one of the slots of a run's hero.</summary>
public sealed class LeaderboardSkillSnapshot
{
    public int SkillId;
    public string SkillKey = "";
    public string SkillNameTerm = "";
    public int Level;
    public int SlotIndex;

    public static LeaderboardSkillSnapshot Capture(EquippedSkillSaveData equipped)
    {
        // The row may be missing, which leaves key and name term empty. The level comes from the
        // player's own skill record, not from the slot, and is 0 without one.
        var row = GameDataManager.Instance.GetGameDataWithID<SkillData>(equipped.SkillID);
        return new LeaderboardSkillSnapshot
        {
            SkillId = equipped.SkillID,
            SkillKey = row?.Key ?? "",
            SkillNameTerm = row is null ? "" : $"Skills/{row.Key}_Name",
            Level = SkillSaveData.Find(equipped.SkillID)?.Level ?? 0,
            SlotIndex = Math.Max(0, equipped.SlotIndex),
        };
    }

    public SkillData? ResolveSkillData() =>
        GameDataManager.Instance.GetGameDataWithID<SkillData>(SkillId) ?? GameDataManager.Instance.GetGameDataWithKey<SkillData>(SkillKey);
}
