using Velmoor.Game.Clock;

namespace Velmoor.Game.Mail;

/// <summary>The clock and the deadlines of mails and gifts, in Unix seconds. A deadline of 0 never comes.</summary>
public static class MailTimeUtility
{
    public const int DaySeconds = 86_400;

    public static long GetCurrentUnixTimeSeconds() =>
        GameTimeUtlity.ToUnixSeconds(GameTimerManager.LocalTimeTick > 0 ? GameTimerManager.UtcNow : Time.UtcNow);

    public static bool IsExpired(long expireAtUnix, long nowUnix) => expireAtUnix > 0 && expireAtUnix < nowUnix;

    /// <summary>A day that has begun counts whole.</summary>
    public static int GetRemainingDays(long expireAtUnix, long nowUnix) =>
        expireAtUnix < 1 ? int.MaxValue
        : expireAtUnix < nowUnix ? 0
        : (int)Math.Clamp((expireAtUnix - nowUnix - 1) / DaySeconds + 1, 1, int.MaxValue);
}
