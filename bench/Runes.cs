using System.Diagnostics;
using Velmoor.Game.Attacks;
using Velmoor.Game.CoreRunes;
using Velmoor.Game.CoreRunes.Catalog;
using Velmoor.Game.DevTools;

namespace Velmoor.Bench;

/// <summary>A rune's fire runs through 150 burning foes, each of whom sets off the next as he falls.</summary>
internal static class Runes
{
    private const int Foes = 150;

    [Measurement("runes")]
    private static void Run()
    {
        for (var round = 0; round < 6; round++) // the first ones warm up
            Burn();
    }

    private static void Burn()
    {
        using var game = new GameHost();
        Arena.Open();
        CoreRuneFeature.IsEnabled = true;
        var hero = Arena.AddHero(isUnlocked: true);
        RuneChest.Give(CoreKeys.FireWildfire).SetToEquip(hero.CharacterData!.ID);
        var crowd = Enumerable.Range(0, Foes).Select(i => Arena.AddFoe("OrcRecruit", new Vector3(i % 15 * 1.3f, 0f, 20f + i / 15 * 1.3f))).ToList();
        crowd.ForEach(foe => SkillBook.MakeTarget(foe, health: 1));
        game.Run(1f);
        crowd.ForEach(foe => foe.ApplyStatusEffect("Ignite", hero, foe));
        var blow = new SceneObject("Blow").Add(new Attack { SourceKey = "Default" });
        game.Step();

        var (frames, slowest, start) = (0, TimeSpan.Zero, Stopwatch.GetTimestamp());
        blow.AttackHit(hero, crowd[0], crowd[0].Transform.Position);
        for (; frames < 600 && crowd.Exists(foe => !foe.IsDead); frames++, start = Stopwatch.GetTimestamp())
        {
            game.Step();
            slowest = TimeSpan.FromTicks(Math.Max(slowest.Ticks, Stopwatch.GetElapsedTime(start).Ticks));
        }

        Console.WriteLine($"  {crowd.Count(foe => foe.IsDead)} foes fall in {frames} frames; the slowest takes {slowest.TotalMilliseconds:0.0} ms");
    }
}
