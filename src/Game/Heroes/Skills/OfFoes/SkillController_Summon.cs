/*
 * Spawns foes from a routine that starts some time after the action point. Spawn sets up each foe
 * as it appears and keeps a lease on it, waits between foes, and alerts those that are left at the
 * end. Only one routine is kept in _spawning, and a new call stops the one before.
 */
using Velmoor.Game.Actors;
using Velmoor.Game.CoreRunes;
using Velmoor.Game.Levels.Spawns;

namespace Velmoor.Game.Heroes.Skills.OfFoes;

/// <summary>Calls foes of its owner's level, one after another in a ring around him. They drop nothing, and attack together.</summary>
public sealed class SkillController_Summon : SkillController_StylizedAnimationBase
{
    private const float EffectHeight = 1.5f;
    private const float EffectSeconds = 1f;

    private Routine? _spawning;

    public required string EnemyKey { get; set; }
    public int spawnCount { get; set; } = 8;
    public Template? summonEffectTemplate { get; set; }

    // Seconds before the first, after each, and then until they attack
    public float delay { get; set; }
    /// <summary>
    /// Also waited after the last foe: 8 foes at 0.1 seconds put the alert about 0.8 seconds after
    /// the first, plus alertDelay.
    /// </summary>
    public float summonDelay { get; set; } = 0.1f;
    public float alertDelay { get; set; }

    public float minRadius { get; set; } = 3f;
    public float maxRadius { get; set; } = 6f;

    public override void DoActionPointEvents()
    {
        base.DoActionPointEvents();
        CallAfter(delay, Summon);
    }

    /// <summary>A call that is still under way is cut short.</summary>
    public void Summon()
    {
        // The list of foes lives in the routine, so those of a stopped call stay but don't get its
        // alert.
        _spawning?.Stop();
        _spawning = Start(Spawn());
    }

    private IEnumerator<Wait> Spawn()
    {
        var summoned = new List<Lease<Enemy>>();
        // The caller is looked up again in each round. If he is gone, no more foes come, but those
        // already there are still alerted.
        for (var i = 0; i < spawnCount && characterActor is { } caller; i++)
        {
            var point = NavmeshUltility.GenerateRandomPointAroundDonut(caller.Agent, Transform.Position, minRadius, maxRadius);
            // A failed spawn uses up its turn and skips the wait, so fewer than spawnCount may
            // appear.
            if (EnemySpawnPoint.DynamicSpawnEnemy(EnemyKey, caller.level, point) is not { } enemy)
                continue;

            enemy.SetOwner(caller);
            CoreRuneEffectController.NotifyOwnedActorSpawned(caller, enemy);
            enemy.SetDropGold(false);
            enemy.SetDropItems(false);
            enemy.Transform.Rotation = Angle.AroundUp(Dice.Range(0f, 360f));
            // A foe may be gone by the time of the alert, and TryGet then passes over it.
            summoned.Add(enemy.Lease());
            if (summonEffectTemplate is not null)
                PoolingSystem.PlayEffect(summonEffectTemplate, point + Vector3.UnitY * EffectHeight, EffectSeconds);
            yield return Wait.Seconds(summonDelay);
        }

        yield return Wait.Seconds(alertDelay);
        foreach (var lease in summoned)
        {
            if (lease.TryGet(out var enemy))
                enemy.SetToAlert(invokeOthers: false);
        }
    }
}
