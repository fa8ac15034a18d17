using Velmoor.Engine.Drawing.Materials;
using Velmoor.Game.Attacks;

namespace Velmoor.Game.Actors;

/// <summary>A foe whose bar stays on the screen, and whose fall takes its time.</summary>
public sealed class Boss : Enemy
{
    public const float FallSeconds = 2f;

    private const float CorpseSeconds = 1.5f;
    private const float FlashSeconds = 0.1f;

    /// <summary>Two seconds after <see cref="Enemy.OnEnemyKilled"/>, when the fall is over.</summary>
    public event Action? OnBossDeath;

    private bool LiesDead => ActiveAndEnabled && IsDead;

    protected override void OnDeactivated()
    {
        CancelCall(DelayedDeath);
        CancelCall(Blacken);
        base.OnDeactivated();
    }

    public override void KillGameActor(AttackMessage? message)
    {
        if (IsDead)
            return;

        animator.Play(ANIMSTATENAME_DEATH);
        Blacken();
        CallAfter(FlashSeconds, Blacken); // the flash of the last blow gives the colours back
        CallAfter(FallSeconds, DelayedDeath);
        base.KillGameActor(message);
    }

    private void Blacken() => SetColor(MaterialProperty.BaseColor, Color.Black);

    private void DelayedDeath()
    {
        if (LiesDead)
            OnBossDeath?.Invoke();
        if (LiesDead) // a listener may have left the area
            PoolingSystem.Instance.ReturnObjectToPool(Object, CorpseSeconds, childOfPoolingSystem: true);
    }
}
