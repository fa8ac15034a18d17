using Velmoor.Engine.Animation;
using Velmoor.Game.Levels;
using Velmoor.Game.Missions.Records;

namespace Velmoor.Game.Actors;

/// <summary>Runs off with the hero's suitcase as soon as he has landed, straight ahead, and is gone.</summary>
public sealed class SuitcaseThief : Component
{
    private const float MetresPerSecond = 3.2f;
    private const float Metres = 4.9f; // to the door of the yard

    private float _way;

    protected override void OnStarted()
    {
        Get<Animator>().SetFloat("y", 1f);
        Object.Active = MainMissionSaveData.GetSave() is not { ObjectiveReached: true }; // the hero may be back with it already
    }

    protected override void OnFrameUpdate()
    {
        if (LevelManager.Instance is not { IsReady: true })
            return;

        var step = MetresPerSecond * Time.Delta;
        _way += step;
        Transform.Position += Transform.Forward * step;
        if (_way >= Metres)
            Object.Active = false;
    }

    [Template(nameof(SuitcaseThief))]
    private static void Build(SceneObject root) => People.AddBody(root, "Grubbin").Object.Add<SuitcaseThief>();
}
