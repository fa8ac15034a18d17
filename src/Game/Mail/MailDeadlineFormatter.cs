using Velmoor.Game.Ui;

namespace Velmoor.Game.Mail;

/// <summary>The line on a mail or gift that says how long it waits.</summary>
public static class MailDeadlineFormatter
{
    /// <returns>Empty for one that never expires.</returns>
    public static string FormatDeadlineText(long expireAtUnix, int remainingDays, bool isExpired) =>
        expireAtUnix < 1 ? ""
        : isExpired ? Translate.T("MailBox/Expired")
        : Translate.T("MailBox/DayLeft", remainingDays);
}
