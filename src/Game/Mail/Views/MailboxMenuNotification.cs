/*
 * Keeps the dot and number on a menu button in step with a count handed in from outside. Add
 * builds both on the button, and ApplyCount stores the count, updates them and then tells the
 * listeners.
 */
using Velmoor.Engine.Ui;
using Velmoor.Game.Hud.Badges;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Mail.Views;

/// <summary>The dot on the mail button, with the number of mails that wait.</summary>
public sealed class MailboxMenuNotification : Component
{
    public required SceneObject NotificationDot { get; init; }
    public required Label UnclaimedMailCountText { get; init; }
    public int UnclaimedMailCount { get; private set; }
    public EventList NotificationChanged { get; } = new();

    public void ApplyCount(int unclaimedMailCount)
    {
        // A negative count is taken as 0, which empties the text and hides the dot.
        UnclaimedMailCount = Math.Max(0, unclaimedMailCount);
        UnclaimedMailCountText.Text = UnclaimedMailCount > 0 ? $"{UnclaimedMailCount}" : "";
        NotificationDot.Active = UnclaimedMailCount > 0;
        // Comes last so that listeners read the new count; it fires even when the count is
        // unchanged.
        NotificationChanged.Invoke();
    }

    internal static MailboxMenuNotification Add(SceneObject button)
    {
        var dot = MenuBadges.AddDot(button);
        Box.Of(dot).SizeDelta = new Vector2(54f);
        var count = Kit.Label(dot, "Count", "", Letters.Caption with { Size = 30f, Wrap = false }, Color.White).Filling();
        // The label fills the dot and would otherwise take taps meant for the button.
        count.CatchesPointer = false;
        return button.Add(new MailboxMenuNotification { NotificationDot = dot, UnclaimedMailCountText = count });
    }
}
