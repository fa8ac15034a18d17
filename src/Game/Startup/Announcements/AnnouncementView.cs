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

    public required Label ContentText { get; init; }

    protected override bool UsePopupOpenBounce => true;

    /// <returns>Whether it has opened.</returns>
    public static async Task<bool> TryShowIfNeeded(PlayerSaveData player)
    {
        if (await Announcement.TryResolveAsync() is not { } announcement || announcement.Key == player.LastShownAnnouncementKey
            || MainMissionSaveData.GetSave()?.HasCompletedMissionObjective(AnnouncementUnlockMissionId) != true)
            return false;

        Open(announcement.Content);
        player.LastShownAnnouncementKey = announcement.Key;
        SaveHandler.Set(player);
        return true;
    }

    internal static void Open(string content) =>
        UIController.PopupUI(Template.Named("AnnouncementView"), UILayers.Overlays)!.Get<AnnouncementView>().ContentText.Text = content;

    [Template("AnnouncementView")]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "Startup/Announcement_Title");
        window.Icon("Bell", 120f);
        var page = window.Scroll("Page");
        page.View.Sized(height: 330f); // operators write as much as they like
        var view = window.AsPopup(new AnnouncementView { ContentText = page.Panel().Text("", "Content") });
        window.Button("Done", "Startup/Announcement_Done", Meaning.Go).OnClick.Wire(view.CloseView);
    }
}
