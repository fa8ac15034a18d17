using Velmoor.Game.Heroes;
using Velmoor.Game.Levels;

namespace Velmoor.Game.Actors.Enemies;

/// <summary>Lets a foe sleep while the hero is far away, so that a wide area costs no more than a small one.</summary>
internal sealed class Dormancy(Enemy enemy)
{
    private float _nextCheckTime;

    public bool IsDormant { get; private set; }

    private float Interval => MathF.Max(0.1f, enemy.PerformanceDormancyCheckInterval);

    public void Reset()
    {
        IsDormant = false;
        enemy.animator.Enabled = true;
        _nextCheckTime = Time.UnscaledNow + Dice.Range(0f, Interval); // a pack does not ask all in one frame
    }

    public void CheckWhenDue()
    {
        if (Time.UnscaledNow < _nextCheckTime)
            return;

        _nextCheckTime = Time.UnscaledNow + Interval;
        var maySleep = enemy is not (Boss or Dummy) && Enemy.AreaMode is not (null or GameMode.EndlessDungeon);
        if (!maySleep || PartyManager.Instance?.LeaderHeroPlayer is not { } hero)
        {
            Set(false);
            return;
        }

        var distance = Vector3.Distance(enemy.Transform.Position, hero.Transform.Position);
        if (IsDormant)
            Set(distance > enemy.PerformanceWakeDistance);
        else if (!enemy.isAlerted && !enemy.IsRetreating)
            Set(distance >= MathF.Max(enemy.PerformanceSleepDistance, enemy.PerformanceWakeDistance));
    }

    public void Set(bool isDormant)
    {
        if (IsDormant == isDormant)
            return;

        IsDormant = isDormant;
        if (isDormant)
            enemy.StopMovement();
        enemy.animator.Enabled = !isDormant;
        enemy.ShowStatsBar();
        enemy.RefreshBehaviors();
    }
}
