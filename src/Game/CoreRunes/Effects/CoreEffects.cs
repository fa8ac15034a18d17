using Velmoor.Game.Abilities;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using static Velmoor.Game.Abilities.AbilityAreaEffects;

namespace Velmoor.Game.CoreRunes.Effects;

/// <summary>One firing of a core: what each effect does.</summary>
internal sealed class CoreEffects(CharacterActor wearer, TemporaryBuffs buffs, SummonPack pack, CoreRuneEffectSignal signal)
{
    private const float BlastRadius = 3f;
    private const float JumpRadius = 6f;
    private const float AegisRadius = 8f;
    private const int SpreadTargets = 3;

    private AttackMessage? Hit => signal.Context.AttackMessage;
    private GameActor? Target => signal.Context.Target.OrNull() ?? wearer.Target.OrNull();
    private Vector3 TargetPosition => (Target ?? wearer).Transform.Position;

    public static int PercentOf(int amount, int percent) => RoundUp((long)amount * percent / 100f);

    public void Execute()
    {
        switch (signal.EffectKey)
        {
            case "FurnaceOverheat": Boost("FireDamage", seconds: 3f); break;
            case "OverchargeSurge": Boost("LightningDamage", seconds: 3f); break;
            case "ArmCounterforce" or "ArmMomentumBreaker": Boost("PhysicalDamage", seconds: 4f); break;
            case "ArmVanishingEdge": Boost("Damage", seconds: 4f); break;
            case "SacrificialPact" or "SoulHarvest": Boost("Damage", seconds: 6f); break;
            case "Bloodrush": Boost("AttackSpeed", seconds: 5f); break;
            case "Unbroken": Boost("DamageReduction", seconds: 4f); break;
            case "AlphaBond": pack.Living.ForEach(summon => buffs.Grant(summon, signal, "AttackSpeed", seconds: 8f)); break;

            case "UmbralEcho" or "NightDetonation" or "VenomBurst" or "Corrode" or "Thunderbolt": Strike(Target); break;
            case "RetaliationStrike": Strike(Hit?.attacker); break;
            case "PlagueJump" or "StormChain": StrikeNeighbour(); break;
            case "PackStrike": Strike(Target, wearer, Math.Max(pack.Living.Sum(AttackOf), AttackOf(wearer))); break;
            case "EchoingCommand": pack.Living.ForEach(summon => Strike(Target, summon, AttackOf(summon))); break;
            case "PermafrostFreeze": Freeze(); break;
            case "ThermalShock": ApplyThermalShock(); break;
            case "ExecutionCheck": ExecuteBelowThreshold(); break;

            case "StaticPulse" or "WinterPulse": FoesAround(wearer.Transform.Position, BlastRadius).ForEach(Strike); break;
            case "ShatterExplosion": Blast(); break;
            case "CombustionExplosion": Combust(); break;
            case "CarrionCloud": BlastAndSpread("Poison"); break;
            case "WildfireSpread": BlastAndSpread("Ignite"); break;

            case "PhoenixSave" or "LastBastion": wearer.SetHealthByRatio(Math.Clamp(signal.Magnitude, 1, 100)); break;
            case "GlacialBarrier": GrantBarrierOrHealing(wearer); break;
            case "AegisPulse": GrantAlliedBarriers(); break;

            default: Log.Warning($"Core Rune effect '{signal.EffectKey}' has no runtime implementation."); break;
        }
    }

    private static int RoundUp(float amount) => (int)Math.Clamp((long)MathF.Ceiling(amount), 1, int.MaxValue);

    private static int AttackOf(GameActor actor) => Math.Max(1, actor.CombatUnit?.GetStatByTag("Attack").GetFinalValueInt() ?? 1);

    private void Boost(string statTag, float seconds) => buffs.Grant(wearer, signal, statTag, seconds);

    private List<GameActor> FoesAround(Vector3 center, float radius) => [.. Attack.SphereCastAttackHit(wearer, center, radius).Distinct()];

    private void Strike(GameActor? target) => Strike(target, wearer, Hit is { damage: >= 1 } hit ? hit.damage : AttackOf(wearer));

    private void Strike(GameActor? target, GameActor attacker, int sourceDamage) => Hurt(target, attacker, PercentOf(sourceDamage, signal.Magnitude));

    /// <summary>It is no attack: nobody dodges or blocks it, and it is never critical.</summary>
    private void Hurt(GameActor? target, GameActor attacker, int damage)
    {
        if (!target.Exists() || target.IsDead || target == attacker)
            return;

        target.TakeDamage(new AttackMessage
        {
            attacker = attacker,
            defender = target,
            weapon = attacker,
            attackData = Hit?.attackData,
            elementalType = signal.Context.ElementalType,
            damage = damage,
            isCoreRuneProc = true,
            attackerPosition = attacker.Transform.Position,
            defenderPosition = target.Transform.Position,
            attackPoint = target.Transform.Position,
            combatMessageGroupKey = "CoreRune",
        });
    }

    private void StrikeNeighbour()
    {
        if (Target is { } target)
            Strike(FoesAround(TargetPosition, JumpRadius).Find(foe => foe != target && IsAlive(foe)));
    }

    private void Blast()
    {
        var caught = FoesAround(TargetPosition, BlastRadius);
        if (Target is { } target && !caught.Contains(target))
            caught.Insert(0, target);
        caught.ForEach(Strike);
    }

    private void Combust()
    {
        Blast();
        StatusEffectRuleProcessor.PlayCombustionFx(TargetPosition);
    }

    private void BlastAndSpread(string status)
    {
        Blast();
        foreach (var foe in FoesAround(TargetPosition, BlastRadius).Where(foe => foe != Target && IsAlive(foe)).Take(SpreadTargets))
            foe.ApplyStatusEffect(status, wearer, foe);
    }

    private void Freeze()
    {
        if (Target is { IsDead: false } target)
            target.ApplyStatusEffect("Frost", wearer, target);
        Strike(Target);
    }

    /// <summary>The hit has not landed yet, so this raises its own damage.</summary>
    private void ApplyThermalShock()
    {
        Target?.RemoveStatus("Frost");
        Hit?.damage = RoundUp((signal.ConsumedStacks * signal.Magnitude / 100f + 1f) * Hit.damage);
    }

    private void ExecuteBelowThreshold()
    {
        if (Target is { } target && target.GetMaxHealth() >= 1 && target.GetHealthRatio() <= Math.Clamp(signal.Magnitude, 1, 100) / 100f)
            Hurt(target, wearer, Math.Max(1, target.GetCurrentHealth()));
    }

    private void GrantAlliedBarriers()
    {
        GrantBarrierOrHealing(wearer);
        foreach (var ally in GameActorContainer.GetAllGameActorWithInRange(wearer, AegisRadius))
        {
            if (ally is CharacterActor { IsDead: false, CombatUnit: not null } && ally.CampID == wearer.CampID)
                GrantBarrierOrHealing(ally);
        }
    }

    private void GrantBarrierOrHealing(GameActor recipient)
    {
        var amount = PercentOf(recipient.GetMaxHealth(), signal.Magnitude);
        if (recipient.GetStat("MaxShield").GetFinalValueInt() is var maxShield and >= 1)
            recipient.GetStat("Shield").AddToBaseValue(amount, maxShield, float.MinValue);
        else
            recipient.RecoverHealth(amount);
    }
}
