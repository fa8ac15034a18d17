using Velmoor.Game.Actors;
using Velmoor.Game.DevTools;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Items;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Ui;

namespace Velmoor.Bench;

internal static class Hud
{
    [Measurement("hud")]
    private static void Run()
    {
        using var game = MissionScene.Play(17);
        game.Run(3f);
        Meter.Print("a quiet frame with the HUD", () => game.Step());
        Console.WriteLine($"  {CountAllocatingFrames(game, 600)} of 600 quiet frames allocate; the clocks write a new text each second");
        MeasureWithoutHud(game);
        Meter.Print("what a kill tells: experience, a coin, the mission's progress", () =>
        {
            PartySaveData.GetPartySaveData().AddExperience(1);
            ItemSystem.GetCurrency(CurrencyType.Gold, 1);
            MainMissionSaveData.NotifyMainMissionProgressChanged();
        });

        var hero = PartyManager.Instance!.LeaderHeroPlayer!;
        var foes = new Queue<Enemy>(Enumerable.Range(0, 250).Select(_ => Arena.AddFoe(at: hero.Transform.Position + Vector3.UnitZ * 20f)));
        Meter.Print("the fall of a foe, with all its listeners", () => foes.Dequeue().KillGameActor(null));
    }

    private static int CountAllocatingFrames(GameHost game, int frames) => Enumerable.Range(0, frames).Count(_ =>
    {
        var before = GC.GetAllocatedBytesForCurrentThread();
        game.Step();
        return GC.GetAllocatedBytesForCurrentThread() > before;
    });

    private static void MeasureWithoutHud(GameHost game)
    {
        UIController.GetRectTransformWithLayer(UILayers.Hud)!.Active = false;
        UIController.GetRectTransformWithLayer(UILayers.Details)!.Active = false;
        Meter.Print("a quiet frame without it", () => game.Step());
        UIController.GetRectTransformWithLayer(UILayers.Hud)!.Active = true;
        UIController.GetRectTransformWithLayer(UILayers.Details)!.Active = true;
    }
}
