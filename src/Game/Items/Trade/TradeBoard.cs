using Velmoor.Game.Items.Trade.Views;
using Velmoor.Game.Levels.Props;
using Velmoor.Game.Levels.Props.Labels;
using Velmoor.Game.Missions;

namespace Velmoor.Game.Items.Trade;

/// <summary>A notice board. From the mission on that opens the bag, letting go in its ring shows the area's trades.</summary>
internal static class TradeBoard
{
    [Template("TradeBoard")]
    private static void Build(SceneObject root)
    {
        // Things face the camera, so this is behind the ring, where it doesn't hide the hero.
        Template.Named("Prop/NoticeBoard").Instantiate(root).Transform.LocalPosition = -Vector3.UnitZ * 1.5f;
        root.Add(new EnableAfterMainMission { TargetObject = Template.Named("TradeBoardRing").Instantiate(root), RequiredMissionId = 10 });
    }

    [Template("TradeBoardRing")]
    private static void BuildRing(SceneObject root)
    {
        var board = root.Add(new MapProp_PopUpUI { UIName = nameof(AuctionHouseView), MapPropLabelTemplate = Template.Named("TradeBoardLabel") });
        MouseUpRingTrigger.Add(board, radius: 1.2f).KeepCircleVisible = true;
    }

    [Template("TradeBoardLabel")]
    private static void BuildLabel(SceneObject root) => root.Add(new MapPropLabel
    {
        LabelText = MapPropLabel.AddText(MapPropLabel.AsColumn(root), text: "Trade/Title", size: 38f),
        Offset = new Vector3(0f, 2.5f, 1.5f), // above the board
    });
}
