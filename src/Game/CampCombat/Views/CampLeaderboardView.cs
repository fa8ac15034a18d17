/*
 * Opens the ranking of the week as a pop-up and fills it from two reads, one for each camp. Show
 * gives the built view its feature and starts the first load, which uploads the player's own
 * score, then reads, then draws. Every load gets a number from BeginLoading, and an answer draws
 * only while its number is still the latest. Events of the feature redraw heading, scores and
 * button, and begin a new load when the season has changed or the player has switched camps.
 */
using Velmoor.Engine.Text;
using Velmoor.Engine.Ui;
using Velmoor.Game.CampCombat.Records;
using Velmoor.Game.Startup.Accounts;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.CampCombat.Views;

/// <summary>This week's contest: the best of both camps side by side, the player's own place, and the way to the other camp.</summary>
public sealed class CampLeaderboardView : PopUpView
{
    public const int DisplayRankLimit = 20;

    private const float PatienceSeconds = 8f;
    private const int LeastPlacesShown = 8; // they fill the window, also for a player who is alone
    private const string TemplateName = "LeaderboardView_CampCombat";

    private CampCombatFeature _feature = null!;
    private int _rankingRequestVersion;
    private long _shownSeason;

    public required CampHeading Heading { get; init; }
    public required CampCombatScoreBar ScoreBar { get; init; }
    public required SceneObject RedList { get; init; }
    public required SceneObject BlueList { get; init; }
    public required Label Status { get; init; }
    public required CampRankPanel OwnRow { get; init; }
    public required Image OwnLantern { get; init; }
    public required KitButton Change { get; init; }

    public static void Show(CampCombatFeature owner)
    {
        if (UIController.IsShowing(TemplateName)
            || UIController.PopupUI(Template.Named(TemplateName), UILayers.Overlays, fadeOtherUIs: true)?.Get<CampLeaderboardView>() is not { } view)
            return;

        // Must come before the load, which runs at once up to its first wait and already draws
        // from the feature.
        view._feature = owner;
        owner.Changed += view.RefreshState;
        owner.CampBetrayed += view.RefreshAfterBetrayal;
        view.LoadOnOpeningAsync().Forget();
    }

    protected override void OnTeardown()
    {
        // The view may be torn down before Show has given it a feature, hence the null checks.
        // Left subscribed, a closed view would still be called and kept in memory by the feature.
        _feature?.Changed -= RefreshState;
        _feature?.CampBetrayed -= RefreshAfterBetrayal;
    }

    private void RefreshAfterBetrayal() => RefreshAsync(BeginLoading()).Forget();

    private void RefreshState()
    {
        // The load draws its empty lists through ShowRanking, which calls back here. That ends at
        // once, because BeginLoading has stored the new season first.
        if (_shownSeason != _feature.SeasonKey) // Monday has come while it was open
            RefreshAsync(BeginLoading()).Forget();

        ScoreBar.Bind(_feature.Totals);
        Heading.BindPickedSide(_feature.Member?.CampKey);
        OwnLantern.Sprite = CampLook.Of(_feature.Member?.CampKey).Icon;
        Change.Interactable = _feature is { Ready: true, NeedsSelection: false, Busy: false };
        // Only the look tells that no change is left. The button can still be pressed, so that
        // ChangeCamp can say why nothing happens.
        Change.Panel.Look = CampCombatSeason.HasCampChangesRemaining(_feature.Member) ? Palette.Of(Meaning.Magic) : Palette.Unusable;
    }

    /// <summary>The player's own gold goes first, so that the ranking holds it.</summary>
    private async Task LoadOnOpeningAsync()
    {
        // Taken before the upload, so a switch of camp or a new week during it makes this load
        // outdated.
        var version = BeginLoading();
        try
        {
            var sync = _feature.UploadAndRefreshAsync();
            // This only watches the time. The task is awaited again below, so a late success still
            // goes on to the ranking and a failure reaches the catch.
            await TellIfLateAsync(sync, version);
            await sync;
        }
        catch (Exception failure)
        {
            Log.Warning("[CampCombat] Leaderboard opening sync failed: " + failure.Message);
            ShowFailure(version);
            return;
        }

        if (IsAwaited(version))
            await RefreshAsync(version);
    }

    private async Task RefreshAsync(int version)
    {
        // Copied before the first wait: _shownSeason may move on meanwhile, and the clearing below
        // must name the season that was read.
        var (season, repository) = (_shownSeason, _feature.Repository);
        try
        {
            // The results keep the order of the calls, so camps[0] is red and camps[1] blue. If
            // one read fails, neither list is shown.
            var read = Task.WhenAll(repository.GetTopAsync(season, CampCombatSeason.Red), repository.GetTopAsync(season, CampCombatSeason.Blue));
            await TellIfLateAsync(read, version);
            var camps = await read;
            var (red, blue) = (camps[0], camps[1]);
            Log.Info($"[CampCombat] Ranking loaded: season={season}, red={red.Count}, blue={blue.Count}.");
            if (!IsAwaited(version))
                return;

            // The hint needs both camps to be empty. With 3 red and 0 blue the ranking is drawn,
            // and blue shows vacant places only.
            ShowRanking(red, blue, red.Count + blue.Count == 0 ? "HintMessage/NoRecord" : "");
            if (PublicPlaces.TakeTurnToClear("camps"))
                await Task.WhenAll(repository.ClearAsync(season, CampCombatSeason.Red, red), repository.ClearAsync(season, CampCombatSeason.Blue, blue));
        }
        catch (Exception failure)
        {
            Log.Warning("[CampCombat] Leaderboard refresh failed: " + failure.Message);
            ShowFailure(version);
        }
    }

