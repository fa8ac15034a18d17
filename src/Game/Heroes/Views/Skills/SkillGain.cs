/*
 * Builds the line that compares a skill's special value and suffixed skill value at one level with
 * those at the next.
 */
using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Heroes.Views.Skills;

/// <summary>Says which numbers of a skill's description its next level changes.</summary>
internal static class SkillGain
{
    public static string Describe(SkillData skill, int level)
    {
        var (unit, hero) = (SkillData.GetSkillControllerDummyCombatUnit(skill), PartyManager.Instance?.LeaderHeroPlayer.OrNull()?.CombatUnit);
        // Pairs are compared as shown text: "10" and "5%" against "10" and "6%" leave only "5% →
        // 6%".
        var changes = ValuesAt(level).Zip(ValuesAt(level + 1)).Where(change => change.First != change.Second);
        return Translate.T("SkillView/NextLevel", string.Join(", ", changes.Select(change => $"{change.First} → {change.Second}")));

        string[] ValuesAt(int at) => [$"{skill.GetSpecialValue(at)}", $"{skill.GetSkillValue(at, unit, hero)}{skill.BaseValueSuffix}"];
    }
}
