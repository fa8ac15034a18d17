using Velmoor.Engine.Drawing.Materials;
using Velmoor.Game.Attacks;
using Velmoor.Game.Levels;
using Velmoor.Game.Missions;

namespace Velmoor.Game.Actors;

/// <summary>A foe whose bar stays on the screen, and whose fall takes its time.</summary>
public sealed class Boss : Enemy
{
    public const float FallSeconds = 2f;

    private const float CorpseSeconds = 1.5f;

    /// <summary>Two seconds after <see cref="Enemy.OnEnemyKilled"/>, when the fall is over.</summary>
    public event Action? OnBossDeath;

    /// <summary>It hides the menus. Where the hero can run away, they come back once the boss has lost him.</summary>
    protected override bool HasStatsBar => base.HasStatsBar && (isAlerted || AreaMode != GameMode.None);

    private bool LiesDead => ActiveAndEnabled && IsDead;

    protected override void OnDeactivated()
    {
        CancelCall(DelayedDeath);
        base.OnDeactivated();
    }

    public override void KillGameActor(AttackMessage? message)
    {
        if (IsDead)
            return;

        animator.Play(ANIMSTATENAME_DEATH);
        CallAfter(FallSeconds, DelayedDeath);
        base.KillGameActor(message);
        foreach (var helper in Scene.InPlay<Enemy>().Where(foe => foe.owner == this).ToList())
            helper.KillGameActor(message: null); // nobody fights on while he says his last words
        if (LiesDead)
            Start(Blacken());
    }

    /// <summary>At once, or after his last words.</summary>
    private IEnumerator<Wait> Blacken()
    {
        while (TutorialManager.HasActiveOrQueuedDialogue)
            yield return Wait.Frame;
        SetColor(MaterialProperty.BaseColor, Color.Black);
    }

    private void DelayedDeath()
    {
        if (LiesDead)
            OnBossDeath?.Invoke();
        if (LiesDead) // a listener may have left the area
            PoolingSystem.Instance.ReturnObjectToPool(Object, CorpseSeconds, childOfPoolingSystem: true);
    }
}
