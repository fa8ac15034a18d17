using Velmoor.Engine.Tweens;
using Velmoor.Game.Missions.Records;

namespace Velmoor.Game.Actors.Enemies;

/// <summary>Points at a foe whom the main mission asks for.</summary>
public sealed class MissionMarker : Component
{
    private Tween? _bob;

    public required Enemy Enemy { get; init; }
    public required SceneObject Pointer { get; init; }
    public required SceneObject Ring { get; init; }
    public float BobDistance { get; set; } = 0.2f;

    /// <summary>Up, or down.</summary>
    public float BobSeconds { get; set; } = 0.6f;

    private Transform Bobbing => Pointer.FindChild("AnimRoot")!.Transform;

    protected override void OnDeactivated() => Show(false);

    public void Refresh() => Show(MainMissionSaveData.GetSave() is { } save && save.GetMissionData() is { } mission && mission.CountsInCurrentTier()
        && Enemy.ShouldShowMissionTargetIndicator(
            Enemy.CharacterData?.Key, mission.GetMissionObjective(), mission.DataID, save.ObjectiveReached, Enemy.IsDead));

    /// <summary>One listener for all markers: taking one of hundreds off an event copies all the others.</summary>
    [AtStart]
    private static void FollowMission() => MainMissionSaveData.OnMainMissionProgressChanged += static () =>
    {
        var markers = Scene.InPlay<MissionMarker>();
        for (var i = 0; i < markers.Count; i++)
            markers[i].Refresh();
    };

    private void Show(bool isShown)
    {
        if (isShown == Pointer.Active)
            return;

        Pointer.Active = Ring.Active = isShown;
        _bob?.Kill();
        if (!isShown)
            return;

        Bobbing.LocalPosition = Vector3.Zero;
        _bob = Bobbing.RiseTo(BobDistance, BobSeconds).With(Ease.InOutSine).Repeat(-1, thereAndBack: true);
    }
}
