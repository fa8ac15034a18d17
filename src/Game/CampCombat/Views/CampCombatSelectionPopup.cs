/*
 * Runs the popup in which a player picks or changes camp, or waits. Show opens it, hands it the
 * feature and subscribes Refresh, which derives the whole display from the feature's state, the
 * waiting flag and the switching flag. Wallet changes redraw it too. Card taps go to the feature,
 * while Retry either fetches the season result again or reconnects and restarts the entry flow.
 */
using Velmoor.Engine.Ui;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.CampCombat.Views;

/// <summary>
/// Asks for a camp at the start of a week, or offers the paid change. It also holds the player while last week's result is
/// fetched, and a new player while the database is away.
/// </summary>
public sealed class CampCombatSelectionPopup : PopUpView, IUIBackNavigationGuard
{
    private const string TemplateName = "PopUPMenuUI_CampCombat_SelectCamp";

    private CampCombatFeature? _feature;
    /// <summary>
    /// True only for the paid change, the one case that may be cancelled.
    /// </summary>
    private bool _isSwitching;

    public required Label Title { get; init; }
    public required Label Status { get; init; }
    public required SceneObject Camps { get; init; }
    public required CampCard Red { get; init; }
    public required CampCard Blue { get; init; }
    public required CampCombatScoreBar ScoreBar { get; init; }

    /// <summary>What the player could pay a change with.</summary>
    public required SceneObject Gems { get; init; }
    public required SceneObject Waiting { get; init; }
    public required Button Retry { get; init; }
    public required Button Cancel { get; init; }

    public bool WaitingForResult
    {
        get;
        set
        {
            // An unchanged value causes no redraw, so Show has to call Refresh itself.
            if (field == value)
                return;

            field = value;
            Refresh();
        }
    }

    public static CampCombatSelectionPopup? Show(CampCombatFeature owner, bool isSwitching, bool waitingForResult)
    {
        var popup = UIController.PopupUI(Template.Named(TemplateName), UILayers.Notices, fadeOtherUIs: true)?.Get<CampCombatSelectionPopup>();
        if (popup is null)
            return null;

        (popup.WaitingForResult, popup._feature, popup._isSwitching) = (waitingForResult, owner, isSwitching);
        // This subscription lasts until teardown, so the popup follows the feature even while
        // deactivated. The wallet's is held only while it is active.
        owner.Changed += popup.Refresh;
        popup.Refresh();
        return popup;
    }

    protected override void OnActivated()
    {
        // The cards color their buttons by whether the gems suffice, so a new amount must redraw
        // them.
        CurrencySaveData.OnAmountChanged += Refresh;
        base.OnActivated();
    }

    protected override void OnDeactivated()
    {
        CurrencySaveData.OnAmountChanged -= Refresh;
        base.OnDeactivated();
    }

    protected override void OnTeardown() => _feature?.Changed -= Refresh;

    /// <summary>
    /// A required choice and a pending result both hold the player; only an offered change can be
    /// left.
    /// </summary>
    public bool CanCloseWithBackNavigation() => _isSwitching && !WaitingForResult;

    public override void CloseView()
    {
        // Refuses silently otherwise. Code that must close the popup regardless goes another way,
        // as ReconnectAsync does through CloseSelection.
        if (CanCloseWithBackNavigation())
            base.CloseView();
    }

