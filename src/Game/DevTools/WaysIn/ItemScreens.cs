/*
 * Opens the reward, bag and crafting screens by scene name, and builds a scene where loot keeps
 * falling. Bag and crafting scenes first stock the account through Give and then pop up a template
 * through Open, so that the view finds the goods when it is made. The chest and reward scenes run
 * one and the same reward code through two different views. The loot scene is built on
 * MissionScene, with LootFountain throwing drops near the hero on a timer.
 */
using Velmoor.Game.Data;
using Velmoor.Game.DevTools.Buttons;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Crafting;
using Velmoor.Game.Items.Drops;
using Velmoor.Game.Items.Inventory;
using Velmoor.Game.Items.Purchases;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Startup;
using Velmoor.Game.Ui;

namespace Velmoor.Game.DevTools.WaysIn;

/// <summary>The screens of rewards, crafting and the bag, and loot on the ground.</summary>
internal static class ItemScreens
{
    /// <summary>Reward views are no popups and close only by taps, so they are looked at in a game of their own.</summary>
    private const int RewardMission = 6;

    /// <summary>
    /// A reward code is a row of entries parted by semicolons, each with its argument in brackets,
    /// such as a plain amount or a key and a number. The mix of kinds puts different cards side by
    /// side in one view.
    /// </summary>
    private const string Plenty = "GetEquipment(OldRoot:8);Gold(1250000);Gems(80);GetSkill(Stomp:3);RandomUpgradeMaterial(9);GetRawItem(WarmHide:2);GetRawItem(MeadowWool:3);GetRawItem(MilkTooth:1)";

    private static CraftingData Socks => GameDataManager.Instance.GetGameDataWithID<CraftingData>(0)!;

    [ScreenScene("chest", Mission = RewardMission)]
    private static void OpenChest() => GetItemHandler.GetItemsFromCode(GetItemsData.FetchGetItemList(Plenty), GetItemHandler.ChestView);

    [ScreenScene("reward", Mission = RewardMission)]
    private static void OpenReward() => GetItemHandler.GetItemsFromCode(GetItemsData.FetchGetItemList(Plenty), GetItemHandler.QuickView);

    [ScreenScene("bag")]
    private static void OpenBag()
    {
        Give("Gold(98765432);Gems(640);SilverKey(3);RandomUpgradeMaterial(90)");
        // IDs 5 to 29 get amounts that look random but are the same on each run: ID 5 gives 475,
        // ID 11 gives 2,299, and ID 12 wraps round from 2,736 to 436. None of these IDs comes out
        // at zero.
        foreach (var material in GameDataManager.Instance.GetAllGameData<RawItemData>()!.Where(static row => row.ID is > 4 and < 30))
            ItemSystem.GetRawItem(material.ID, material.ID * material.ID * 19 % 2300);
        Open(nameof(InventoryOverview));
    }

    [ScreenScene("material")]
    private static void OpenMaterial() => ItemInfoView.Show(RawItemData.Find("BoarLeather")!, amount: 12);

    [ScreenScene("crafting")]
    private static void OpenCrafting()
    {
        Give("Gold(900);GetRawItem(MeadowWool:14);GetRawItem(RiverPebble:1);GetRawItem(UniversalRawMaterial:6);GetRawItem(MilkTooth:2)");
        Open(nameof(CraftingView));
    }

    [ScreenScene("craft-quantity")]
    private static void OpenQuantity()
    {
        Give("Gold(900);GetRawItem(MeadowWool:1);GetRawItem(UniversalRawMaterial:30)");
        // The callback ignores the chosen quantity, so confirming here crafts nothing.
        Open(nameof(CraftQuantitySelectionView)).Get<CraftQuantitySelectionView>().SetView(Socks, static _ => { });
    }

    [ScreenScene("craft-confirmation")]
    private static void OpenCraftConfirmation()
    {
        Give("GetRawItem(UniversalRawMaterial:30)");
        // The order is made for the largest quantity, and the last row of its recipe is taken as
        // the universal material. The recipe must yield at least one row, or the index throws. The
        // confirm callback is empty, so nothing is crafted.
        var universal = new CraftOrder(Socks, CraftOrder.MaximumCraftQuantity).GetRecipeItemViewData()[^1];
        PurchaseConfirmationView.Open(PurchaseConfirmationView.Craft)
            ?.SetCraftConfirmation(Translate.T("Common_Confirm"), universal, static () => { });
    }

    [ScreenScene("recipe-shop")]
    private static void OpenRecipeShop()
    {
        Give("RecipeToken(3)");
        Open(nameof(CraftmanShopView));
    }

    /// <summary>
    /// A template of its own rather than a ScreenScene, because it adds a component and a button
    /// panel to the root beside the mission.
    /// </summary>
    [Template("loot", Labels = $"Scene {BootScene.Label}")]
    private static void BuildLoot(SceneObject root)
    {
        MissionScene.Build(root, missionID: 20); // no lesson pauses the game there
        root.Add<LootFountain>();
        ButtonPanel.Show(root.AddChild("DropRate", new DebugDropRate()).Object);
    }

    /// <summary>
    /// Goes the silent way, so that no reward view covers the screen which the scene is about to
    /// open.
    /// </summary>
    private static void Give(string reward) => GetItemHandler.GetItemsFromCodeSilently(GetItemsData.FetchGetItemList(reward));

    private static SceneObject Open(string template) => UIController.PopupUI(Template.Named(template), UILayers.Screens)!;

    /// <summary>Throws what a rich kill would, again and again.</summary>
    private sealed class LootFountain : Component
    {
        protected override void OnCreated() => CallEvery(0.5f, 1.2f, Throw);

        private void Throw()
        {
            // The timer runs from creation on, before there is a hero and also while areas change.
            // Those beats are passed over and the timer goes on.
            if (DropItem.Leader is not { } hero || !MissionScene.IsPlaying)
                return;

            var source = hero.Transform.Position + Vector3.UnitZ * Dice.Range(1f, 4f);
            // One large drop and seven small ones, all from a point 1 to 4 units from the hero
            // along Z.
            for (var i = 0; i < 8; i++)
                DropItemManager.DropGold(source, amount: 5, isLarge: i == 0);
            DropItemManager.DropPotion(source);
            DropItemManager.DropUpgradeMaterials(source);
            // The row is asserted to exist, so the raw item table must have one for each ID that
            // this roll can give.
            DropItemManager.DropRawItem(source, GameDataManager.Instance.GetGameDataWithID<RawItemData>(Dice.Range(3, 12))!, amount: 1);
        }
    }
}
