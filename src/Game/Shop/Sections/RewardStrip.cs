using Velmoor.Engine.Ui;
using Velmoor.Game.Data;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Shop.Sections;

/// <summary>Shows the cards of the reward that its <see cref="GetItemHandler"/> gives.</summary>
public sealed class RewardStrip : Component
{
    public const float CardSide = 108f;

    protected override void OnActivated()
    {
        var reward = GameDataManager.Instance.GetGameDataWithKey<GetItemsData>(Get<GetItemHandler>().SourceKey);
        Kit.In(Object).ShowRewards(GetItemsData.FetchGetItemList(reward?.GetItems), CardSide);
    }

    internal static GetItemHandler Add(Pane parent, string rewardKey)
    {
        var row = parent.Row("Rewards", spacing: 9f, Spot.Left).Fill().Object;
        row.Add<RewardStrip>();
        return row.Add(new GetItemHandler { SourceKey = rewardKey });
    }
}
