/*
 * Loads the rows that tie grants to skills, and hands those grants to the actor who has the skill.
 * Apply selects a skill's rows, validates them all and then creates one handle per row, collected
 * under a single handle that the controller holds. Disposing that one handle is how a failed
 * attempt is taken back. GetDescriptions uses the same selection to write the texts.
 */
using System.Diagnostics.CodeAnalysis;
using QV.Affixes;
using QV.GameActors;
using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Abilities.Tables;
using Velmoor.Game.Actors;
using Velmoor.Game.Data;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Rows;

namespace Velmoor.Game.Gear.Tables;

/// <summary>What skills give to their owner.</summary>
public static class SkillAffixTable
{
    public static IReadOnlyList<SkillAffixData> LoadOptional(GameDataManager store) =>
        store.LoadOptionalGameData<SkillAffixData>("SkillAffixData", rows =>
        {
            var ids = new HashSet<int>();
            var keys = new HashSet<string>();
            foreach (var row in rows)
            {
                // The blank tests come first, so a row without a key fails before its ID is
                // recorded.
                if (string.IsNullOrWhiteSpace(row.Key) || string.IsNullOrWhiteSpace(row.SkillDataKey) || !ids.Add(row.ID) || !keys.Add(row.Key))
                    throw new InvalidOperationException("SkillAffixData requires unique IDs/keys and a SkillDataKey.");
                Validate(row, store);
            }
        });

    /// <summary>
    /// Used both while loading and just before granting, so the store is passed in instead of being
    /// taken from the running manager.
    /// </summary>
    public static void Validate(SkillAffixData row, GameDataManager store)
    {
        if (store.GetGameDataWithKey<SkillData>(row.SkillDataKey) is null)
            Fail(row, "unknown skill");
        // Matched as exact text, so another case or a number is refused. Stats, abilities and
        // buffs are the three kinds a skill can give; SkillGrant ends in the default case.
        switch (row.AffixType)
        {
            case nameof(QvAffixType.StatGrant):
                if (!row.TryGetStatGrant(out _, out _))
                    Fail(row, "StatGrant requires ValueKey and an integer Value");
                row.GetCalculationType();
                break;
            case nameof(QvAffixType.AbilityGrant):
                if (!AbilityTable.HasDefinition(store, row.Value))
                    Fail(row, "unknown ability");
                break;
            case nameof(QvAffixType.BuffGrant):
                if (store.GetGameDataWithKey<KivBuffData>(row.Value) is null)
                    Fail(row, "unknown native buff");
                break;
            default:
                Fail(row, "unsupported AffixType " + row.AffixType);
                break;
        }
    }

    /// <summary>
    /// Ordered by ID, which is also the order in which Apply grants them. Before the data manager
    /// is ready the result is empty, and Apply then returns false.
    /// </summary>
    public static SkillAffixData[] Select(SkillData skill) => GameDataManager.IsInitialized
        ? [.. (GameDataManager.Instance.GetAllGameData<SkillAffixData>() ?? []).Where(row => row.SkillDataKey == skill.Key).OrderBy(row => row.ID)]
        : [];

    /// <summary>Grants all rows of a skill, or none of them.</summary>
    /// <returns>False for a skill without rows.</returns>
    public static bool Apply(SkillData skill, SkillControllerBase controller, GameActor owner)
    {
        var rows = Select(skill);
        if (rows.Length == 0)
            return false;
        // The whole set is checked before anything is granted, so a bad last row costs no undoing.
        foreach (var row in rows)
            Validate(row, GameDataManager.Instance);

        var all = new AffixHandle();
        // Registered before the first grant, so that code which runs during a grant and clears the
        // controller's handles can reach this one too.
        controller.Equipped_AffixHandles.Add(all);
        try
        {
            foreach (var row in rows)
            {
                all.Track(KivEquipmentAffixBindings.CreateHandle(row, controller, owner, controller));
                // A grant can set off other code that drops the skill or changes its owner. This
                // is tested after each row, so that no further rows are granted to an actor who no
                // longer has the skill.
                if (all.IsDisposed || controller.owner != owner)
                    throw new OperationCanceledException("Skill was unequipped while applying its grants.");
            }
        }
        catch
        {
            // Takes back what was tracked so far: if the third of three rows fails, the first two
            // are undone. The exception then goes on to the caller.
            all.Dispose();
            throw;
        }

        return true;
    }

    /// <param name="unit">The skill's own stats.</param>
    /// <param name="owner">Those of the hero who has it.</param>
    public static List<string> GetDescriptions(SkillData skill, CombatUnit? unit, CombatUnit? owner) =>
        [.. Select(skill).Where(row => !string.IsNullOrWhiteSpace(row.DescriptionKey)).Select(row => row.GetDescription(unit, owner))];

    /// <summary>
    /// The attribute lets the null analysis treat the lines after a call as unreachable.
    /// </summary>
    [DoesNotReturn]
    public static void Fail(SkillAffixData row, string reason) =>
        throw new InvalidOperationException($"SkillAffixData '{row.Key}': {reason}");
}
