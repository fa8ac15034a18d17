using Velmoor.Game.DevTools.WaysIn;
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
        Meter.Print("what a kill tells: experience, a coin, the mission's progress", () =>
        {
            PartySaveData.GetPartySaveData().AddExperience(1);
            ItemSystem.GetCurrency(CurrencyType.Gold, 1);
            MainMissionSaveData.NotifyMainMissionProgressChanged();
        });

        game.Run(3f);
        UIController.GetRectTransformWithLayer(UILayers.Hud)!.Active = false;
        UIController.GetRectTransformWithLayer(UILayers.Details)!.Active = false;
        Meter.Print("a quiet frame without it", () => game.Step());
    }
}
