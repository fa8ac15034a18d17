using System.Diagnostics.CodeAnalysis;
using QV.CharacterActors;
using Velmoor.Game.Actors;
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Attacks;

namespace Velmoor.Game.Heroes.Skills.Strikes;

/// <summary>Hits everybody around its owner and pushes them away.</summary>
public sealed class SkillController_Thunderclap : SkillController_StylizedAnimationBase
{
    private const float PullsFrom = 10f; // metres behind the one who is pushed

    public required Attack attack { get; init; }
    public Template? clapEffectTemplate { get; set; }
    public float radius { get; set; } = 4.5f;
    public float groundOffset { get; set; } = 0.05f;
    public float vfxScale { get; set; } = 1f;
    public float vfxLifetime { get; set; } = 2f;
    public float knockbackPower { get; set; } = 3f;
    public float knockbackDuration { get; set; } = 0.18f;

    /// <summary>Of another camp, and in a state to be hurt.</summary>
    public static bool HasValidEnemyTarget(GameActor? owner, [NotNullWhen(true)] GameActor? target) =>
        owner.Exists() && target.Exists() && target.CampID != owner.CampID
        && target is { Object.ActiveInHierarchy: true, IsDead: false, IsUntouchable: false, IsDashInvincible: false, IsDamageImmune: false };

    public static bool CanApplyKnockback(AttackMessage? hitResult, bool isDashInvincible, bool isDamageImmune) =>
        hitResult is { isDodge: false } && !isDashInvincible && !isDamageImmune;

    public static float ResolveKnockbackPower(float basePower, float resistancePercent) =>
        MathF.Max(0f, basePower) * (1f - Math.Clamp(resistancePercent / 100f, 0f, 1f));

    public override bool CanCastSKill() => IsValidTarget(OwnerTarget) && base.CanCastSKill();

    public override void DoActionPointEvents()
    {
        base.DoActionPointEvents();
        CastThunderclap();
    }

    private bool IsValidTarget(GameActor? target) => HasValidEnemyTarget(owner, target);

    private void CastThunderclap()
    {
        var origin = owner!.Transform.Position;
        if (clapEffectTemplate is not null)
            PoolingSystem.PlayEffect(clapEffectTemplate, origin + Vector3.UnitY * groundOffset, vfxLifetime, scale: vfxScale);

        foreach (var target in Attack.SphereCastAttackHit(owner, origin, radius).Where(IsValidTarget))
        {
            if (CanApplyKnockback(attack.AttackHit(this, target, origin), target.IsDashInvincible, target.IsDamageImmune))
                ApplyKnockback(target, origin);
        }
    }

    private void ApplyKnockback(GameActor target, Vector3 origin)
    {
        if (knockbackDuration <= 0f || target is not CharacterActor { CharacterData: { CanKnockback: true } row } character)
            return;

        var position = target.Transform.Position;
        var away = (position - origin).Flat().Normalized();
        var power = ResolveKnockbackPower(knockbackPower, row.KnockBackResistance);
        if (power <= 0f || away == Vector3.Zero)
            return;

        character.AddExternalNavmeshForce(
            new ExternalForce { PullPoint = position + away * PullsFrom, Duration = knockbackDuration, StartTime = Time.Now, Power = power });
    }
}
