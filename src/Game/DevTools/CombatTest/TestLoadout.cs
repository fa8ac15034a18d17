/*
 * Collects the equipment and skills for a test hero and later turns them into real pieces in his
 * save. The configure methods only edit the two lists, choosing a place for each new entry. The
 * apply methods read the lists, skip ids that IsKnown rejects, and create, level and equip the
 * rest. CharacterCombatTestBootstrap calls them while it seeds the save, after the hero is
 * unlocked and before the party is initialized.
 */
using Velmoor.Game.Data;
using Velmoor.Game.Gear;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Items;

namespace Velmoor.Game.DevTools.CombatTest;

/// <param name="Rank">1 to 5, from great to mythic; anything else is common.</param>
public sealed record CharacterCombatTestEquipmentEntry(int EquipmentId, string EquipmentKey, EquipmentPosition Position, int Rank = 0, int Level = 0);

/// <summary>
/// Values out of range are allowed here and corrected on use: a negative slot counts as 0, and the
/// level is clamped when the skill is applied.
/// </summary>
public sealed record CharacterCombatTestSkillEntry(int SkillId, string SkillKey, int SlotIndex, int Level = 0);

/// <summary>What the hero of a test scene wears and casts.</summary>
public sealed class TestLoadout
{
    public List<CharacterCombatTestEquipmentEntry> Items { get; init; } = [];
    public List<CharacterCombatTestSkillEntry> Skills { get; init; } = [];

    /// <summary>
    /// Ranks are not tiers: 1 to 3 map to themselves, but 4 gives 6 and 5 gives 10. Zero, negative
    /// and higher ranks give 0.
    /// </summary>
    public static int GetTierFromRank(int rank) => rank switch { 1 or 2 or 3 => rank, 4 => 6, 5 => 10, _ => 0 };

    public bool TryConfigureTestEquipment(EquipmentData row, out string message) =>
        TryConfigureTestEquipmentFromEditor(row.ID, row.Key, row.EquipmentGroup, out message);

    /// <summary>Adds a piece at the place that suits its group, instead of what was there.</summary>
    public bool TryConfigureTestEquipmentFromEditor(int equipmentId, string equipmentKey, string equipmentGroupRaw, out string message)
    {
        // An out parameter needs a value before any return, so the failure text goes in first and
        // success overwrites it.
        message = "CharacterCombatTestBootstrap configure failed: equipment id is invalid.";
        if (equipmentId < 1)
            return false;

        // Chosen while an old entry of the same id still holds its place. In a group with two
        // slots, a piece alone in the first moves to the second when it is configured again.
        var position = GetSuggestedEquipmentPositionFromGroup(equipmentGroupRaw);
        Items.RemoveAll(entry => entry.EquipmentId == equipmentId || entry.Position == position);
        // The new entry starts at rank 0 and level 0, whatever the removed one had.
        Items.Add(new(equipmentId, equipmentKey, position));
        message = $"Configured '{equipmentKey}' for CharacterTestScene slot '{position}'.";
        return true;
    }

    public bool TryConfigureTestSkillFromEditor(int skillId, string skillKey, out string message)
    {
        message = "CharacterCombatTestBootstrap configure failed: skill id is invalid.";
        if (skillId < 1)
            return false;

        // Here too the old entry still counts: a skill alone in slot 0 goes to slot 1 when it is
        // added again.
        var slot = GetSuggestedSkillSlotIndex();
        Skills.RemoveAll(entry => entry.SkillId == skillId);
        Skills.Add(new(skillId, skillKey, slot));
        message = $"Configured skill '{skillKey}' for CharacterTestScene slot '{slot}'.";
        return true;
    }

    /// <summary>The first free slot of the group, or else its first.</summary>
    public EquipmentPosition GetSuggestedEquipmentPositionFromGroup(string equipmentGroupRaw)
    {
        // The result is ignored on purpose: an unreadable name leaves the enum's zero value in
        // group, and the search goes on with that.
        _ = Enum.TryParse<EquipmentGroup>(equipmentGroupRaw, ignoreCase: true, out var group);
        var slots = EquipmentPositions.Slots.Where(slot => slot.GetEquipmentGroupForSlot() == group).ToList();
        // Bag is the answer only when the group has no slots at all.
        return slots.FirstOrDefault(slot => !Wears(slot), slots.FirstOrDefault(EquipmentPosition.Bag));
    }

    /// <summary>
    /// Count entries can fill at most Count of these Count + 1 numbers, so First finds one. Slots 0
    /// and 2 taken gives 1.
    /// </summary>
    public int GetSuggestedSkillSlotIndex() =>
        Enumerable.Range(0, Skills.Count + 1).Except(Skills.Select(entry => Math.Max(0, entry.SlotIndex))).First();

    internal void ApplyConfiguredEquipmentLoadout(int heroId)
    {
        foreach (var entry in Items.Where(entry => IsKnown<EquipmentData>(entry.EquipmentId, "equipment")))
        {
            var tier = GetTierFromRank(entry.Rank);
            var piece = ItemSystem.GetNewUniqueEquipment(entry.EquipmentId, tier, isNew: false);
            // The ceiling depends on the tier, so the rank is converted first: rank 4 is held to
            // the maximum of tier 6.
            piece.SetLevel(Math.Clamp(entry.Level, 0, UniqueEquipmentSaveData.GetMaxLevelForTier(tier)), invoke: false);
            piece.SetToEquip(entry.Position, heroId);
        }
    }

    /// <summary>
    /// If no entry is known and nothing else equips a skill, the bootstrap falls back to its
    /// starter skills.
    /// </summary>
    internal void ApplyConfiguredSkillLoadout(int heroId)
    {
        foreach (var entry in Skills.Where(entry => IsKnown<SkillData>(entry.SkillId, "skill")))
        {
            var skill = ItemSystem.GetNewSkill(entry.SkillId, 1, isNew: false);
            skill.Level = Math.Clamp(entry.Level, 0, SkillData.GetMaxLevel());
            skill.SetToEquip(heroId, Math.Max(0, entry.SlotIndex));
        }
    }

    private bool Wears(EquipmentPosition position) => Items.Exists(entry => entry.Position == position);

    private static bool IsKnown<T>(int id, string kind) where T : class, IGameData
    {
        // An id below 1 is passed over silently; only a positive id without a row is logged.
        if (id < 1)
            return false;
        if (GameDataManager.Instance.GetGameDataWithID<T>(id) is not null)
            return true;

        Log.Warning($"CharacterCombatTestBootstrap: configured {kind} id '{id}' was not found.");
        return false;
    }
}
