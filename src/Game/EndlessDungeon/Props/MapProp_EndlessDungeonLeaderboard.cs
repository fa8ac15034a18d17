/*
 * Opens the leaderboard from a board in the level, by one of two ways that both end in
 * OpenLeaderboard. Walking up to it is enough for a plain prop, while one with a ring waits for
 * the button click. The templates below build the ringed kind and its label.
 */
using Velmoor.Game.EndlessDungeon.Views;
using Velmoor.Game.Levels.Props;
using Velmoor.Game.Levels.Props.Labels;

namespace Velmoor.Game.EndlessDungeon.Props;

/// <summary>Opens the season's ranking: when the hero comes, or on letting go where it has a ring.</summary>
public sealed class MapProp_EndlessDungeonLeaderboard : MapPropBase
{
    private bool _hasOpened;

    public bool OpenOnlyOnce { get; set; }

    public override void OnPlayerEnter()
    {
        if (Find<MouseUpRingTrigger>() is null)
            OpenLeaderboard();
    }

    public override void OnButtonClicked() => OpenLeaderboard();

    private void OpenLeaderboard()
    {
        if (OpenOnlyOnce && _hasOpened)
            return;

        _hasOpened = true;
        // Only ever switches the search on, and only while the door is still unknown; an earlier
        // true stays. The dungeon's entrance ends the search when the hero steps in, and marks the
        // door as known.
        EndlessDungeonFeature.IsDoorSought |= !EndlessDungeonFeature.IsDoorKnown && EventStatusPanel.ShouldDisplayNoRecordHint();
        EndlessDungeonFeature.OpenLeaderboard();
    }

    /// <summary>The ring around a season board, which is scenery.</summary>
    [Template("SeasonBoardRing")]
    private static void Build(SceneObject root)
    {
        var board = root.AddChild("Board", new MapProp_EndlessDungeonLeaderboard { MapPropLabelTemplate = Template.Named("SeasonBoardLabel") });
        MouseUpRingTrigger.Add(board, radius: 1.6f).KeepCircleVisible = true;
        OpensLater.Add(root, board.Object, EndlessDungeonFeature.UnlockMissionId + 1);
    }

    [Template("SeasonBoardLabel")]
    private static void BuildLabel(SceneObject root) => root.Add(new MapPropLabel
    {
        LabelText = MapPropLabel.AddText(MapPropLabel.AsColumn(root), text: "Leaderboard/Title", size: 38f),
        Offset = Vector3.UnitY * 2.8f,
    });
}
