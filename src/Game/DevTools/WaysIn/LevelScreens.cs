/*
 * Opens the screens for a fallen hero, for travel and for areas that fail to load. The game-over
 * and retry scenes need a running LevelManager, and the two game-over ones differ only in whether
 * a revival is offered. The other scenes open their view directly and, where it needs content,
 * fill it with fixed values.
 */
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.KeyDungeon;
using Velmoor.Game.Levels.Regions;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Levels.Views;
using Velmoor.Game.Levels.WorldMap;
using Velmoor.Game.Ui;

namespace Velmoor.Game.DevTools.WaysIn;

/// <summary>The screens that come with a fall, or with an area that does not come.</summary>
internal static class LevelScreens
{
    [ScreenScene("revive")]
    private static void OpenRevive() => LevelManager.Instance!.ShowGameOverView(canRevive: true);

    [ScreenScene("respawn")]
    private static void OpenRespawn() => LevelManager.Instance!.ShowGameOverView(canRevive: false);

    /// <summary>
    /// The method is handed over and not called: the hero returns to the waystone only when the
    /// view invokes it. The LevelManager is looked up at once, however, so it must exist when the
    /// scene opens.
    /// </summary>
    [ScreenScene("area-retry")]
    private static void OpenRetry() => AreaRetryView.Open(LevelManager.Instance!.ReturnToLastWaystone);

    [ScreenScene("map")]
    private static void OpenMap() => AreaSwitchController.Open();

    [ScreenScene("act-map")]
    private static void OpenActMap() => UIController.PopupUI(Template.Named(nameof(AreaView_AreaSelect)), UILayers.Screens);

    [ScreenScene("voyage")]
    private static void OpenVoyage() =>
        UIController.PopupUI(Template.Named(nameof(VoyageCompleteView)), UILayers.Screens)?.Get<VoyageCompleteView>().SetView(12, isNewRecord: true);

    [ScreenScene("key-dungeon")]
    private static void OpenKeyDungeon() => UIController.PopupUI(Template.Named(nameof(KeyDungeonEntranceView)), UILayers.Screens)
        ?.Get<KeyDungeonEntranceView>().Bind(AreaData.Find("NorthernForest")!);

    [ScreenScene("download")]
    private static void OpenDownload()
    {
        var view = RegionContentDownloadView.Open()!;
        // Cancel and retry both just destroy the view, so neither button touches a real download.
        // Progress is set after Bind, once the view knows its region.
        view.Bind("long_wood", onCancel: view.Object.Destroy, onRetry: view.Object.Destroy);
        view.SetProgress(new RegionContentProgress(RegionContentStatus.LowStorage, 9_000_000, 24_000_000));
    }
}
