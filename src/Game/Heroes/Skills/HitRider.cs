using Velmoor.Game.Attacks;

namespace Velmoor.Game.Heroes.Skills;

/// <summary>The rule of skills whose hits carry a status.</summary>
internal static class HitRider
{
    /// <summary>True for a hit of the skill's own attack that landed on somebody who still lives.</summary>
    /// <param name="trace">Hears why not. While it is null no text is built.</param>
    public static bool AppliesTo(
        AttackMessage hit, SkillControllerBase skill, string? attackKey, string abilityKey, Action<string>? trace = null)
    {
        if (hit.attacker != skill || hit.defender.OrNull() is not { } defender)
        {
            trace?.Invoke("Skip: attack message is null, attacker mismatch, or defender is null.");
            return false;
        }

        if (hit.isDodge || defender.IsDead)
        {
            trace?.Invoke($"Skip: isDodge={hit.isDodge}, defenderIsDead={defender.IsDead}.");
            return false;
        }

        if (skill.SkillData is null || hit.attackData is not { Key: var hitKey })
        {
            trace?.Invoke("Skip: SkillData or attackData is null.");
            return false;
        }

        trace?.Invoke($"Attack key check: message={hitKey}, expected={attackKey}.");
        if (hitKey != attackKey)
        {
            trace?.Invoke($"Skip: attackData key mismatch. message={hitKey}, expected={attackKey}.");
            return false;
        }

        var hasAbility = !string.IsNullOrWhiteSpace(abilityKey);
        if (!hasAbility)
            trace?.Invoke("Skip: abilityKey is empty.");
        return hasAbility;
    }

    /// <summary>At least one stack.</summary>
    public static void ApplyStatus(AttackMessage hit, string status, int stacks)
    {
        for (var i = 0; i < Math.Max(1, stacks); i++)
            hit.defender!.ApplyStatusEffect(status, hit.attacker, hit.defender, hit);
    }
}
