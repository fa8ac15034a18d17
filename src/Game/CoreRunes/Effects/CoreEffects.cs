/*
 * Carries out the effect of a core that has fired. The controller builds one object for each
 * firing and calls Execute at once, or leaves it to the kill chain after a kill; Execute then
 * picks the action by the signal's effect key. Boosts go through the shared buffs, damage ends in
 * Hurt, and barriers or healing in GrantBarrierOrHealing. The signal's magnitude is the percentage
 * that scales them.
 */
using Velmoor.Game.Abilities;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using static Velmoor.Game.Abilities.AbilityAreaEffects;

namespace Velmoor.Game.CoreRunes.Effects;

/// <summary>One firing of a core: what each effect does.</summary>
internal sealed class CoreEffects(CharacterActor wearer, TemporaryBuffs buffs, SummonPack pack, RuneSparks sparks, CoreRuneEffectSignal signal)
{
    public const float BlastRadius = 3f;

    private const float JumpRadius = 6f;
    private const float AegisRadius = 8f;
    private const int SpreadTargets = 3;

    /// <summary>Noted at once: the effect of a kill may run when the pool has taken its victim away.</summary>
    private readonly Vector3 _targetPosition = (signal.Context.Target.OrNull() ?? wearer.Target.OrNull() ?? wearer).Transform.Position;

    private AttackMessage? Hit => signal.Context.AttackMessage;
    /// <summary>
    /// Looked up at each use, unlike _targetPosition, so it can be null or another actor by the
    /// time a delayed effect runs.
    /// </summary>
    private GameActor? Target => signal.Context.Target.OrNull() ?? wearer.Target.OrNull();

    /// <summary>
    /// Rounds up: 15 percent of 7 is 1.05 and gives 2. The cast to long comes before the product,
    /// which could overflow an int.
    /// </summary>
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
            case "AlphaBond": pack.Living.ForEach(summon => Boost(summon, "AttackSpeed", seconds: 8f)); break;

            case "UmbralEcho" or "NightDetonation" or "VenomBurst" or "Corrode" or "Thunderbolt": Strike(Target); break;
            case "RetaliationStrike": Strike(Hit?.attacker); break;
            case "PlagueJump" or "StormChain": StrikeNeighbour(); break;
            // The wearer strikes once with the larger of two sums: summons with 40 and 50 attack
            // make 90, so a wearer with 120 strikes with his own. EchoingCommand instead lets each
            // summon strike for itself.
            case "PackStrike": Strike(Target, wearer, Math.Max(pack.Living.Sum(AttackOf), AttackOf(wearer))); break;
            case "EchoingCommand": pack.Living.ForEach(summon => Strike(Target, summon, AttackOf(summon))); break;
            case "PermafrostFreeze": Freeze(); break;
            case "ThermalShock": ApplyThermalShock(); break;
            case "ExecutionCheck": ExecuteBelowThreshold(); break;

            case "StaticPulse" or "WinterPulse": Pulse(wearer.Transform.Position); break;
            case "ShatterExplosion": Blast(); break;
            case "CombustionExplosion": Combust(); break;
            case "CarrionCloud": SpreadFromVictim("Poison"); break;
            case "WildfireSpread": SpreadFromVictim("Ignite"); break;

            case "PhoenixSave" or "LastBastion": SaveFromDeath(); break;
            case "GlacialBarrier": GrantBarrierOrHealing(wearer); break;
            case "AegisPulse": GrantAlliedBarriers(); break;

