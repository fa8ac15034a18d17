namespace Velmoor.Game.Shop.Offers.Views;

/// <summary>Gives each active offer a button, in the manager's order and before whatever else its object holds.</summary>
public sealed class PopupBundleButtons : Component
{
    private readonly List<PopupBundleButton> _buttons = [];

    protected override void OnActivated()
    {
        PopupBundleManager.OnActiveBundlesChanged += RefreshPopupBundleButtons;
        RefreshPopupBundleButtons();
    }

    protected override void OnDeactivated() => PopupBundleManager.OnActiveBundlesChanged -= RefreshPopupBundleButtons;

    private void RefreshPopupBundleButtons()
    {
        var shown = PopupBundleManager.Instance?.GetActiveBundles().FindAll(static data => !data.HideMenuButton) ?? [];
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
}
