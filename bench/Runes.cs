/*
 * Times a chain of deaths frame by frame. Run sets up one host, one hero and a rune, then calls
 * Burn six times on them; each Burn makes a fresh crowd, starts the chain with one blow, prints
 * its frame times and clears up for the next round.
 */
using System.Diagnostics;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.CoreRunes;
using Velmoor.Game.CoreRunes.Catalog;
using Velmoor.Game.DevTools;
using Velmoor.Game.Items.Drops;

namespace Velmoor.Bench;

/// <summary>A rune's fire runs through 150 burning foes, each of whom sets off the next as he falls.</summary>
internal static class Runes
{
    private const int Foes = 150;

    [Measurement("runes")]
    private static void Run()
    {
        using var game = new GameHost();
        Arena.Open();
        PoolingSystem.Instance.MaxPoolSizePerTemplate = 1000; // as in the game
        CoreRuneFeature.IsEnabled = true;
        var hero = Arena.AddHero(isUnlocked: true);
        RuneChest.Give(CoreKeys.FireWildfire).SetToEquip(hero.CharacterData!.ID);
        for (var round = 0; round < 6; round++) // the first ones compile the code and fill the pools
            Burn(game, hero);
    }

    private static void Burn(GameHost game, HeroPlayer hero)
    {
        // Rows of 15, 1.3 apart, beginning at z = 20. The division is of integers: foe 16 stands
        // at x = 1.3, z = 21.3.
        var crowd = Enumerable.Range(0, Foes).Select(i => Arena.AddFoe("OrcRecruit", new Vector3(i % 15 * 1.3f, 0f, 20f + i / 15 * 1.3f))).ToList();
        crowd.ForEach(foe => SkillBook.MakeTarget(foe, health: 1));
        game.Run(1f);
        crowd.ForEach(foe => foe.ApplyStatusEffect("Ignite", hero, foe));
        var blow = new SceneObject("Blow").Add(new Attack { SourceKey = "Default" });
        game.Step();

        // The pause total counts from the start of the process, so only its difference belongs to
        // this round.
        var (frames, pausedBefore) = (new List<double>(), GC.GetTotalPauseDuration());
        Measure(() => blow.AttackHit(hero, crowd[0], crowd[0].Transform.Position));
        // The blow is already the first entry in frames. The cap ends the round even when some
        // foes survive.
        while (frames.Count < 600 && crowd.Exists(foe => !foe.IsDead))
            Measure(() => game.Step());

        frames.Sort();
        Console.WriteLine($"  {crowd.Count(foe => foe.IsDead)} foes fall in {frames.Count} frames: median {frames[frames.Count / 2]:0.0} ms, "
            + $"slowest {frames[^1]:0.0} ms, collector {(GC.GetTotalPauseDuration() - pausedBefore).TotalMilliseconds:0.0} ms");

        game.Run(2f);
        // Drops go back to the pool, or they would lie in the scene during later rounds.
        Scene.FindAll<DropItem>().ToList().ForEach(drop => PoolingSystem.Instance.ReturnObjectToPool(drop.Object, 0f, childOfPoolingSystem: true));
        game.Run(3f);

        void Measure(Action frame)
        {
            var start = Stopwatch.GetTimestamp();
            frame();
            frames.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        }
    }
}
