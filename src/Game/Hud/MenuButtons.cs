using Velmoor.Engine.Ui;
using Velmoor.Game.CampCombat.Views;
using Velmoor.Game.EndlessDungeon;
using Velmoor.Game.EndlessDungeon.Views;
using Velmoor.Game.Gear.Inventory;
using Velmoor.Game.Heroes.Views.Skills;
using Velmoor.Game.Heroes.Views.Upgrades;
using Velmoor.Game.Hud.Badges;
using Velmoor.Game.Items.Crafting;
using Velmoor.Game.Items.FlyOuts;
using Velmoor.Game.Items.Inventory;
using Velmoor.Game.Levels.WorldMap;
using Velmoor.Game.Missions.Dailies;
using Velmoor.Game.Missions.Views;
using Velmoor.Game.Missions.Wanted;
using Velmoor.Game.Shop.Buffs;
using Velmoor.Game.Shop.Gifts;
using Velmoor.Game.Shop.Offers.Views;
using Velmoor.Game.Shop.Passes.Views;
using Velmoor.Game.Shop.Views;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

using static Velmoor.Game.Hud.MissionUnlockBinding;

namespace Velmoor.Game.Hud;

/// <summary>What lies around the play area. A boss fight hides its direct children, but for the mission and the wanted poster.</summary>
internal static class MenuButtons
{
    private const int BuffsMission = 8;
    private const int HeroesForSaleMission = 15;

