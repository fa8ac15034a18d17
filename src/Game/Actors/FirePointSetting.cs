namespace Velmoor.Game.Actors;

/// <summary>Where one shot begins, and where it looks.</summary>
public readonly record struct FirePointSetting(Vector3 SpawnPosition, Quaternion SpawnRotation);
