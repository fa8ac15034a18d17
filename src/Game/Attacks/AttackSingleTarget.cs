namespace Velmoor.Game.Attacks;

/// <summary>Hits the one defender that it was given.</summary>
public class AttackSingleTarget : Attack
{
    public override void InitAttack()
    {
        base.InitAttack();
        AttackHit(Attacker, Defender, Transform.Position);
        OnAttackHitEvent.Invoke();
    }
}
