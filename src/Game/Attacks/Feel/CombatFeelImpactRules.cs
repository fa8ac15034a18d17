using Velmoor.Game.Actors;

namespace Velmoor.Game.Attacks.Feel;

/// <summary>How hard a hit is felt: in the body, in the camera and in time. Durations are real seconds.</summary>
/// <param name="Tier">0 nothing, 1 damage over time, 2 to 4 ever harder hits, 5 critical, 6 a kill, 7 the hero is hit.</param>
/// <param name="Priority">It waits only for other impacts with priority, and not as long.</param>
public readonly record struct CombatFeelImpactProfile(
    int Tier, float BodyIntensity, float CameraStrength, float CameraDuration, float HitStopDuration, bool AllowGlobalFeedback, bool Priority);

/// <summary>Weighs a hit by its kind, and by the share of the receiver's health that it takes.</summary>
public static class CombatFeelImpactRules
{
    public static CombatFeelImpactProfile Resolve(
        int damage, int maximumHealth, bool isDamageOverTime, bool isCritical, bool isCrushingBlow, bool isPlayer, bool isKillingBlow)
    {
        var share = maximumHealth < 1 ? 0.025f : Math.Clamp((float)damage / maximumHealth, 0f, 1f);
        if (damage < 1)
            return default;
        if (isDamageOverTime)
            return new(1, 0.18f + 0.13999999f * MathF.Min(share / 0.05f, 1f), 0f, 0f, 0f, AllowGlobalFeedback: false, Priority: false);
        if (isPlayer)
            return ResolvePlayerDamage(share, isCritical || isCrushingBlow);
        if (isKillingBlow)
            return new(6, 1.12f, 0.52f, 0.18f, 0.1f, AllowGlobalFeedback: true, Priority: true);
        if (isCritical)
            return new(5, 0.68f, 0.18f, 0.12f, 0.075f, AllowGlobalFeedback: true, Priority: true);
        if (share >= 0.075f || isCrushingBlow)
            return new(4, 0.52f, 0.12f, 0.105f, 0.06f, AllowGlobalFeedback: true, Priority: false);
        return share >= 0.025f
            ? new(3, 0.34f, 0.07f, 0.09f, 0.05f, AllowGlobalFeedback: true, Priority: false)
            : new(2, 0.22f, 0.04f, 0.075f, 0.04f, AllowGlobalFeedback: true, Priority: false);
    }

    public static CombatFeelImpactProfile ResolvePlayerDamage(float damageRatio, bool isPowerful) =>
        damageRatio >= 0.15f || isPowerful ? new(7, 0.9f, 0.32f, 0.15f, 0.08f, AllowGlobalFeedback: true, Priority: true)
        : damageRatio >= 0.06f ? new(7, 0.46f, 0.13f, 0.11f, 0.055f, AllowGlobalFeedback: true, Priority: true)
        : new(7, 0.28f, 0.065f, 0.085f, 0.04f, AllowGlobalFeedback: true, Priority: true);

    /// <summary>Nothing for a dodged hit, and while combat feel is off.</summary>
    internal static CombatFeelImpactProfile Resolve(AttackMessage hit, GameActor receiver, bool isKillingBlow) =>
        hit.isDodge || !CombatFeelSettings.Enabled
            ? default
            : Resolve(
                hit.damage,
                receiver.GetMaxHealth(),
                hit.UsesDamageOverTimeCombatMessage(),
                hit.isCritical,
                hit.isCrushingBlow,
                receiver is HeroPlayer,
                isKillingBlow);
}
