using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Regions;
using Velmoor.Game.Levels.Views;

namespace Velmoor.Game.DevTools.WaysIn;

/// <summary>The screens that come with a fall, or with an area that does not come.</summary>
internal static class LevelScreens
{
    [ScreenScene("revive")]
    private static void OpenRevive() => LevelManager.Instance!.ShowGameOverView(canRevive: true);

    [ScreenScene("respawn")]
    private static void OpenRespawn() => LevelManager.Instance!.ShowGameOverView(canRevive: false);

    [ScreenScene("area-retry")]
    private static void OpenRetry() => AreaRetryView.Open(LevelManager.Instance!.ReturnToLastWaystone);

    [ScreenScene("download")]
    private static void OpenDownload()
    {
        var view = RegionContentDownloadView.Open()!;
        view.Bind("long_wood", onCancel: view.Object.Destroy, onRetry: view.Object.Destroy);
        view.SetProgress(new RegionContentProgress(RegionContentStatus.LowStorage, 9_000_000, 24_000_000));
    }
}
