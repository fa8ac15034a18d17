/*
 * Fills the bag of a player in mission 7, then times the opening of two screens, the planning of a
 * merge, and frames with the bag at rest and in motion. The pieces must be given first, since
 * everything after works on them. The last two measurements share one equipment screen that stays
 * open.
 */
using Velmoor.Engine.Hosting;
using Velmoor.Engine.Scenes;
using Velmoor.Engine.Ui;
using Velmoor.Game.Data;
using Velmoor.Game.DevTools;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Gear.Inventory;
using Velmoor.Game.Gear.Merging;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Ui;

namespace Velmoor.Bench;

/// <summary>The equipment screens of a player who never throws anything away.</summary>
internal static class Bags
{
    private const int Pieces = 2_000;
    private const int Frames = 3_600; // a minute: the HUD behind the screen asks the database now and then, which must weigh the same in both

    [Measurement("bag")]
    private static void Run()
    {
        using var game = MissionScene.Play(7);
        var rows = GameDataManager.Instance.GetAllGameData<EquipmentData>()!.ToList();
        // Five of every seven pieces get tier 0 and two get tier 1: for i = 12, 12 % 7 = 5 and 5 /
        // 5 = 1.
        for (var i = 0; i < Pieces; i++)
            Wardrobe.Give(rows[i % rows.Count].Key, tier: i % 7 / 5);
        game.Run(1f);

        Meter.Print($"the equipment screen opens over {Pieces:N0} pieces, and closes", () => OpenAndClose(game, InventoryController_Unique.TemplateName), rounds: 30);
        Meter.Print("the merge screen opens, and closes", () => OpenAndClose(game, UniqueEquipmentMergeView.TemplateName), rounds: 30);
        Meter.Print("merge-all plans", () => EquipmentMergeAllService.BuildCurrentPlan(), rounds: 30);

        var scroll = InventoryController_Unique.Open()!.Bag.Get<ScrollView>();
        game.Run(1f);
        Meter.Print("a frame with the bag at rest", () => game.Step(), Frames);
        scroll.VerticalPosition = 0.5f; // where most cards are in use
        game.Step();
        var speed = 6000f;
        Meter.Print("a frame in which the bag scrolls by half a row", () =>
        {
            // Turns around within a tenth of either end and otherwise keeps its direction, so the
            // bag never comes to rest at an edge.
            speed = scroll.VerticalPosition < 0.1f ? -6000f : scroll.VerticalPosition > 0.9f ? 6000f : speed;
            scroll.Velocity = new Vector2(0f, speed);
            game.Step();
        }, Frames);
    }

    private static void OpenAndClose(GameHost game, string template)
    {
        var screen = UIController.PopupUI(Template.Named(template), UILayers.Screens);
        game.Step();
        UIController.TryCloseUIImmediately(screen, UICleanupPolicy.None);
    }
}
