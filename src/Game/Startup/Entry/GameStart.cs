using Velmoor.Game.Actors.Bars;
using Velmoor.Game.CampCombat;
using Velmoor.Game.EndlessDungeon;
using Velmoor.Game.Heroes;
using Velmoor.Game.Hud;
using Velmoor.Game.Levels;
using Velmoor.Game.Shop.Offers.Rounds;
using Velmoor.Game.Startup.Announcements;
using Velmoor.Game.Startup.Records;
using Velmoor.Game.Startup.Views;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Startup.Entry;

/// <summary>Turns an open account into a running game: hero, HUD and area.</summary>
internal static class GameStart
{
    public static async Task StartGame(GameManager game)
    {
        var stage = "new save";
        try
        {
            if (!await EnsurePlayableAccountSaveAsync(game))
                return;

            stage = "level and party";
            var levels = game.Object.GetInChildren<LevelManager>();
            levels.Initialize();
            PartyManager.Instance!.Initialize();

            stage = "HUD";
            var topPanel = AddToHud("TopPanel", UILayers.Details);
            var menuButtons = AddToHud("MenuButtons", UILayers.Hud);
            StatsBarBoss.BindMenuButtons(MenuButtonsManager.Instance);
            EndlessDungeonFeature.Initialize(menuButtons);

            stage = "area";
            var camp = await CampCombatFeature.InitializeAsync(menuButtons);
            if (camp is not null)
                camp.StartEntryFlow();
            else
                levels.ResumeLevel();

            var playerInfo = AddToHud("PlayerInfoView", UILayers.Hud);
            camp?.RegisterSelectionHud(topPanel, playerInfo);
            SplashScreen.Close();

            if (camp is not null)
                await camp.CompleteStartupSelectionAsync();

            stage = "game start";
            GameManager.NotifyGameStart();
        }
        catch (Exception failure)
        {
            SplashScreen.Open(); // it may have gone already, and only it shows a block
            EntryBlock.BlockForException(EntryBlock.StartFailed, stage, failure);
            return;
        }

        while (PopUPMenuUI_IAPDailyReward.IsPendingOrOpen)
            await Task.Yield();

        await AnnouncementView.TryShowIfNeeded(PlayerSaveData.GetPlayerSaveData()!);
    }

    /// <returns>False when entry was blocked.</returns>
    private static async Task<bool> EnsurePlayableAccountSaveAsync(GameManager game)
    {
        if (!game.isNewSave)
            return AccountCompleteness.EnsureExistingAccountSaveCompleteBeforeWrites();

        await NewSave.FinishAsync();
        return true;
    }

    private static SceneObject AddToHud(string template, int layer) =>
        Template.Named(template).Instantiate(UIController.GetRectTransformWithLayer(layer));
}
