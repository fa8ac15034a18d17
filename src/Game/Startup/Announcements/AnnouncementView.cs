using Velmoor.Engine.Ui;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Save;
using Velmoor.Game.Startup.Records;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Startup.Announcements;

/// <summary>Shows each announcement once, at the start of a game. New players are left in peace.</summary>
public sealed class AnnouncementView : PopUpView
{
    private const int AnnouncementUnlockMissionId = 3;

    [ThreadStatic] private static Announcement? _fetched;

    /// <summary>Operators write as much as they like: it scrolls where the window is too low.</summary>
    public required ScrollView Page { get; init; }

    public required Label ContentText { get; init; }

    protected override bool UsePopupOpenBounce => true;

    /// <summary>Reads what the operators have to say, so that nobody waits for the database when its turn comes.</summary>
    public static async Task FetchAsync() => _fetched = await Announcement.TryResolveAsync();

    public static bool IsFetched() => _fetched is not null;

    public static void ShowFetched()
    {
        var (player, announcement) = (PlayerSaveData.GetPlayerSaveData()!, _fetched!);
        _fetched = null;
        if (announcement.Key == player.LastShownAnnouncementKey
            || MainMissionSaveData.GetSave()?.HasCompletedMissionObjective(AnnouncementUnlockMissionId) != true)
            return;

        Open(announcement.Content);
        player.LastShownAnnouncementKey = announcement.Key;
        SaveHandler.Set(player);
    }

    internal static void Open(string content)
    {
        var view = UIController.PopupUI(Template.Named("AnnouncementView"), UILayers.Overlays)!.Get<AnnouncementView>();
        view.ContentText.Text = content;
        view.Page.Box.PreferredHeight = view.Page.Content!.Height + 12f;
    }

    [Template("AnnouncementView")]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "Startup/Announcement_Title");
        window.Icon("Bell", 120f);
        var page = window.Scroll("Page");
        var view = window.AsPopup(new AnnouncementView { Page = page.View, ContentText = page.Panel().Text("", "Content") });
        window.Button("Done", "Startup/Announcement_Done", Meaning.Go).OnClick.Wire(view.CloseView);
    }
}
