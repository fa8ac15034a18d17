using Velmoor.Engine.Ui;

namespace Velmoor.Game.Shop.Offers.Views;

/// <summary>
/// Gives each active offer a button, in the manager's order and before whatever else its object holds. Of the parcels only the newest
/// has one: the shop keeps them all.
/// </summary>
public sealed class PopupBundleButtons : Component
{
    // Below them stand the cards of what is at work on the hero. A second column lies over the camp's bar in an upright window.
    private const int RowsUpright = 6, RowsWide = 4;

    private readonly List<PopupBundleButton> _buttons = [];

    public required GridLayout Grid { get; init; }

    protected override void OnActivated()
    {
        PopupBundleManager.OnActiveBundlesChanged += RefreshPopupBundleButtons;
        RefreshPopupBundleButtons();
    }

    protected override void OnFrameUpdate() => Grid.Rows = Canvas.IsWindowWide ? RowsWide : RowsUpright;

    protected override void OnDeactivated() => PopupBundleManager.OnActiveBundlesChanged -= RefreshPopupBundleButtons;

    private void RefreshPopupBundleButtons()
    {
        var shown = PopupBundleManager.Instance?.GetActiveBundles().FindAll(static data => !data.HideMenuButton) ?? [];
        var newestParcel = shown.FindLast(IsParcel);
        shown.RemoveAll(data => IsParcel(data) && data != newestParcel);
        foreach (var stale in _buttons.FindAll(button => !shown.Contains(button.Bundle)))
        {
            _buttons.Remove(stale);
            stale.Object.Destroy();
        }

        foreach (var (place, data) in shown.Index())
        {
            if (_buttons.Find(known => known.Bundle == data) is not { } button)
                _buttons.Add(button = PopupBundleButton.Add(Object, data));
            button.Object.SiblingIndex = place;
            button.RefreshButton();
        }
    }

    private static bool IsParcel(PopupBundleData data) => data.MenuButtonStyle == PopupBundleMenuButtonStyle.ChapterBundle;
}
