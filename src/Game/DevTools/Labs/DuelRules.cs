/*
 * Decides how a blow ends when Duellist.Hit hands it to the attack pipeline. The lesson carried in
 * the blow, not chance, settles dodging and blocking, while a shield is read from the defender's
 * buffs. The damage travels in the message, and the rules keep no state, so one instance serves
 * all duellists.
 */
using QV.Attacks;

namespace Velmoor.Game.DevTools.Labs;

internal readonly record struct Blow(Duellist Attacker, Duellist Defender, Lesson Lesson);

internal sealed class BlowResult(int damage)
{
    public int Damage { get; set; } = damage;
}

/// <summary>Resolves the blows of the lab, so that each ends as its lesson says.</summary>
internal sealed class DuelRules : IAttackHitBindings<Blow, BlowResult>
{
    public bool CanBegin(Blow context) => CanContinue(context);
    public bool CanContinue(Blow context) => context.Attacker.Exists() && context.Defender.Exists();

    /// <summary>
    /// Needs the attacker's CombatUnit. Duellist.Initialize sets the base value to 24 plus the
    /// level, so 25 at level 1.
    /// </summary>
    public BlowResult CreateMessage(Blow context) => new(context.Attacker.CombatUnit!.GetStatByTag("Attack").GetFinalValueInt());

    public bool TryDodge(Blow context, BlowResult message)
    {
        if (context.Lesson != Lesson.Dodge)
            return false;
        context.Defender.StepAside();
        context.Defender.Show("HitFX_Evade");
        context.Defender.Say("Dodged", Color.White);
        return true;
    }

    public void TakeHit(Blow context, BlowResult message) { }

    public bool TryBlock(Blow context, BlowResult message)
    {
        if (context.Lesson != Lesson.Block)
            return false;
        context.Defender.Show("HitFX_Block");
        context.Defender.Say("Blocked", Color.Hex(0xFFE08A));
        return true;
    }

    public bool TryEvade(Blow context, BlowResult message) => false;
    public bool HasShield(Blow context) => context.Defender.Buffs.HasBuff("Shield");

    public void TakeShieldDamage(ref Blow context, BlowResult message)
    {
        // One blow uses up the whole shield, whatever its damage; the number is only shown.
        context.Defender.Buffs.Remove("Shield");
        context.Defender.Say($"Shield -{message.Damage}", Color.Hex(0x8FD0FF));
    }

    public void AfterShieldDamage(Blow context, BlowResult message) { }

    /// <summary>
    /// Passes the rules as the effect; as they are no Buff, the number comes out white.
    /// </summary>
    public void TakeDamage(Blow context, BlowResult message) => context.Defender.ApplyEffectDamage(message.Damage, context.Attacker, this);

    public void AfterDamage(Blow context, BlowResult message) => context.Defender.Flinch();

    public bool Dispatch(Blow context, BlowResult? message, AttackHitPhase phase)
    {
        // The lesson's name serves as the buff key. Hit has no row and leaves nothing; Shield has
        // one but is kept out, or the blow would give the defender a new shield.
        if (phase != AttackHitPhase.SuccessfulHit || Statuses.Find(context.Lesson.ToString()) is not { } status || context.Lesson == Lesson.Shield)
            return false;
        context.Defender.Buffs.Grant(status.Key, context.Attacker);
        context.Defender.Say(status.Key, Color.Hex(0xFFF4D8), higher: 0.5f);
        return true;
    }
}
