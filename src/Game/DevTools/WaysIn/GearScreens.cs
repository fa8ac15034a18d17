/*
 * Opens the equipment screens by scene name, after Wardrobe has put pieces on the leader or into
 * the bag. Wear is used for what the leader has on, Give for what only lies in the bag, and both
 * return the piece for further changes. FillBag is the common stock of the list, merge and preset
 * scenes. It rolls tiers and spares with Dice, so a scene that depends on a certain piece gives
 * that piece itself.
 */
using Velmoor.Game.Data;
using Velmoor.Game.Gear.Details;
using Velmoor.Game.Gear.Inventory;
using Velmoor.Game.Gear.Merging;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Items;
using Velmoor.Game.Save;
using Velmoor.Game.Ui;

namespace Velmoor.Game.DevTools.WaysIn;

/// <summary>The equipment screen and all that opens over it.</summary>
internal static class GearScreens
{
    private static int Leader => PartySaveData.LeaderID;

    [ScreenScene("equipment")]
    private static void OpenEquipment()
    {
        FillBag();
        InventoryController_Unique.Open();
    }

    [ScreenScene("piece")]
    private static void OpenPiece()
    {
        Wardrobe.Wear("BeeVeil", tier: 2);
        Wardrobe.Wear("BeeGloves");
        UniqueEquipmentCard_DetailView.Open(null)?.Bind(Wardrobe.Give("BeeCoat", tier: 4), Leader);
    }

    /// <summary>A weapon at its last level, while a rarer one waits in the bag.</summary>
    [ScreenScene("piece-at-end")]
    private static void OpenAtEnd()
    {
        Wardrobe.Give("BreadKnife", tier: 2);
        var sword = Wardrobe.Wear("WoodenSword", tier: 1);
        // The level is set before Bind, so that the card is filled from a sword already at level
        // 19.
        sword.SetLevel(19, invoke: false);
        UniqueEquipmentCard_DetailView.Open(null)?.Bind(sword, Leader);
    }

    [ScreenScene("discard")]
    private static void OpenDiscard()
    {
        // The detail view has to be open before Scene.Get can find it. Invoking the button's own
        // click then takes the same way as a tap on it.
        OpenPiece();
        Scene.Get<UniqueEquipmentCard_DetailView>().DeleteButton.OnClick.Invoke();
    }

    [ScreenScene("piece-preview")]
    private static void OpenPreview() => UniqueEquipmentCard_DetailView.Open(null)?.BindPreview(Wardrobe.RowOf("Pocket"), Leader, tier: 2, level: 0);

    [ScreenScene("piece-outdated")]
    private static void OpenOutdated()
    {
        var piece = Wardrobe.Give("BreadKnife", tier: 7);
        // Replaces the key of a saved affix, so that the card meets a piece whose save does not
        // match what it was given. The piece must have at least one affix, or the index throws.
        piece.SavedAffixes[0].Key = "MaxHealth_0";
        UniqueEquipmentCard_DetailView.Open(null)?.Bind(piece, Leader);
    }

    [ScreenScene("merge")]
    private static void OpenMerge()
    {
        FillBag();
        // The three rings are in the bag before the view opens. Only two are picked, the target
        // first and then its food, while StampRing stays behind as an unpicked piece.
        var (target, food) = (Wardrobe.Give("Doughnut", tier: 4), Wardrobe.Give("OnionRing", tier: 3));
        Wardrobe.Give("StampRing", tier: 3);
        var view = OpenMergeView();
        view.Pick(target);
        view.Pick(food);
    }

    [ScreenScene("merge-all")]
    private static void OpenMergeAll()
    {
        FillBag();
        OpenMergeView().PreviewMergeAll();
    }

    [ScreenScene("presets")]
    private static void OpenPresets()
    {
        var hero = HeroSaveData.Find(Leader)!;
        // Saved before FillBag puts other pieces on the leader, and the second preset after it, so
        // the two hold different clothes. Their names try the label with markup in the text and
        // with 32 wide letters.
        hero.SaveCurrentEquipmentAsPreset("<b>Sunday</b> best");
        FillBag();
        hero.SaveCurrentEquipmentAsPreset(new string('W', 32));
        InventoryController_Unique.Open()?.OpenPresets();
    }

    private static UniqueEquipmentMergeView OpenMergeView() =>
        UIController.PopupUI(Template.Named(UniqueEquipmentMergeView.TemplateName), UILayers.Details)!.Get<UniqueEquipmentMergeView>();

    /// <summary>A well-dressed leader, a second hero, and pieces of all rarities with some to spare.</summary>
    private static void FillBag()
    {
        HeroSaveData.UnlockHero(1);
        ItemSystem.GetCurrency(CurrencyType.WeaponScroll, 20);
        foreach (var (key, tier) in new[] { ("PostCap", 2), ("BeeCoat", 4), ("BreadKnife", 7), ("QueensLocket", 10), ("Pocket", 1) })
            Wardrobe.Wear(key, tier);
        // Takes the rows at positions 0, 4, 8 and so on, which gives variety without filling the
        // bag with the whole table.
        foreach (var row in GameDataManager.Instance.GetAllGameData<EquipmentData>()!.Where((_, i) => i % 4 == 0))
        {
            Wardrobe.Give(row.Key, tier: Dice.Range(0, 11)).Edit(piece => piece.Favourited = Dice.Range(0, 5) == 0);
            // A roll of zero or less gives no spares, so many pieces stay single. A roll of 3
            // gives three, and only the last of them, where the count is down to 1, is marked new.
            for (var spare = Dice.Range(-3, 5); spare > 0; spare--)
                Wardrobe.Give(row.Key).isNew = spare == 1;
        }
    }
}