            default: Log.Warning($"Core Rune effect '{signal.EffectKey}' has no runtime implementation."); break;
        }
    }

    /// <summary>
    /// Never gives less than 1, so even a tiny percentage has an effect. The long holds large
    /// results until they are clamped to the int range.
    /// </summary>
    private static int RoundUp(float amount) => (int)Math.Clamp((long)MathF.Ceiling(amount), 1, int.MaxValue);

    private static int AttackOf(GameActor actor) => Math.Max(1, actor.CombatUnit?.GetStatByTag("Attack").GetFinalValueInt() ?? 1);

    private void Boost(string statTag, float seconds) => Boost(wearer, statTag, seconds);

    private void Boost(GameActor recipient, string statTag, float seconds)
    {
        // Has to be asked before Grant, after which the buff would be running and the aura would
        // never show.
        if (!buffs.IsRunningFor(recipient)) // some are renewed with every hit
            sparks.Aura(recipient);
        buffs.Grant(recipient, signal, statTag, seconds);
    }

    private void SaveFromDeath()
    {
        // At least 1, so that the saved hero is not set to zero health.
        wearer.SetHealthByRatio(Math.Clamp(signal.Magnitude, 1, 100));
        sparks.Wave(wearer.Transform.Position);
        sparks.Aura(wearer);
    }

    private List<GameActor> FoesAround(Vector3 center, float radius) => Attack.SphereCastAttackHit(wearer, center, radius);

    /// <summary>
    /// Scales the damage of the hit that set the core off, or the wearer's attack if there is none:
    /// a hit of 240 at magnitude 30 gives 72.
    /// </summary>
    private void Strike(GameActor? target) => Strike(target, wearer, Hit is { damage: >= 1 } hit ? hit.damage : AttackOf(wearer));

    private void Strike(GameActor? target, GameActor attacker, int sourceDamage) =>
        Hurt(target, attacker, PercentOf(sourceDamage, signal.Magnitude));

    /// <summary>It is no attack: nobody dodges or blocks it, and it is never critical.</summary>
    private void Hurt(GameActor? target, GameActor attacker, int damage)
    {
        // Callers pass on what they found, also null or a victim that has died since, and rely on
        // this test. It also keeps an actor from striking itself.
        if (!target.Exists() || target.IsDead || target == attacker)
            return;

        sparks.Strike(target);
        // isCoreRuneProc marks the damage as the rune's own, which NotifyStatusDamage leaves out.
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
        // Takes the first living foe in the search result other than the target, not necessarily
        // the nearest. If there is none, Find gives null and nothing is struck.
        if (Target is { } target)
            Strike(FoesAround(_targetPosition, JumpRadius).Find(foe => foe != target && IsAlive(foe)));
    }

    private void Pulse(Vector3 center)
    {
        sparks.Wave(center);
        FoesAround(center, BlastRadius).ForEach(Strike);
    }

    private void Blast()
    {
        sparks.Wave(_targetPosition);
        var caught = FoesAround(_targetPosition, BlastRadius);
        // The search may miss the target itself, which is then put first, so that it is struck
        // too, and only once.
        if (Target is { } target && !caught.Contains(target))
            caught.Insert(0, target);
        caught.ForEach(Strike);
    }

    private void Combust()
    {
        Blast();
        StatusEffectRuleProcessor.PlayCombustionFx(_targetPosition);
    }

    private void SpreadFromVictim(string status)
    {
        // The pulse does its damage first and the foes are searched again, so those it has killed
        // take up none of the three places.
        Pulse(_targetPosition);
        foreach (var foe in FoesAround(_targetPosition, BlastRadius).Where(IsAlive).Take(SpreadTargets))
            foe.ApplyStatusEffect(status, wearer, foe);
    }

    private void Freeze()
    {
        if (Target is { IsDead: false } target)
            target.ApplyStatusEffect("Frost", wearer, target);
        // Strikes after the frost was applied, and also when there was nobody to freeze; Hurt then
        // sorts out a missing or dead target.
        Strike(Target);
    }

    /// <summary>The hit has not landed yet, so this raises its own damage.</summary>
    private void ApplyThermalShock()
    {
        if (Target is not { } target)
            return;

        target.RemoveStatus("Frost");
        sparks.Strike(target);
        // With 5 stacks at magnitude 10 the factor is 1.5, so a hit of 200 becomes 300. Without a
        // hit, the right side is not evaluated either.
        Hit?.damage = RoundUp((signal.ConsumedStacks * signal.Magnitude / 100f + 1f) * Hit.damage);
    }

    private void ExecuteBelowThreshold()
    {
        // At magnitude 15, a target with 140 of 1000 health is at 0.14 and takes 140 damage, all
        // that it has left.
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
        sparks.Aura(recipient);
        // Reckoned from the recipient's own maximum: 900 health at magnitude 20 gives 180. Whoever
        // has a maximum shield of at least 1 gets it as shield, the others as healing.
        var amount = PercentOf(recipient.GetMaxHealth(), signal.Magnitude);
        if (recipient.GetStat("MaxShield").GetFinalValueInt() is var maxShield and >= 1)
            recipient.GetStat("Shield").AddToBaseValue(amount, maxShield, float.MinValue);
        else
            recipient.RecoverHealth(amount);
    }
}