    /// <returns>The number of the new request. Answers to earlier ones are dropped.</returns>
    private int BeginLoading()
    {
        _shownSeason = _feature.SeasonKey;
        ShowRanking([], [], "HintMessage/LoadingRecord");
        return ++_rankingRequestVersion;
    }

    /// <summary>A failure stands there until the answer comes, if it does.</summary>
    private async Task TellIfLateAsync(Task answer, int version)
    {
        // The version stays as it is, so an answer after 8 seconds still replaces the failure
        // text.
        if (!await answer.EndsWithin(PatienceSeconds))
            ShowFailure(version);
    }

    /// <summary>
    /// Ask this after every wait and before drawing: the window may be closed by then, or a newer
    /// load begun.
    /// </summary>
    private bool IsAwaited(int version) => this.Exists() && version == _rankingRequestVersion;

    private void ShowFailure(int version)
    {
        if (IsAwaited(version))
            ShowRanking([], [], "HintMessage/CampCombatRecordError");
    }

    private void ShowRanking(List<CampCombatEntry> red, List<CampCombatEntry> blue, string status)
    {
        var own = _feature.OwnEntry();
        // Looks only in the player's own camp. Without a camp it searches blue, and null means
        // that the player is not among the entries read.
        var listed = (_feature.Member?.CampKey == CampCombatSeason.Red ? red : blue).Find(entry => entry.PlayerGuid == own.PlayerGuid);
        var leastPlaces = status.Length == 0 ? LeastPlacesShown : 0; // a status needs the room
        Populate(RedList, red, listed, leastPlaces);
        Populate(BlueList, blue, listed, leastPlaces);
        // Rank and score come from the ranking where it has the player, so this row agrees with
        // the list above it.
        OwnRow.Bind(listed is null ? own : own with { Rank = listed.Rank, Score = listed.Score }, own: true);
        LocalizedText.Write(Status, status);
        RefreshState();
    }

    private static void Populate(SceneObject list, List<CampCombatEntry> entries, CampCombatEntry? own, int leastPlaces)
    {
        // Rows are made anew each time; without this they would pile up with every load.
        list.DestroyChildren();
        foreach (var entry in entries.Take(DisplayRankLimit))
            CampRankPanel.Add(Kit.In(list), $"Rank{entry.Rank}").Bind(entry, own: entry == own);
        // Fills up to the least number of places: 3 entries leave ranks 4 to 8 vacant, 8 or more
        // leave none. With a status the least is 0, so even an empty list adds nothing.
        for (var rank = entries.Count + 1; rank <= leastPlaces; rank++)
            CampRankPanel.AddVacant(Kit.In(list), rank);
    }

    private void ChangeCamp()
    {
        if (CampCombatSeason.HasCampChangesRemaining(_feature.Member))
            _feature.ShowSelectionPopup(switching: true);
        else
            HintViewManager.PlayMessage("BetrayCampLimitMax");
    }

    [Template(TemplateName)]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "CampCombat/Title", isFull: true);
        window.Text("", "Time", Letters.Centered with { Weight = 900 }).Object.Add<SeasonCountdown>();
        var heading = CampHeading.Add(window);
        var scoreBar = CampCombatScoreBar.Add(window.Object);
        var ranking = window.Scroll("Ranking");
        var lists = ranking.Row("Lists", alignment: Spot.Top);
        var ownRow = CampRankPanel.Add(window, "Own");
        window.Text("CampCombat/Rules", "Rules", Letters.Small with { Align = TextAlign.Center }, Palette.FadedInk);
        // The red lantern is only a start. RefreshState puts in the one that fits the player's
        // camp as soon as Show begins loading.
        var view = window.AsPopup(new CampLeaderboardView
        {
            Heading = heading,
            ScoreBar = scoreBar,
            RedList = AddList(lists, "Red"),
            BlueList = AddList(lists, "Blue"),
            Status = ranking.Note,
            OwnRow = ownRow,
            OwnLantern = Kit.Icon(ownRow.Object, "Lantern", CampLook.Red.Icon, 84f),
            Change = window.Button("Change", "CampCombat/BetraySelectTitle", Meaning.Magic, "Trade"),
        });
        view.Change.OnClick.Wire(view.ChangeCamp);
    }

    private static SceneObject AddList(Pane lists, string name)
    {
        // Both columns get the same widths, so neither camp is favoured when the window is wider.
        // Populate later fills the returned object.
        var list = lists.Column(name);
        (list.Box.PreferredWidth, list.Box.FlexibleWidth) = (300f, 1f);
        return list.Object;
    }
}
