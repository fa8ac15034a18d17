/*
 * Carries the effect of one hit from its victim to the actors around it. DamageByPercent and
 * SpreadStatus both let TryFindBystanders check the originating message and return a centre with
 * the actors near it, then play the visual once at that centre, and only then touch anybody. The
 * originating message supplies the attacker, the attack data and the grouping of combat messages.
 * Nothing is kept between calls.
 */
using System.Diagnostics.CodeAnalysis;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;

namespace Velmoor.Game.Abilities;

/// <summary>What a hit does to those who stand around its victim.</summary>
public static class AbilityAreaEffects
{
    private const float EffectSeconds = 3f;

    /// <summary>The splash is no attack: nobody dodges or blocks it, and it sets off nothing that waits for a hit.</summary>
    public static void DamageByPercent(AttackMessage? origin, int percent, float radius, Action<Vector3>? playFx = null)
    {
        if (percent < 1 || !TryFindBystanders(origin, radius, out var center, out var bystanders))
            return;

        playFx?.Invoke(center);
        foreach (var actor in bystanders)
        {
            // Asked again for each actor, because an earlier splash in this loop can change who is
            // still alive.
            if (!IsAlive(actor) || Attack.CreateAttackMessage(origin!.attacker, actor, origin.attackData, center, origin.bullet) is not { } splash)
                continue;

            splash.attackPoint = center;
            // The product is widened to long before it is divided, then rounded up, with 1 as the
            // least: 30 percent of 55 is 16.5 and becomes 17.
            splash.damage = Math.Max(1, (int)MathF.Ceiling((long)percent * origin.damage / 100f));
            splash.isCritical = false;
            splash.attackerPosition = origin.attackerPosition;
            splash.isDamageOverTime = origin.isDamageOverTime;
            splash.isCoreRuneProc = origin.isCoreRuneProc;
            splash.showDamageText = origin.showDamageText;
            splash.combatMessageGroupKey = GroupKeyOf(origin);
            splash.combatMessageChainId = origin.combatMessageChainId;
            actor.TakeDamage(splash);
        }
    }

    /// <summary>To the nearest first.</summary>
    public static void SpreadStatus(AttackMessage? origin, GameActor? owner, string key, int count, float radius, Action<Vector3>? playFx = null)
    {
        // With nobody around, not even the visual plays, whereas DamageByPercent plays it for an
        // empty list too.
        if (count < 1 || !TryFindBystanders(origin, radius, out var center, out var bystanders) || bystanders.Count == 0)
            return;

        playFx?.Invoke(center);
        // The sort takes in the whole list before the first status is applied, so a status that
        // moves somebody does not change the order. A count above the number of bystanders reaches
        // them all.
        foreach (var actor in bystanders.OrderBy(actor => Vector3.DistanceSquared(actor.Transform.Position, center)).Take(count))
            actor.ApplyStatusEffect(key, owner.OrNull() ?? origin!.attacker, actor, origin);
    }

    /// <summary>Plays an effect a metre above a point.</summary>
    public static void PlayFx(string? path, Vector3 point, float seconds = EffectSeconds)
    {
        if (!string.IsNullOrWhiteSpace(path) && AssetManager.LoadAsset<Template>(path) is { } template)
            PoolingSystem.PlayEffect(template, point + Vector3.UnitY, seconds);
    }

    internal static string? GroupKeyOf(AttackMessage? origin) => origin?.combatMessageGroupKey ?? origin?.attackData?.Key;
    internal static bool IsAlive(GameActor? actor) => actor.Exists() && !actor.IsDead;

    /// <summary>
    /// After true the list lacks the victim but may be empty. After false the centre is only a
    /// default and must not be used.
    /// </summary>
    private static bool TryFindBystanders(
        AttackMessage? origin, float radius, out Vector3 center, [NotNullWhen(true)] out List<GameActor>? bystanders)
    {
        (center, bystanders) = (default, null);
        if (radius <= 0f || origin is null || !origin.attacker.Exists() || !origin.defender.Exists())
            return false;

        center = origin.defender.Transform.Position;
        bystanders = Attack.SphereCastAttackHit(origin.attacker, center, radius);
        bystanders.Remove(origin.defender);
        return true;
    }
}
