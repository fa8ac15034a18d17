using Velmoor.Game.Attacks;

namespace Velmoor.Game.Heroes.Skills;

/// <summary>The rule of skills whose hits carry a status.</summary>
internal static class HitRider
{
    /// <summary>Null for a hit of the skill's own attack that landed on somebody who still lives.</summary>
    public static string? FindReasonToSkip(AttackMessage hit, SkillControllerBase skill, string? attackKey, string abilityKey)
    {
        if (hit.attacker != skill || hit.defender.OrNull() is not { } defender)
            return "Skip: attack message is null, attacker mismatch, or defender is null.";
        if (hit.isDodge || defender.IsDead)
            return $"Skip: isDodge={hit.isDodge}, defenderIsDead={defender.IsDead}.";
        if (skill.SkillData is null || hit.attackData is null)
            return "Skip: SkillData or attackData is null.";
        if (hit.attackData.Key != attackKey)
            return $"Skip: attackData key mismatch. message={hit.attackData.Key}, expected={attackKey}.";
        return string.IsNullOrWhiteSpace(abilityKey) ? "Skip: abilityKey is empty." : null;
    }

    /// <summary>At least one stack.</summary>
    public static void ApplyStatus(AttackMessage hit, string status, int stacks)
    {
        for (var i = 0; i < Math.Max(1, stacks); i++)
            hit.defender!.ApplyStatusEffect(status, hit.attacker, hit.defender, hit);
    }
}
