using Velmoor.Game.Levels;

namespace Velmoor.Game.Actors.Enemies;

/// <summary>Takes a foe that was led too far back home, where it heals.</summary>
internal sealed class Retreat(Enemy enemy)
{
    private const float SpeedMultiplier = 1.5f;
    private const float ArrivalMetres = 0.5f;
    private const float RetreatHealthRecoveryInterval = 0.55f;
    private const float RetreatHealthRecoveryPercent = 10f;

    private Routine? _recovery;

    private bool MayRecover => !enemy.IsDead && !enemy.isAlerted && enemy.GetCurrentHealth() < enemy.GetMaxHealth();

    public void Update()
    {
        if (enemy.IsDead)
            return;

        if (Enemy.AreaMode is GameMode.ClearWaves or GameMode.EndlessDungeon)
        {
            End();
            return;
        }

        if (enemy.isAlerted && !enemy.IsRetreating && enemy.IsOutsideCombatRange())
            Begin();
        if (enemy.IsRetreating)
            WalkHome();
    }

    public void End()
    {
        if (!enemy.IsRetreating)
            return;

        enemy.View.SetAbsoluteAnimationSpeed(1f);
        enemy.StopMovement();
        enemy.SetRetreatState(false);
        enemy.RefreshBehaviors();
    }

    public void StopRecovery() => _recovery?.Stop();

    private void Begin()
    {
        enemy.SetRetreatState(true);
        enemy.isAlerted = false;
        enemy.ShowStatsBar();
        enemy.ForgetAction();
        enemy.RefreshBehaviors();
        enemy.View.SetAbsoluteAnimationSpeed(SpeedMultiplier);
    }

    /// <summary>Asks for the way each frame, because a stun or a push makes the agent forget it.</summary>
    private void WalkHome()
    {
        if (Vector3.Distance(enemy.Transform.Position, enemy.SpawnOrigin) > ArrivalMetres)
        {
            enemy.Agent.StoppingDistance = 0f;
            if (!enemy.isStunned)
                enemy.MoveAgentWithDestionation(enemy.SpawnOrigin, SpeedMultiplier);
            return;
        }

        End();
        StopRecovery();
        if (MayRecover)
            _recovery = enemy.Start(Recover());
    }

    private IEnumerator<Wait> Recover()
    {
        yield return Wait.Seconds(RetreatHealthRecoveryInterval);
        if (MayRecover)
            enemy.BeginAnew();
        while (MayRecover)
        {
            enemy.Heal((int)MathF.Ceiling(enemy.GetMaxHealth() * RetreatHealthRecoveryPercent / 100f));
            yield return Wait.Seconds(RetreatHealthRecoveryInterval);
        }
    }
}
