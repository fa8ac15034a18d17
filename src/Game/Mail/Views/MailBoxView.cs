using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Mail.Views;

/// <summary>The mailbox, read anew each time it opens.</summary>
public sealed class MailBoxView : PopUpView
{
    private int _newestRequest;

    public required ScrollPane Mails { get; init; }

    protected override void OnActivated()
    {
        base.OnActivated();
        MailView.OnMailClaimed += RefreshEmptyNote;
        RefreshViewAsync().Forget();
    }

    protected override void OnDeactivated()
    {
        base.OnDeactivated();
        MailView.OnMailClaimed -= RefreshEmptyNote;
    }

    public async Task RefreshViewAsync()
    {
        var request = ++_newestRequest;
        Mails.Object.DestroyChildren();
        Mails.Note.Text = Translate.T("MailBox/Loading");
        var entries = await GiftSystemManager.LoadInboxEntriesAsync(forceRefreshCampaigns: true, forceRefreshInbox: true);
        if (!this.Exists() || request != _newestRequest)
            return;

        foreach (var entry in entries)
            MailView.Add(Mails, entry);
        RefreshEmptyNote();
    }

    private void RefreshEmptyNote() => Mails.Note.Text = Mails.Object.FindAllInChildren<MailView>().Any() ? "" : Translate.T("MailBox/Empty");

    [Template(nameof(MailBoxView))]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "MailBox/Title", isFull: true);
        window.AsPopup(new MailBoxView { Mails = window.Scroll("Mails") });
    }
}
