namespace Velmoor.Game.Levels.Spawns;

/// <summary>Puts up the scarecrow to practise on. It comes from the pool like every foe, and goes back there with the area.</summary>
internal sealed class TrainingPost : Component
{
    protected override void OnActivated() => LevelManager.OnDungeonCreated += PutUp;

    protected override void OnDeactivated() => LevelManager.OnDungeonCreated -= PutUp;

    private void PutUp() => EnemySpawnPoint.DynamicSpawnEnemy("TrainingScarecrow", level: 0, Transform.Position);

    [Template(nameof(TrainingPost))]
    private static void Build(SceneObject root) => root.Add<TrainingPost>();
}
