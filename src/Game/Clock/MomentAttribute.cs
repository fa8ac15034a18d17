namespace Velmoor.Game.Clock;

/// <summary>
/// Marks a stored time, so that no wrong clock can spoil it: see <see cref="FutureMoments"/>. It is a long that
/// counts milliseconds, seconds or days since 1970, an int such as 20260504, or a list of things with such fields.
/// </summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class MomentAttribute : Attribute;
