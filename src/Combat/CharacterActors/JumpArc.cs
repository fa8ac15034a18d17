namespace QV.CharacterActors;

/// <summary>How a character's visual rises and falls while the character itself moves along the ground.</summary>
/// <param name="Started">Called at take-off. Without a visual or a height there is none.</param>
public readonly record struct JumpArc(Transform? Visual, float Height, int RiseEasing = 0, int FallEasing = 0, Action? Started = null);