    private void Refresh()
    {
        // Show sets WaitingForResult before the feature, so the setter's Refresh can arrive here
        // with nothing to draw yet.
        if (_feature is not { } camp)
            return;

        // Works one way only: once a choice is required, as when a new week begins with the popup
        // open, the offer becomes a demand and cannot be cancelled any more.
        _isSwitching &= !camp.NeedsSelection;
        var canPick = !WaitingForResult && camp.Ready && !CampCombatFeature.NeedsInitialSelection; // the very first is picked at a lantern
        LocalizedText.Write(Title,
            WaitingForResult ? "HintMessage/LoadingRecord"
            : _isSwitching ? "CampCombat/BetraySelectTitle"
            : camp.Ready ? "CampCombat/SelectYourCamp"
            : "CampCombat/JoinLoading");
        Status.Text = DescribeStatus(camp);
        Cancel.Object.Active = CanCloseWithBackNavigation();
        // Cards and score bar take turns with the swaying lanterns: one or the other is visible,
        // depending on canPick.
        Camps.Active = ScoreBar.Object.Active = canPick;
        Gems.Active = canPick && _isSwitching;
        Waiting.Active = !canPick;
        Red.Show(camp);
        Blue.Show(camp);
        ScoreBar.Bind(camp.Totals);
        // While a result is awaited, Retry appears only after a failure. Otherwise it appears
        // whenever no camp can be picked here.
        Retry.Object.Active = WaitingForResult ? camp.Popups.SeasonResultFailed : !canPick;
        Retry.Interactable = !camp.Busy;
    }

    /// <summary>
    /// The first matching case wins: a pending result hides the feature's own errors, and a busy
    /// feature hides an older error until its work is done. The price is named only in the text for
    /// a choice that is not a switch.
    /// </summary>
    private string DescribeStatus(CampCombatFeature camp) =>
        WaitingForResult ? Translate.T(camp.Popups.SeasonResultFailed ? "HintMessage/CampCombatRecordError" : "CampCombat/CountingLastWeek")
        : camp.Busy ? Translate.T("CampCombat/JoinLoading")
        : camp.Error ?? (_isSwitching
            ? Translate.T("CampCombat/ChangeCampTextDetails")
            : Translate.T("CampCombat/ChangeCampText", CampCombatSeason.CampChangeGemCost));

    private void SelectRed() => _feature!.SelectFromProp(CampCombatSeason.Red);

    private void SelectBlue() => _feature!.SelectFromProp(CampCombatSeason.Blue);

    private void TryAgain()
    {
        if (WaitingForResult)
            _feature!.Popups.RetrySeasonResult();
        else
            ReconnectAsync(_feature!).Forget();
    }

    private async Task ReconnectAsync(CampCombatFeature camp)
    {
        await camp.ConnectAsync();
        // The popup may have gone during the await. If the feature is still not ready, the popup
        // stays open for another try.
        if (!this.Exists() || !camp.Ready)
            return;

        // The old popup goes first, since the entry flow may need to show one of its own.
        camp.Popups.CloseSelection();
        camp.StartEntryFlow();
    }

    [Template(TemplateName)]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "CampCombat/SelectYourCamp");
        var waiting = window.Icon("CampSelection", 240f, "Lanterns").Object;
        waiting.Add<LanternSway>();
        // The label can show the feature's error text as it comes, so markup in it must appear as
        // plain characters.
        var status = window.Text("", "Status", Letters.Centered with { RichText = false });
        status.Box.MinHeight = 126f; // three lines, so that the buttons stay where they are
        var camps = window.Row("Camps", spacing: 24f);
        var popup = window.AsPopup(new CampCombatSelectionPopup
        {
            Title = window.Title,
            Status = status,
            Waiting = waiting,
            Camps = camps.Object,
            Red = CampCard.Add(camps, CampLook.Red),
            Blue = CampCard.Add(camps, CampLook.Blue),
            ScoreBar = CampCombatScoreBar.Add(window.Object),
            Gems = window.Row("Gems").Counter(CurrencyType.Gem).Object.Parent!,
            Retry = window.Button("Retry", "CampCombat/Retry", Meaning.Go, "Refresh"),
            Cancel = window.Close,
        });
        // The cards leave their buttons unwired; without these lines a tap on them would do
        // nothing.
        popup.Red.Join.OnClick.Wire(popup.SelectRed);
        popup.Blue.Join.OnClick.Wire(popup.SelectBlue);
        popup.Retry.OnClick.Wire(popup.TryAgain);
    }
}
