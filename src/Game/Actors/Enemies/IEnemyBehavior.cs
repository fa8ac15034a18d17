namespace Velmoor.Game.Actors.Enemies;

/// <summary>A component that decides what a foe does. The foe switches it off while it sleeps, flees, walks home or is stunned.</summary>
public interface IEnemyBehavior
{
    bool Enabled { get; set; }

    /// <summary>At every spawn. It must hand the foe its <see cref="EnemyCombatRules"/>.</summary>
    void InitializeBehavior(Enemy enemy);

    void CancelExecution();
}
