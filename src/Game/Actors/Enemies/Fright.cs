using Velmoor.Game.Actors.Grants;

namespace Velmoor.Game.Actors.Enemies;

/// <summary>Makes a foe run from its target while a buff of fear lasts.</summary>
internal sealed class Fright(Enemy enemy)
{
    private bool _isRunning;

    private bool MustRun => StatusBuffs.Any(enemy.ActiveBuffs, "Fear")
        && enemy is { IsDead: false, isPaused: false, isStunned: false, IsRetreating: false, IsInDefaultState: true };

    public void Update()
    {
        var wasRunning = _isRunning;
        _isRunning = enemy.Target.Exists() && MustRun;
        if (_isRunning)
            enemy.MoveAgent((enemy.Transform.Position - enemy.Target!.Transform.Position).Flat().Normalized(), 1f, lookForward: true);
        else if (wasRunning)
            enemy.StopAgent(); // or its legs would run on
    }
}
