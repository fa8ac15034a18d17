using Velmoor.Game.Data;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Heroes;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Rows;

namespace Velmoor.Bench;

internal static class Drops
{
    [Measurement("drops")]
    private static void Run()
    {
        using var game = MissionScene.Play(1);
        game.Run(1f);
        var hero = PartyManager.Instance!.LeaderHeroPlayer!.Transform.Position;
        Meter.Print("three frames without drops", () => Step(game));

        var wool = GameDataManager.Instance.GetGameDataWithKey<RawItemData>("MeadowWool")!;
        DropItemManager.Instance!.MaxManagedDropItems = 0;
        for (var i = 0; i < 140; i++)
            DropItemManager.DropRawItem(hero, wool, 1).PlayDropAnimation(hero + new Vector3(i % 14 - 7f, 0f, 3f + i / 14));
        game.Run(1f);
        Meter.Print("three frames with 140 drops lying", () => Step(game));
        Meter.Print("three frames in which a coin also drops and one is picked up", () =>
        {
            DropItemManager.DropGold(hero, 1, autoPickUp: true);
            Step(game);
        });
    }

    /// <summary>A twentieth of a second.</summary>
    private static void Step(GameHost game)
    {
        for (var i = 0; i < 3; i++)
            game.Step(1f / 60f);
    }
}
