using Velmoor.Engine.Collisions;
using Velmoor.Game.Hud;
using Velmoor.Game.Missions;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Levels.Props;

/// <summary>Stands where a later main mission opens something, and says so to the hero who comes to look.</summary>
public sealed class OpensLater : MapPropBase
{
    private const float Reach = 1.7f;

    public required int MissionID { get; init; }

    public override void OnPlayerEnter() => HintViewManager.PlayMessage(MissionLockedMenuButton.LockedClickHintTerm, MissionID);

    /// <summary>Shows the thing from its mission on, and has the hint in its place until then.</summary>
    public static void Add(SceneObject root, SceneObject thing, int missionID)
    {
        var hint = root.AddChild("OpensLater", new SphereCollider { Radius = Reach, IsTrigger = true }).Object;
        hint.Add(new OpensLater { MissionID = missionID });
        root.Add(new EnableAfterMainMission { TargetObject = thing, RequiredMissionId = missionID });
        root.Add(new EnableAfterMainMission { TargetObject = hint, EndMissionId = missionID });
    }
}
