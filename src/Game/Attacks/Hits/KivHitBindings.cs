/*
 * Carries out the game's side of a hit: checks that it may begin, builds its message, rolls for
 * dodge and block, takes from shield or life, and calls the listeners. The shared instance holds
 * no state. What belongs to one hit travels in its HitContext and its message, which the steps
 * pass along and partly change. A Try method that answers true has already set off the effects of
 * that defence.
 */
using QV.Attacks;
using Velmoor.Engine.Sound;
using Velmoor.Game.Actors;
using Velmoor.Game.Heroes.Skills.Weaving;

namespace Velmoor.Game.Attacks.Hits;

/// <summary>One hit on its way through the pipeline.</summary>
internal readonly record struct HitContext(Attack Attack, GameActor Attacker, GameActor Defender, Vector3 Point, Bullet? Bullet)
{
    /// <summary>
    /// Filled in by TakeShieldDamage for AfterShieldDamage to turn; null until the hit has been
    /// through the shield step.
    /// </summary>
    public SceneObject? ShieldFx { get; init; }
    public Vector3 AboveDefender => Attack.Above(Defender);
    /// <summary>
    /// Keeps its full length and any difference in height, so TryBlock flattens and normalizes it
    /// before use.
    /// </summary>
    public Vector3 ToAttacker => Attacker.Transform.Position - Defender.Transform.Position;
}

/// <summary>What each step of a hit means in this game. <see cref="AttackPipeline"/> has their order.</summary>
internal sealed class KivHitBindings : IAttackHitBindings<HitContext, AttackMessage>
{
    private const float BlockFXDistance = 0.5f;

    public static readonly KivHitBindings Shared = new();

    public bool CanBegin(HitContext hit)
    {
        // Comes first, because the later checks read from both actors.
        if (!hit.Attacker.Exists() || !hit.Defender.Exists())
            return Skip(hit, "Attacker or defender is missing.");
        // Refused without a warning, unlike the missing parts around it.
        if (hit.Defender is Enemy enemy && !enemy.CanReceiveCombatDamage())
            return false;
        if (hit.Attacker.CombatUnit is null || hit.Defender.CombatUnit is null)
            return Skip(hit, "Attacker or defender CombatUnit is missing.");
        // TakeDamage relies on this check when it uses the attack data without testing for null.
        if (hit.Attack.AttackData is not null)
            return true;

        Log.Error($"Attack Data is null in Attack Component on {hit.Attack.SourceKey}", hit.Attack);
        return false;
    }

    /// <summary>A defender who died of this hit goes on: a killing blow has its after-hit events, too.</summary>
    public bool CanContinue(HitContext hit) => hit.Attack.Exists() && hit.Attacker.Exists() && hit.Defender.Exists();

    public AttackMessage? CreateMessage(HitContext hit)
    {
        var attack = hit.Attack;
        var message = Attack.CreateAttackMessage(hit.Attacker, hit.Defender, attack.AttackData, hit.Point, hit.Bullet, attack.ContextCombatMessageChainId);
        if (message is null)
            return null;

        // Runs before the multiplier, so a damage that it sets is multiplied as well.
        attack.PrepareAttackMessage(message);
        message.showDamageText = attack.ShowDamageText;
        // Rounded up after multiplying: 10 at 0.25 gives 2.5 and so 3. A product above zero never
        // becomes 0.
        message.damage = (int)MathF.Ceiling(attack.AttackMultiplier * message.damage);
        return message;
    }

    public bool TryDodge(HitContext hit, AttackMessage message)
    {
        // The dodge stat counts in thousandths: 50 makes 0.05, and a roll below that dodges.
        if (Dice.Value >= hit.Defender.OwnStat("DodgeChance") / 1000f)
            return false;

        // Marked before the call, so that the defender's Dodge gets a message that already says
        // so.
        message.isDodge = true;
        hit.Defender.Dodge(message);
        return true;
    }

    public void TakeHit(HitContext hit, AttackMessage message) => hit.Defender.TakeHit(message);

    public bool TryBlock(HitContext hit, AttackMessage message)
    {
        // The block stat counts in hundredths, unlike the dodge stat: 50 makes 0.5 here.
        if (Dice.Value >= hit.Defender.OwnStat("BlockChance") / 100f)
            return false;

        Attack.SpawnCombatFX("HitFX_Block", hit.AboveDefender + hit.ToAttacker.Flat().Normalized() * BlockFXDistance);
        Audio.Play("hits/Metal", hit.AboveDefender);
        hit.Defender.OnBlock.Invoke(message);
        return true;
    }

