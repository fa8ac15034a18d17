using Velmoor.Game.Missions.Records;
using Velmoor.Game.Save;

namespace Velmoor.Game.Heroes.Records;

/// <summary>Which of a hero's eight skill slots are open, in which order screens show them, and which one a skill takes.</summary>
public static class SkillSlots
{
    // The first slots open with the player level, the others with a main mission.
    private static readonly int[] SkillSlotPlayerLevelUnlockLevels = [5];
    private static readonly int[] SkillSlotMainMissionUnlockIndices = [0, 0, 5, 50, 100, 200, 300];

    public static int MaxSkillSlotCount => SkillSlotPlayerLevelUnlockLevels.Length + SkillSlotMainMissionUnlockIndices.Length;

    private static int MainMissionId => Math.Max(0, MainMissionSaveData.CurrentMissionId);

    public static bool IsLevelBasedSkillSlot(int slotIndex) => slotIndex >= 0 && slotIndex < SkillSlotPlayerLevelUnlockLevels.Length;

    public static bool IsMissionBonusSkillSlot(int slotIndex) =>
        slotIndex >= SkillSlotPlayerLevelUnlockLevels.Length && slotIndex < MaxSkillSlotCount;

    /// <summary>-1 for a slot that no level opens.</summary>
    public static int GetSkillSlotUnlockPlayerLevel(int slotIndex) =>
        IsLevelBasedSkillSlot(slotIndex) ? SkillSlotPlayerLevelUnlockLevels[slotIndex] : -1;

    /// <summary>-1 for a slot that no mission opens.</summary>
    public static int GetSkillSlotUnlockQuestNumber(int slotIndex) =>
        IsMissionBonusSkillSlot(slotIndex) ? SkillSlotMainMissionUnlockIndices[slotIndex - SkillSlotPlayerLevelUnlockLevels.Length] : -1;

    public static bool IsSkillSlotUnlocked(int slotIndex) => IsSkillSlotUnlocked(slotIndex, PartySaveData.PlayerLevel, MainMissionId);

    public static bool IsSkillSlotUnlocked(int slotIndex, int playerLevel, int currentMainMissionId) => IsLevelBasedSkillSlot(slotIndex)
        ? playerLevel >= GetSkillSlotUnlockPlayerLevel(slotIndex)
        : IsMissionBonusSkillSlot(slotIndex) && currentMainMissionId >= GetSkillSlotUnlockQuestNumber(slotIndex);

    public static int GetUnlockedSkillSlotCount() => GetUnlockedSkillSlotCount(PartySaveData.PlayerLevel, MainMissionId);

    public static int GetUnlockedSkillSlotCount(int playerLevel, int currentMainMissionId) => Unlocked(playerLevel, currentMainMissionId).Count();

    public static List<int> GetSkillSlotDisplayOrder(IReadOnlyList<EquippedSkillSaveData>? equippedSkills = null) =>
        GetSkillSlotDisplayOrder(PartySaveData.PlayerLevel, MainMissionId, equippedSkills);

    /// <summary>Open slots that hold a skill, then the other open ones, then the locked ones.</summary>
    public static List<int> GetSkillSlotDisplayOrder(
        int playerLevel, int currentMainMissionId, IReadOnlyList<EquippedSkillSaveData>? equippedSkills = null)
    {
        var unlocked = Unlocked(playerLevel, currentMainMissionId).ToList();
        var occupied = unlocked.Where(slot => equippedSkills?.Any(entry => entry.SlotIndex == slot && entry.SkillID > 0) == true);
        return [.. occupied.Union(unlocked).Union(Enumerable.Range(0, MaxSkillSlotCount))];
    }

    /// <summary>The leader's lowest open slot that is empty, or -1.</summary>
    public static int GetFreeSlotIndex()
    {
        var leader = HeroSaveData.GetHeroSaveData(PartySaveData.LeaderID);
        return Unlocked(PartySaveData.PlayerLevel, MainMissionId).FirstOrDefault(slot => !ContainsSlotIndex(leader?.EquippedSkills, slot), -1);
    }

    /// <summary>Whether the leader has an empty slot, and the player a skill for it that his weapon can cast.</summary>
    public static bool HasSkillForFreeSlot() =>
        GetFreeSlotIndex() >= 0 && HeroSaveData.Find(PartySaveData.LeaderID) is { } leader && leader.FindWeapon()?.Row is { } weapon
        && SaveHandler.GetAll<SkillSaveData>().Exists(skill =>
            skill.Row?.EquipmentTypeCanCastThisSkill(weapon) == true && !leader.EquippedSkills.Exists(entry => entry.SkillID == skill.ID));

    public static int ResolveEquippedSkillSlotIndex(IReadOnlyList<EquippedSkillSaveData> equippedSkills, int requestedSlotIndex) =>
        ResolveEquippedSkillSlotIndex(equippedSkills, requestedSlotIndex, PartySaveData.PlayerLevel, MainMissionId);

    /// <summary>The requested slot if it is open and empty, else the lowest that is, else the requested one after all.</summary>
    public static int ResolveEquippedSkillSlotIndex(
        IReadOnlyList<EquippedSkillSaveData> equippedSkills, int requestedSlotIndex, int playerLevel, int currentMainMissionId)
    {
        var free = Unlocked(playerLevel, currentMainMissionId).Where(slot => !ContainsSlotIndex(equippedSkills, slot)).ToList();
        return free.Count == 0 || free.Contains(requestedSlotIndex) ? requestedSlotIndex : free[0];
    }

    public static bool ContainsSlotIndex(IReadOnlyList<EquippedSkillSaveData>? equippedSkills, int slotIndex) =>
        equippedSkills?.Any(entry => entry.SlotIndex == slotIndex) == true;

    private static IEnumerable<int> Unlocked(int playerLevel, int mainMissionId) =>
        Enumerable.Range(0, MaxSkillSlotCount).Where(slot => IsSkillSlotUnlocked(slot, playerLevel, mainMissionId));
}
