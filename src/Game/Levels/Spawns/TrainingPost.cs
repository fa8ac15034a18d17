using Velmoor.Game.Gear.Stats;
using Velmoor.Game.Levels.Props.Labels;

namespace Velmoor.Game.Levels.Spawns;

/// <summary>Puts up the scarecrow to practise on, with the damage per second above it. It comes from the pool like every foe.</summary>
internal sealed class TrainingPost : Component
{
    private MapPropLabel? _readout;

    protected override void OnActivated() => LevelManager.OnDungeonCreated += PutUp;

    protected override void OnDeactivated()
    {
        LevelManager.OnDungeonCreated -= PutUp;
        _readout.OrNull()?.Object.Destroy();
    }

    private void PutUp()
    {
        EnemySpawnPoint.DynamicSpawnEnemy("TrainingScarecrow", level: 0, Transform.Position);
        _readout = _readout.OrNull() ?? MapPropLabel.Show(Template.Named(nameof(HomeDPSView)), Transform);
    }

    [Template(nameof(TrainingPost))]
    private static void Build(SceneObject root) => root.Add<TrainingPost>();
}
