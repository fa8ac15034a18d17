/*
 * Lists mails and gifts as cards and rebuilds the whole list on each activation or retry.
 * RefreshViewAsync clears the pane, waits for the entries, adds a MailView for each, then sets the
 * failure panel and the empty note. A claimed card removes itself, so OnMailClaimed only has to
 * refresh the note.
 */
using Velmoor.Engine.Ui;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Mail.Views;

/// <summary>The mailbox, read anew each time it opens.</summary>
public sealed class MailBoxView : PopUpView
{
    private int _newestRequest;

    public required ScrollPane Mails { get; init; }
    public required SceneObject NotePicture { get; init; }

    /// <summary>Says that the database did not answer, and offers to ask again.</summary>
    public required SceneObject FailurePanel { get; init; }

    protected override void OnActivated()
    {
        base.OnActivated();
        // The event is static and outlives this view, so OnDeactivated must take the handler off
        // again.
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
        // Numbers the request so that an overtaken one can tell. If Retry starts request 2 while 1
        // still waits, 1 later finds 1 != 2 and adds nothing; otherwise the cards would appear
        // twice.
        var request = ++_newestRequest;
        Mails.Object.DestroyChildren();
        Mails.Note.Text = Translate.T("MailBox/Loading");
        (NotePicture.Active, FailurePanel.Active) = (true, false);
        var entries = await GiftSystemManager.LoadInboxEntriesAsync(forceRefreshCampaigns: true, forceRefreshInbox: true);
        // The view may have been destroyed during the wait.
        if (!this.Exists() || request != _newestRequest)
            return;

        foreach (var entry in entries)
            MailView.Add(Mails, entry);
        // Must be set before RefreshEmptyNote, which reads this panel to choose between "none
        // known" and "empty".
        FailurePanel.Active = GiftSystemManager.IsInboxStale;
        RefreshEmptyNote();
    }

    private void Retry() => RefreshViewAsync().Forget();

    private void RefreshEmptyNote()
    {
        var isEmpty = !Mails.Object.FindAllInChildren<MailView>().Any();
        NotePicture.Active = isEmpty;
        Mails.Note.Text = isEmpty ? Translate.T(FailurePanel.Active ? "MailBox/NoneKnown" : "MailBox/Empty") : "";
    }

    [Template(nameof(MailBoxView))]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "MailBox/Title", isFull: true);
        var mails = window.Scroll("Mails");
        var failure = window.Row("Failure", spacing: 24f);
        failure.Text("MailBox/LoadFailed", "Reason").Flexible(width: 1f);
        var retry = Kit.Button(failure.Object, "Retry", "MailBox/Retry", Meaning.Go, icon: "Refresh").Sized(360f, 108f);
        var view = window.AsPopup(new MailBoxView { Mails = mails, NotePicture = mails.AddNotePicture("Mail"), FailurePanel = failure.Object });
        retry.OnClick.Wire(view.Retry);
    }
}
