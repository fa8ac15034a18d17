using Velmoor.Engine.Ui;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Gear.Inventory;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Save;

namespace Velmoor.Game.Tests.Gear;

/// <summary>What the tests of the equipment screens share.</summary>
internal static class GearGame
{
    public static HeroSaveData Leader => HeroSaveData.Find(PartySaveData.GetPartySaveData().LeaderHeroID)!;
    public static List<UniqueEquipmentSaveData> Bag => SaveHandler.GetAll<UniqueEquipmentSaveData>().FindAll(piece => !piece.IsWorn);

    /// <summary>Pim with his wooden sword and nothing else, before the lesson.</summary>
    public static GameHost Start()
    {
        var game = MissionScene.Play(6);
        Bag.ForEach(SaveHandler.Remove);
        return game;
    }

    public static InventoryController_Unique OpenEquipment(this GameHost game)
    {
        var screen = InventoryController_Unique.Open()!;
        game.Run(0.3f);
        return screen;
    }

    /// <summary>Gives what each tap opens or closes the time to do so.</summary>
    public static void TapThrough(this GameHost game, params string[] names)
    {
        foreach (var name in names)
        {
            game.Tap(name);
            game.Run(0.35f);
        }
    }
}
