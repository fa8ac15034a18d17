namespace Velmoor.Game.Clock;

/// <summary>
/// Marks a stored time, so that no wrong clock can spoil it: see <see cref="FutureMoments"/>. It is a long that counts from
/// 1970 on, or an int such as 20260504, in a record or in the things of its lists.
/// </summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class MomentAttribute(MomentUnit unit = MomentUnit.Milliseconds) : Attribute
{
    public MomentUnit Unit => unit;
}

/// <summary>What a stored time counts, in milliseconds.</summary>
public enum MomentUnit : long
{
    Milliseconds = 1,
    Seconds = TimeSpan.MillisecondsPerSecond,
    Days = TimeSpan.MillisecondsPerDay,
}