    [Template("MenuButtons")]
    private static void Build(SceneObject root)
    {
        Box.Of(root).CoversWindow = true;
        var camps = HudLayout.CampBar.Put(CampCombatMenuBar.Add(root)); // first: a reached mission may grow over it
        var mission = HudLayout.Mission.Put(Template.Named("MainMissionPanel").Instantiate(root).Get<MainMissionPanel>());
        var wanted = HudLayout.Wanted.Put(WantedButton.Add(root));

        var barLook = Palette.Chip with { Radius = 39f, HasShadow = true };
        var bar = HudLayout.MenuBar.Put(root.AddChild("Bar", new Panel { Look = barLook }).Sized()).Object;
        bar.Add(new RowLayout { Spacing = 6f, Padding = 12f });
        var stats = AddToBar(bar, "Upgrades", "Upgrade", 0x5FBF45);
        stats.Opens(nameof(UpgradeView));
        MenuBadges.AddSplit<Notification_OpenStatsView>(stats);

        var skills = AddToBar(bar, "Skills", "Skills", 0x9563E6);
        skills.Opens(nameof(SkillInventoryView));
        MenuBadges.AddSplit<Notification_OpenSkillView>(skills);

        var equipment = AddToBar(bar, "Equipment", "Equipment", 0x4596E6);
        equipment.Opens(InventoryController_Unique.TemplateName);
        MenuBadges.AddSplit<Notification_HaveNewUnique>(equipment);

        var shop = AddToBar(bar, "Shop", "Shop", 0xF5A02E);
        shop.Object.Add<ShopViewPopupUIHandler>();
        shop.Object.Add(new ShopNotification { RedDot = MenuBadges.AddDot(shop.Object) });

        var bag = AddToBar(bar, "Bag", "Inventory", 0xC47A45);
        bag.Opens(nameof(InventoryOverview));
        CoinBurstTargetRegistry.Add(bag.Object, CoinBurstDestinationId.UpgradeMaterials, CoinBurstDestinationId.Keys);

        var crafting = AddToBar(bar, "Crafting", "Crafting", 0xE0604E);
        crafting.Opens(nameof(CraftingView));

        var map = AddToBar(bar, "Map", "Map", 0x2FB0A6);
        map.Opens(nameof(AreaSwitchController), UILayers.Overlays);
        FirstClearNotification.Add(map.Object);

        var features = HudLayout.Features.Put(root.AddChild("Features", new ColumnLayout { Spacing = 15f }).Sized()).Object;
        var more = MissionLockedMenuButton.Add(features, "More", "Hud/More", "Menu", 0x6A5C94);
        var dailies = MissionLockedMenuButton.Add(features, "Dailies", "Missions/DailyButton", "Calendar", 0x4596E6);
        var mainPass = BattlePassButton.Add(features, isMainPass: true);
        var resourcePass = BattlePassButton.Add(features, isMainPass: false);
        var freeGems = MissionLockedMenuButton.Add(features, "FreeGems", "ShopRelated/ShopView_Free", "Gem", 0x9563E6).Object;
        freeGems.Add(new ShopViewPopupUIHandler { ScrollTargetId = ShopView.GemsTarget });

        var buffs = HudLayout.Buffs.Put(root.AddChild("Buffs", new RowLayout { Spacing = 12f, Alignment = Spot.Bottom }).Sized()).Object;
        var blessings = TimeLimitedBuffMenuButton.Add(buffs, enemyRespawn: false);
        var respawnBuff = TimeLimitedBuffMenuButton.Add(buffs, enemyRespawn: true).Object;
        RewardWithTimerManager.Add(root, buffs);

        var offerGrid = new GridLayout { CellSize = new Vector2(144f), Spacing = new Vector2(15f) };
        var offers = HudLayout.Offers.Put(root.AddChild("Offers", offerGrid).Sized()).Object;
        offers.Add(new PopupBundleButtons { Grid = offerGrid });
        List<HeroShopButton> heroes = [HeroShopButton.Add(offers, heroID: 1), HeroShopButton.Add(offers, heroID: 3)];

        foreach (var side in new[] { features, offers, buffs })
            StepBackInFight.AddTo(side, isAtSide: true);
        foreach (var piece in new[] { mission.Object, wanted.Object })
            StepBackInFight.AddTo(piece);
        foreach (var piece in new[] { camps.Object, bar })
            StepBackInFight.AddTo(piece, isForTaps: true);

        var morePanel = TopFunctionPanel.Add(root, more);
        root.Add(new MarkLimit { Buttons = [more, dailies, equipment, skills, stats, shop, mainPass.Button, resourcePass.Button, map] });
        root.Add(new MenuButtonsManager
        {
            StatsButton = stats,
            SkillsButton = skills,
            EquipmentButton = equipment,
            ShopButton = shop,
            CraftingButton = crafting,
            MapButton = map,
            InventoryButton = bag.Box,
            InventoryArrivalFx = MissionSparks.Add(bag.Object, playsAtOnce: false, size: 0.4f),
            DailyMissionManager = DailyMissionManager.AddTo(dailies.Object),
            MapDifficultyIcon = Kit.Icon(map.Object, "Difficulty", "EnemyIcon", 60f).At(Spot.TopRight, 9f, 15f),
            Features = features,
            Offers = offers,
            Buffs = buffs,
            DailyFreeGemsButton = freeGems,
            TopFunctionPanel = morePanel,
            HeroShopButtons = heroes,
            BattlePassButtons = [mainPass, resourcePass],
            MissionUnlocks =
            [
                Covering(stats, 2, "Hud/Title_Upgrades"),
                Covering(shop, 4, "Hud/Title_Shop"),
                Covering(skills, 4, "Hud/Title_Skills"),
                Covering(map, 5, "Hud/Title_Map"),
                Covering(equipment, 6, "Hud/Title_Equipment"),
                Covering(bag, 7, "Hud/Title_Bag"), // right after the first scrolls
                Hiding(dailies, 9, "Hud/Title_Dailies"),
                Covering(crafting, 10, "Hud/Title_Crafting"),
                Hiding(mainPass.Button, 11, "Passes/Unlocked_Main"),
                Hiding(resourcePass.Button, 16, "Passes/Unlocked_Resources"),
                Hiding(morePanel.RankingButton, EndlessDungeonFeature.UnlockMissionId + 1, "Hud/Title_Ranking"),
                new(freeGems, ShopView.MissionOfFreeThings),
                new(blessings.Object, BuffsMission) { UnlockPopupIconSource = blessings.Icons[0].Icon, UnlockPopupTitleTermKey = "Shop/BuffsTitle" },
                new(respawnBuff, BuffsMission),
                .. heroes.Select(hero => new MissionUnlockBinding(hero.Object, HeroesForSaleMission)),
            ],
        });
    }

    private static MissionLockedMenuButton AddToBar(SceneObject bar, string name, string icon, uint color) =>
        MissionLockedMenuButton.Add(bar, name, "Hud/" + name, icon, color, width: 143f, height: 159f);
}
