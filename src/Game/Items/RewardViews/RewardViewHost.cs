using Velmoor.Game.Attacks.Deaths;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Items.RewardViews;

/// <summary>Opens the view that a grant asks for. It is a part of "GameUi".</summary>
internal sealed class RewardViewHost : Component
{
    private GetItemView? _quickView;

    protected override void OnActivated() => GetItemHandler.OnGetItems += HandleGetItems;

    protected override void OnDeactivated() => GetItemHandler.OnGetItems -= HandleGetItems;

    private void HandleGetItems(List<GameItem> items, int viewID)
    {
        if (BossFall.IsUnderway)
            Start(SetGetItemViewAfterFall(items, viewID));
        else
            SetGetItemView(items, viewID);
        if (viewID == GetItemHandler.ChestView)
            LuckyChestView.TellChestOpened(); // now, even if it is seen later: the reward of one mission must not count for the next
    }

    private IEnumerator<Wait> SetGetItemViewAfterFall(List<GameItem> items, int viewID)
    {
        while (BossFall.IsUnderway)
            yield return Wait.Frame;
        SetGetItemView(items, viewID);
    }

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
            _quickView.Object.Active = true;
            _quickView.Bind(items);
        }
    }
}
