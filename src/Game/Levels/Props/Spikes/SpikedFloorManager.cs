/*
 * Keeps one list of walkers for all patches and deals the damage. OnEnter lists an actor and hits
 * at once, OnFrameUpdate hits again after enough distance, and OnExit drops the actor once no
 * patch is left under it. The list is static, so it outlives a component and is emptied when a
 * dungeon is cleared or its navmesh created.
 */
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;

namespace Velmoor.Game.Levels.Props.Spikes;

/// <summary>Hurts who steps on spikes, and again for every few metres walked on them. Patches that touch count as one floor.</summary>
public sealed class SpikedFloorManager : Component
{
    private const int PercentOfHealth = 5;

    /// <summary>
    /// Each thread has its own list. An initializer here would run for one thread only, so Walkers
    /// creates it on first use.
    /// </summary>
    [ThreadStatic] private static List<Walker>? _walkers;

    /// <summary>Metres between two hits.</summary>
    public float DamageDistanceThreshold { get; set; } = 5f;

    private static List<Walker> Walkers => _walkers ??= [];

    protected override void OnActivated()
    {
        LevelManager.OnDungeonCleared += ClearGameActors;
        LevelManager.OnDungeonNavmeshCreated += ClearGameActors;
    }

    protected override void OnFrameUpdate()
    {
        // Drops actors that died, were switched off or were destroyed, so none stays listed for
        // want of an exit.
        Walkers.RemoveAll(static walker => walker.Actor.OrNull() is not { IsDead: false, ActiveAndEnabled: true });
        // With five walkers and i at 4, a hit that removes two leaves three, and Min(4, 3) - 1
        // goes on at 2. An emptied list gives -1 and ends the loop.
        for (var i = Walkers.Count - 1; i >= 0; i = Math.Min(i, Walkers.Count) - 1) // a hit may take walkers off the list
        {
            var walker = Walkers[i];
            var position = Walkers[i].Actor.Transform.Position;
            // Measured in a straight line from the last hit, not along the path walked.
            if (Vector3.Distance(position, walker.LastHitAt) < DamageDistanceThreshold)
                continue;
            walker.LastHitAt = position;
            GameActorTakesDamage(walker.Actor, position);
        }
    }

    protected override void OnDeactivated()
    {
        LevelManager.OnDungeonCleared -= ClearGameActors;
        LevelManager.OnDungeonNavmeshCreated -= ClearGameActors;
    }

    public static void OnEnter(GameActor actor)
    {
        if (Walkers.Find(walker => walker.Actor == actor) is { } known)
        {
            // Stepping onto a touching patch only raises the count, so crossing a seam costs no
            // extra hit.
            known.OverlapCount++;
            return;
        }

        Walkers.Add(new Walker(actor) { LastHitAt = actor.Transform.Position });
        GameActorTakesDamage(actor, actor.Transform.Position);
    }

    public static void OnExit(GameActor actor)
    {
        if (Walkers.Find(walker => walker.Actor == actor) is not { } known)
            return;

        known.OverlapCount--;
        if (known.OverlapCount == 0)
            Walkers.Remove(known);
    }

    /// <summary>
    /// A maximum of 101 gives (505 + 99) / 100 = 6, and a maximum of 1 still gives 1. The long
    /// keeps the product from overflowing.
    /// </summary>
    public static void GameActorTakesDamage(GameActor actor, Vector3 attackPosition) => actor.TakeDamage(new AttackMessage
    {
        damage = (int)(((long)actor.GetMaxHealth() * PercentOfHealth + 99) / 100), // rounded up
        defender = actor,
        defenderPosition = actor.Transform.Position,
        attackerPosition = attackPosition,
        attackPoint = attackPosition,
    });

    public static void ClearGameActors() => Walkers.Clear();

    private sealed class Walker(GameActor actor)
    {
        public GameActor Actor => actor;
        public int OverlapCount { get; set; } = 1;
        public Vector3 LastHitAt { get; set; }
    }
}
