using System.ComponentModel;
using System.Diagnostics;
using System.Net;

namespace Velmoor.Services.Notifications;

/// <summary>Hands a notification to the desktop, through the small program that every Linux desktop has for it.</summary>
internal static class DesktopNotice
{
    public static void Show(Notification notification)
    {
        if (!OperatingSystem.IsLinux())
            return;

        // The body may hold markup, the title may not; "--" ends the options, whatever the texts begin with.
        string[] arguments = ["--app-name=Velmoor", "--", notification.Title, WebUtility.HtmlEncode(notification.Body)];
        try
        {
            using var sending = Process.Start("notify-send", arguments);
        }
        catch (Win32Exception)
        {
            // a machine without a desktop
        }
    }
}
