/*
 * Times whole seconds of play with 140 drops lying, with coins falling as well, and with no drops
 * at all. The wool has to last through the first two measurements and be cleared before the third,
 * whose result is subtracted from the second.
 */
using Velmoor.Game.Data;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Heroes;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Drops;
using Velmoor.Game.Items.Rows;

namespace Velmoor.Bench;

internal static class Drops
{
    private const int FramesASecond = 60;
    private const int Seconds = 20;

    [Measurement("drops")]
    private static void Run()
    {
        using var game = MissionScene.Play(1);
        game.Run(1f);
        var hero = PartyManager.Instance!.LeaderHeroPlayer!.Transform.Position;

        DropItemManager.Instance!.DefaultDropLifetimeSeconds = float.MaxValue;
        var wool = GameDataManager.Instance.GetGameDataWithKey<RawItemData>("MeadowWool")!;
        DropItemManager.Instance.MaxManagedDropItems = 0;
        // Fourteen to a row, ten rows: drop 30 lands at x = 2 - 7 = -5 and z = 3 + 2 = 5 from the
        // hero.
        for (var i = 0; i < 140; i++)
            DropItemManager.DropRawItem(hero, wool, 1).PlayDropAnimation(hero + new Vector3(i % 14 - 7f, 0f, 3f + i / 14));
        game.Run(1f);
        Meter.Print("a second with 140 drops lying", () => PlayASecond(game), Seconds);
        var busy = Meter.Print("a second in which 20 coins also drop, are picked up and saved", () => PlayASecond(game, coinsAt: hero), Seconds);

        DropItem.ClearAllDropItems();
        var bare = Meter.Print("a second without drops", () => PlayASecond(game), Seconds); // last, when the compiler has long warmed up
        // The results are microseconds a second of play: a difference of 30,000 is 500 a frame,
        // printed as 0.500 ms.
        Console.WriteLine($"  drops cost {(busy - bare) / FramesASecond / 1000:0.000} ms a frame");
    }

    /// <summary>A whole second, so that clean-up and saving, which come only now and then, are in every round.</summary>
    private static void PlayASecond(GameHost game, Vector3? coinsAt = null)
    {
        for (var frame = 0; frame < FramesASecond; frame++)
        {
            // Every third of 60 frames makes 20 coins; without a place none fall.
            if (coinsAt is { } place && frame % 3 == 0)
                DropItemManager.DropGold(place, 1, autoPickUp: true);
            game.Step(1f / FramesASecond);
        }
    }
}
