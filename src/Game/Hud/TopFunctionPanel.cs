using Velmoor.Engine.Ui;
using Velmoor.Game.EndlessDungeon;
using Velmoor.Game.Heroes.Views.Party;
using Velmoor.Game.Hud.Badges;
using Velmoor.Game.Mail;
using Velmoor.Game.Mail.Views;
using Velmoor.Game.Startup.Settings;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Hud;

/// <summary>
/// The functions behind the "More" button. The game stands still while they are shown, and who closes one of their screens is
/// back in the game at once.
/// </summary>
public sealed class TopFunctionPanel : Component
{
    private SceneObject? _openedView;

    public required SceneObject Opener { get; init; }

    /// <summary>Holds the buttons. What they open closes the panel after it.</summary>
    public required SceneObject ButtonsContainer { get; init; }

    /// <summary>The dot on the opener, which stands for all dots inside.</summary>
    public required SceneObject Notification { get; init; }

    public required MissionLockedMenuButton RankingButton { get; init; }
    public List<SceneObject> NotificationSources { get; init; } = [];

    protected override void OnActivated()
    {
        UIPauseManager.AcquirePause(this);
        UIController.OnOpenUI += NoteOpenedView;
        UIController.OnUIClosing += HandleTopFunctionViewClosing;
    }

    protected override void OnDeactivated()
    {
        UIPauseManager.ReleasePause(this);
        UIController.OnOpenUI -= NoteOpenedView;
        UIController.OnUIClosing -= HandleTopFunctionViewClosing;
        _openedView = null;
    }

    public void OpenTopFunctionPanel()
    {
        if (Object.Active)
            return;
        Object.Parent!.MoveToFront(); // over the player's corner and the skills, too
        Object.MoveToFront();
        UIController.QueueEnablingUI(Object);
    }

    public void CloseTopFunctionPanel() => UIController.CloseUIImmediately(Object);

    /// <summary>A hidden panel hears nothing of its dots: who sets one while it is closed calls this.</summary>
    public void RefreshTopFunctionPanelNotifications() => Notification.Active = NotificationSources.Exists(IsTopFunctionNotificationActive);

    /// <summary>Lets a dot inside the panel light the opener's.</summary>
    public void AddNotificationSource(SceneObject dot)
    {
        NotificationSources.Add(dot);
        dot.Add<TopFunctionNotificationVisibilityRelay>().VisibilityChanged.Wire(RefreshTopFunctionPanelNotifications);
    }

    internal static TopFunctionPanel Add(SceneObject hud, Button opener)
    {
        var root = hud.AddChild("TopFunctionPanel", new Box()).Object;
        root.Active = false;
        var outside = root.AddChild("Outside", new Backdrop { Color = Palette.Dim.WithAlpha(0.45f), Blurs = false });
        var sheet = HudLayout.Features.Put(root.AddChild("Sheet", new Panel { Look = Palette.Paper with { Radius = 42f } }).Sized()).Object;
        sheet.Add(new RowLayout { Spacing = 12f, Padding = 21f });
        AddButton(sheet, "Heroes", "Hud/Heroes", "Party", 0xF5A02E).Opens(nameof(PartyView), UILayers.Overlays);
        var mail = AddButton(sheet, "Mail", "MailBox/Title", "Mail", 0xE0604E);
        var ranking = AddButton(sheet, "Ranking", "Leaderboard/Button", "Leaderboard", 0x2FB0A6);

        var dot = MenuBadges.AddDot(opener.Object);
        var panel = root.Add(new TopFunctionPanel
        {
            Opener = opener.Object,
            ButtonsContainer = sheet,
            RankingButton = ranking,
            Notification = dot,
        });
        panel.WireMailButton(mail, hud);
        ranking.OnClick.Wire(EndlessDungeonFeature.OpenLeaderboard);
        AddButton(sheet, "Settings", "Hud/Settings", "Settings", 0x6A5C94).OnClick.Wire(SettingView.Open);

        Kit.Button(sheet, "Close", "", Meaning.Danger, "Close").Sized(96f, 99f).OnClick.Wire(panel.CloseTopFunctionPanel);
        outside.Object.Add(new Button()).OnClick.Wire(panel.CloseTopFunctionPanel);
        opener.OnClick.Wire(panel.OpenTopFunctionPanel);
        return panel;
    }

    private static MissionLockedMenuButton AddButton(SceneObject sheet, string name, string caption, string icon, uint color) =>
        MissionLockedMenuButton.Add(sheet, name, caption, icon, color, width: 168f, height: 168f);

    private void WireMailButton(MissionLockedMenuButton button, SceneObject hud)
    {
        button.Opens(nameof(MailBoxView), UILayers.Overlays);
        var badge = MailboxMenuNotification.Add(button.Object);
        AddNotificationSource(badge.NotificationDot);
        badge.NotificationChanged.Wire(RefreshTopFunctionPanelNotifications);

        // On the hud, which stays in play while the panel is closed.
        var refresh = new MailboxRefresh { ReadUnreadCount = static anew => GiftSystemManager.GetUnreadGiftCountAsync(false, anew) };
        hud.Add(refresh).OnCounted.Wire(badge.ApplyCount);
    }

    /// <summary>Only the first: what that screen opens in turn leads back to it.</summary>
    private void NoteOpenedView(string name)
    {
        if (name != Object.Name)
            _openedView ??= UIController.GetShowingUI(name.Replace("(Clone)", ""));
    }

    private void HandleTopFunctionViewClosing(SceneObject view, UICloseSource source)
    {
        if (view == _openedView)
            CloseTopFunctionPanel();
    }

    private bool IsTopFunctionNotificationActive(SceneObject dot)
    {
        for (var at = dot; at is { Active: true }; at = at.Parent)
        {
            if (at == ButtonsContainer)
                return true;
        }

        return false;
    }
}

/// <summary>Tells when its dot comes or goes.</summary>
public sealed class TopFunctionNotificationVisibilityRelay : Component
{
    public EventList VisibilityChanged { get; } = new();

    protected override void OnActivated() => VisibilityChanged.Invoke();

    protected override void OnDeactivated() => VisibilityChanged.Invoke();
}
