namespace QV.CharacterActors;

/// <summary>A dash as it was asked for, before the motor has fitted it to the ground.</summary>
/// <param name="DashDirection">Where the motor may look for walls.</param>
/// <param name="AccountForEmptySpace">The dash must not cross a gap in the ground. The framework's own motor never crosses one.</param>
public readonly record struct DashRequest(Vector3 DashDirection, Vector3 Destination, float Duration, bool AccountForEmptySpace);
