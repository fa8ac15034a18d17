using Velmoor.Game.Actors.Bars;
using Velmoor.Game.CampCombat;
using Velmoor.Game.EndlessDungeon;
using Velmoor.Game.Heroes;
using Velmoor.Game.Hud;
using Velmoor.Game.Levels;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Missions.Tutorial;
using Velmoor.Game.Shop.Shows;
using Velmoor.Game.Startup.Announcements;
using Velmoor.Game.Startup.Records;
using Velmoor.Game.Startup.Views;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Startup.Entry;

/// <summary>
/// Turns an open account into a running game: hero, HUD and area. When another device takes the account, all that was begun
/// here is void, so the game is taken down, and starts anew with the account that comes back.
/// </summary>
internal static class GameStart
{
    [ThreadStatic] private static List<SceneObject>? _hud;
    [ThreadStatic] private static int _attempt; // grows when the game is taken down: a start that was under way must end

    public static async Task StartGame(GameManager game)
    {
        var stage = "new save";
        var attempt = _attempt;
        try
        {
            if (!await EnsurePlayableAccountSaveAsync(game) || attempt != _attempt)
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
            if (attempt != _attempt)
                return;
            if (camp is not null)
                camp.StartEntryFlow();
            else
                levels.ResumeLevel();

            var playerInfo = AddToHud("PlayerInfoView", UILayers.Hud);
            camp?.RegisterSelectionHud(topPanel, playerInfo);
            SplashScreen.Close();

            if (camp is not null)
                await camp.CompleteStartupSelectionAsync();
            if (attempt != _attempt)
                return;

            stage = "game start";
            GameManager.NotifyGameStart();
        }
        catch (Exception failure)
        {
            SplashScreen.Open(); // it may have gone already, and only it shows a block
            EntryBlock.BlockForException(EntryBlock.StartFailed, stage, failure);
            return;
        }

        await AnnouncementView.FetchAsync();
    }

    /// <summary>
    /// Removes whatever knows the account as it was: open screens, lessons, queues, the HUD. The area only stands still, until
    /// the next one takes its place. Suspend writes first, for some screens store something when they close.
    /// </summary>
    public static void TakeDown(GameManager game)
    {
        _attempt++;
        LevelManager.Instance?.Suspend();
        foreach (var part in (ReadOnlySpan<SceneObject?>)[FindAccountManagers(game), CampCombatFeature.Instance?.Object, .. _hud ?? []])
            part.OrNull()?.DestroyNow();
        _hud = null;
        UIController.RemoveScreens(except: SplashScreen.Shown);
        Scene.Find<ClipView>()?.Object.DestroyNow(); // it lies above all layers
        TutorialChestPurchase.ResetSession();
        TutorialSaveData.ResetFirstEnemyDefeatSessionClaims();
    }

    /// <summary>Brings back the managers that went with the last game.</summary>
    public static void EnsureAccountManagers(GameManager game)
    {
        if (FindAccountManagers(game) is null)
            Template.Named(BootScene.AccountManagers).Instantiate(game.Object);
    }

    private static SceneObject? FindAccountManagers(GameManager game) =>
        game.Object.Children.FirstOrDefault(static child => child.Template?.Name == BootScene.AccountManagers);

    /// <returns>False when entry was blocked.</returns>
    private static async Task<bool> EnsurePlayableAccountSaveAsync(GameManager game)
    {
        if (!game.isNewSave)
            return AccountCompleteness.EnsureExistingAccountSaveCompleteBeforeWrites();

        await NewSave.FinishAsync();
        return true;
    }

    private static SceneObject AddToHud(string template, int layer)
    {
        var part = Template.Named(template).Instantiate(UIController.GetRectTransformWithLayer(layer));
        (_hud ??= []).Add(part);
        return part;
    }
}
