namespace Velmoor.Game.Levels;

/// <summary>A foe of a pack, and how often it is drawn compared to the others.</summary>
public readonly record struct EnemySpawnData(Template Enemy, float Weight);
