using Velmoor.Engine.Ui;
using Velmoor.Game.Data;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Levels.Regions;

/// <summary>Shows a region on its way to this device. Only its own buttons end it.</summary>
public sealed class RegionContentDownloadView : PopUpView, IUIBackNavigationGuard
{
    private Action? _onCancel;
    private Action? _onRetry;

    public required Label Title { get; init; }
    public required Label Status { get; init; }
    public required Bar Progress { get; init; }
    public required Button Cancel { get; init; }
    public required Button Retry { get; init; }

    /// <summary>Null while there is no interface to show it in.</summary>
    public static RegionContentDownloadView? Open() => UIController.IsInitialized
        ? UIController.PopupUI(Template.Named(RegionContentService.DownloadViewAddress), UILayers.Overlays, fadeOtherUIs: true)
            ?.Get<RegionContentDownloadView>()
        : null;

    public bool CanCloseWithBackNavigation() => false;

    public void Bind(string regionKey, Action onCancel, Action onRetry)
    {
        _onCancel = onCancel;
        _onRetry = onRetry;
        Title.Text = RegionContentText.GetTitle(RegionContentText.GetRegionName(regionKey));
        SetProgress(new RegionContentProgress(RegionContentStatus.Downloading));
    }

    public void SetProgress(RegionContentProgress progress)
    {
        Status.Text = RegionContentText.GetStatus(progress.Status, progress.Message);
        Progress.Caption.Text = RegionContentText.FormatBytes(progress.DownloadedBytes, progress.TotalBytes);
        Progress.Value = progress.Percent;
        Retry.Object.Active = progress.Status
            is not (RegionContentStatus.Installed or RegionContentStatus.Downloading or RegionContentStatus.Canceled);
        Cancel.Object.Active = progress.Status != RegionContentStatus.Installed;
    }

    private void HandleCancel() => _onCancel?.Invoke();

    private void HandleRetry() => _onRetry?.Invoke();

    [Template(RegionContentService.DownloadViewAddress)]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "");
        window.Close.Object.Active = false;
        var status = window.Text("", "Status", Letters.Centered);
        var progress = window.Bar("Progress");
        var buttons = window.Row("Buttons");
        var view = window.AsPopup(new RegionContentDownloadView
        {
            Title = window.Title,
            Status = status,
            Progress = progress,
            Cancel = buttons.Button("Cancel", "RegionContent/Cancel", Meaning.Danger),
            Retry = buttons.Button("Retry", "RegionContent/Retry", Meaning.Go),
        });
        view.Cancel.OnClick.Wire(view.HandleCancel);
        view.Retry.OnClick.Wire(view.HandleRetry);
    }
}

/// <summary>The words of the download view.</summary>
public static class RegionContentText
{
    public static string GetTitle(string regionKey) => Translate.T("RegionContent/Title", regionKey);

    /// <summary>A region is called after the area that one enters first.</summary>
    public static string GetRegionName(string regionKey) =>
        GameDataManager.Instance.GetAllGameData<AreaData>()?.FirstOrDefault(area => area.ContentRegionKey == regionKey) is { } area
            ? AreaData.GetTranslatedAreaName(area.Key)
            : regionKey;

    public static string GetStatus(RegionContentStatus status, string? detail)
    {
        var text = Translate.T($"RegionContent/Status_{(Enum.IsDefined(status) ? status : RegionContentStatus.Downloading)}");
        return string.IsNullOrWhiteSpace(detail) ? text : $"{text}\n{detail}";
    }

    public static string FormatBytes(long downloadedBytes, long totalBytes) =>
        totalBytes < 1 ? "" : PlayerCulture.Write($"{ToMegabytes(downloadedBytes):0.0} / {ToMegabytes(totalBytes):0.0} MB");

    public static float ToMegabytes(long bytes) => Math.Max(0, bytes) / 1048576f;
}