    public bool TryEvade(HitContext hit, AttackMessage message)
    {
        // No dice: either state alone is enough.
        if (!hit.Defender.IsDashInvincible && !hit.Defender.IsDamageImmune)
            return false;

        Attack.SpawnCombatFX("HitFX_Evade", hit.AboveDefender);
        return true;
    }

    public bool HasShield(HitContext hit) => hit.Defender.OwnStat("Shield") > 0f;

    public void TakeShieldDamage(ref HitContext hit, AttackMessage message)
    {
        // The context is a read-only value, so the effect goes into a copy, and the ref hands that
        // copy back to the caller. Without the ref, AfterShieldDamage would find no effect to
        // turn.
        hit = hit with { ShieldFx = Attack.SpawnCombatFX("HitFX_Shield", hit.AboveDefender) };
        Audio.Play("hits/Shield", hit.AboveDefender);
        hit.Defender.TakeShieldDamage(message);
    }

    public void AfterShieldDamage(HitContext hit, AttackMessage message)
    {
        hit.ShieldFx?.Transform.Forward = hit.ToAttacker;
        hit.Attack.EmitHitHaptic();
    }

    public void TakeDamage(HitContext hit, AttackMessage message)
    {
        var lifeLeech = Attack.ResolveLifeLeech(hit.Attacker); // read first: a kill may end the buff that gives it
        ShowElements(hit, message);
        hit.Defender.TakeDamage(message);
        // The damage is read after TakeDamage, so a change made to the message there counts for
        // the leech; the leech rate is the one from before.
        Attack.ApplyLifeLeech(hit.Attacker, message.damage, lifeLeech);
        hit.Attack.SpawnHitFX(hit.Defender, hit.Attack.AttackData!, hit.Point);
    }

    public void AfterDamage(HitContext hit, AttackMessage message)
    {
        SpellweaverRuntime.DamageDealt(message);
        hit.Attack.EmitHitHaptic();
    }

    /// <summary>
    /// The answer tells whether there was anyone to call, not what the listeners decided: an owner
    /// phase without an owner gives false. The message may be null only in the two phases before it
    /// is created.
    /// </summary>
    public bool Dispatch(HitContext hit, AttackMessage? message, AttackHitPhase phase)
    {
        var owner = hit.Attacker.owner.OrNull();
        switch (phase)
        {
            case AttackHitPhase.AttackerBeforeCreate:
                hit.Attacker.OnBeforeAttackMessageCreated.Invoke(hit.Attacker, hit.Defender);
                return true;
            case AttackHitPhase.OwnerBeforeCreate:
                owner?.OnBeforeAttackMessageCreated.Invoke(hit.Attacker, hit.Defender);
                return owner is not null;
            case AttackHitPhase.AttackerBeforeHit:
                hit.Attacker.OnAttackBeforeHit.Invoke(message!);
                Attack.ApplyCrushingBlow(hit.Attacker, message); // after the listeners, who see the plain damage
                return true;
        }

        // A phase that is not named here or above finds no listeners, and so answers false.
        var listeners = phase switch
        {
            AttackHitPhase.AttackBeforeHit => hit.Attack.Attack_OnAttackBeforeHit,
            AttackHitPhase.OwnerBeforeHit => owner?.OnAttackBeforeHit,
            AttackHitPhase.OwnerAfterHit => owner?.OnAttackAfterHit,
            AttackHitPhase.AttackerAfterHit => hit.Attacker.OnAttackAfterHit,
            AttackHitPhase.HitEvents => hit.Attack.AttackHitEvents,
            _ => null,
        };
        listeners?.Invoke(message!);
        return listeners is not null;
    }

    /// <summary>
    /// Logs and answers false in one go, so that a check in CanBegin can return it directly.
    /// </summary>
    private static bool Skip(HitContext hit, string reason)
    {
        Log.Warning($"[AttackHit] Skip attack hit for '{hit.Attack.SourceKey}'. {reason}", hit.Attack);
        return false;
    }

    private static void ShowElements(HitContext hit, AttackMessage message)
    {
        // The tests do not exclude each other: one hit can show several elements.
        if (hit.Attacker.OwnStat("FireDamage") > 0f || message.elementalType == ElementalType.Fire)
            Attack.SpawnCombatFX("StatusFX_FireAttack", hit.AboveDefender);
        if (hit.Attacker.OwnStat("IceDamage") > 0f)
            Attack.SpawnCombatFX("StatusFX_IceAttack", hit.AboveDefender);
        if (hit.Attacker.OwnStat("LightningDamage") > 0f)
            Attack.SpawnCombatFX("StatusFX_LightningAttack", hit.AboveDefender);
    }
}
