/*
 * Listens to OnGetItems while it is active and opens the view whose number comes with the grant. A
 * chest view is spawned for each grant, a quick one is kept and bound again; a quick grant without
 * items opens nothing.
 */
using Velmoor.Game.Ui;

namespace Velmoor.Game.Items.RewardViews;

/// <summary>Opens the view that a grant asks for. It is a part of "GameUi".</summary>
internal sealed class RewardViewHost : Component
{
    private GetItemView? _quickView;

    protected override void OnActivated() => GetItemHandler.OnGetItems += SetGetItemView;

    protected override void OnDeactivated() => GetItemHandler.OnGetItems -= SetGetItemView;

    private void SetGetItemView(List<GameItem> items, int viewID)
    {
        if (viewID == GetItemHandler.ChestView)
        {
            UIController.SpawnItemView("GetItemView_Chest").Bind(items);
        }
        else if (viewID == GetItemHandler.QuickView && items.Count > 0)
        {
            _quickView = _quickView.OrNull() ?? UIController.SpawnItemView("GetItemView_Quick");
            _quickView.Object.SetParent(UIController.GetItemViewLayer(), keepWorldPlacement: false);
            // Close only deactivates the quick view, so a kept one has to be switched on again.
            _quickView.Object.Active = true;
            _quickView.Bind(items);
        }
    }
}
