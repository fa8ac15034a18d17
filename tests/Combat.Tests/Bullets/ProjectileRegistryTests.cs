/*
 * Tries two keepers of flying darts: ProjectileRegistry, which finds them by owner and key, and
 * ProjectileScheduler, which steps them. Both get their rules as functions, so the tests decide
 * what counts as alive, what a dart is called and what a step does. The second test uses its step
 * function to change the scheduler in the middle of a round.
 */
using QV.Bullets;

namespace QV.Tests.Bullets;

public class ProjectileRegistryTests
{
    [Fact]
    public void Projectiles_are_found_by_kind_and_by_owner_while_they_fly()
    {
        using var game = new GameHost();
        var registry = new ProjectileRegistry<Fighter, Dart>(dart => dart.CanHit, dart => dart.Data!.Name);
        var (pim, oru) = (Fighter.New("Pim"), Fighter.New("Oru"));
        var darts = Enumerable.Range(0, 4).Select(_ => Dart.Rent()).ToArray();
        for (var i = 0; i < darts.Length; i++)
        {
            darts[i].Launch(new Vector3(i * 10f, 0f, 0f), Vector3.UnitZ);
            // Keys are trimmed and compared without case: " axe " is later taken off as "Axe".
            registry.Register(i < 3 ? pim : oru, i == 0 ? " axe " : "Dart", darts[i]);
        }

        darts[1].EndBullet();
        // Counts include the dart that has ended but is still registered: 1, 2 and 3 for "DART".
        // Asked with darts[0], the registry goes by its data name "Dart" and not by its key, which
        // gives 1 and 2 for Pim.
        Assert.Equal((3, 2, 0), (registry.GetCount(null, "DART"), registry.GetCount(pim, darts[0]), registry.GetCount(null, "")));
        // Lists leave out the ended dart, and a null key stands for all kinds.
        Assert.Equal([darts[2]], registry.GetAllBullets(pim, "dart"));
        Assert.Equal([darts[0], darts[2]], registry.GetAllBullets(pim, (string?)null));
        Assert.Equal(3, Enumerable.Range(0, 50).Select(_ => registry.GetRandomBullet(null, (string?)null)).Distinct().Count());
        // The dart at (30, 0, 0) is exactly 2 metres away, so the limit is inclusive; the one at
        // (10, 0, 0) has ended.
        Assert.True(registry.HasActiveBulletWithin(new Vector3(30f, 2f, 0f), 2f));
        Assert.False(registry.HasActiveBulletWithin(new Vector3(10f, 0f, 0f), 2f));

        foreach (var dart in darts)
            registry.Unregister(dart == darts[3] ? oru : pim, dart == darts[0] ? "Axe" : "Dart", dart);
        Assert.False(registry.HasActiveBullets);
        Assert.Equal(0, registry.GetCount(pim, "Axe"));
    }

    [Fact]
    public void Flights_may_come_and_go_while_all_are_stepped()
    {
        using var game = new GameHost();
        var darts = Enumerable.Range(0, 4).Select(_ => Dart.Rent()).ToArray();
        var steps = "";
        // Declared ahead because the step function calls the scheduler it is given to.
        ProjectileScheduler<Dart> scheduler = null!;
        scheduler = new ProjectileScheduler<Dart>(dart => dart.ActiveAndEnabled, (dart, delta) =>
        {
            steps += Array.IndexOf(darts, dart);
            scheduler.Tick(delta); // is ignored in here
            if (dart != darts[0])
                return;
            scheduler.Register(dart); // is stepped once in the next round, too
            scheduler.Unregister(darts[1]);
            throw new InvalidOperationException("a bad step");
        });
        foreach (var dart in darts)
            scheduler.Register(dart);
        darts[2].Object.Active = false;

        game.Expect("a bad step");
        game.Expect("a bad step");
        // A tick of 0 seconds steps nobody, so "03" comes from the next one alone: 0 unregisters 1
        // before its turn, and 2 is inactive and dropped. The throw by 0 must not keep 3 from its
        // step.
        scheduler.Tick(0f);
        scheduler.Tick(0.1f);
        Assert.Equal(("03", 2), (steps, scheduler.ActiveCount));
        scheduler.Tick(0.1f);
        // Sorted, so the order within a round is left open; what counts is one step for each dart
        // in each round.
        Assert.Equal("0033", string.Concat(steps.Order()));
        darts[3].Object.DestroyNow();
        darts[0].Object.DestroyNow();
        // Destroyed darts drop out at the next tick without a call to Unregister.
        scheduler.Tick(0.1f);
        Assert.Equal(0, scheduler.ActiveCount);
    }
}
