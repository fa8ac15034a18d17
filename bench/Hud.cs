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
    private const int CountedFrames = 600;
    private const int Falls = 200;

    [Measurement("hud")]
    private static void Run()
    {
        MeasureQuietFrames(hasHud: true);
        MeasureQuietFrames(hasHud: false);

        using var game = MissionScene.Play(17);
        Meter.Print("what a kill tells: experience, a coin, the mission's progress", () =>
        {
            PartySaveData.GetPartySaveData().AddExperience(1);
            ItemSystem.GetCurrency(CurrencyType.Gold, 1);
            MainMissionSaveData.NotifyMainMissionProgressChanged();
        });

        var farAway = PartyManager.Instance!.LeaderHeroPlayer!.Transform.Position + Vector3.UnitZ * 20f;
        var foes = new Queue<Enemy>(Enumerable.Range(0, Meter.WarmUpRounds + Falls).Select(_ => Arena.AddFoe(at: farAway)));
        Meter.Print("the fall of a foe, with all its listeners", () => foes.Dequeue().KillGameActor(null), Falls);
    }

    /// <summary>Both games have the same seed, so the difference is the HUD's. Its clocks write a new text each second.</summary>
    private static void MeasureQuietFrames(bool hasHud)
    {
        using var game = MissionScene.Play(17);
        UIController.GetRectTransformWithLayer(UILayers.Hud)!.Active = hasHud;
        UIController.GetRectTransformWithLayer(UILayers.Details)!.Active = hasHud;
        game.Run(3f);
        Meter.Print(hasHud ? "a quiet frame with the HUD" : "a quiet frame without it", () => game.Step());
        var allocating = Enumerable.Range(0, CountedFrames).Count(_ =>
        {
            var before = GC.GetAllocatedBytesForCurrentThread();
            game.Step();
            return GC.GetAllocatedBytesForCurrentThread() > before;
        });
        Console.WriteLine($"    {allocating} of {CountedFrames} frames allocate");
    }
}
