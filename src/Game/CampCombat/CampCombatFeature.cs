using Velmoor.Game.Actors;
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Attacks.Deaths;
using Velmoor.Game.CampCombat.Database;
using Velmoor.Game.CampCombat.Entry;
using Velmoor.Game.CampCombat.Records;
using Velmoor.Game.CampCombat.Results;
using Velmoor.Game.CampCombat.Rewards;
using Velmoor.Game.CampCombat.Scores;
using Velmoor.Game.CampCombat.Views;
using Velmoor.Game.EndlessDungeon;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Levels;
using Velmoor.Game.Save;
using Velmoor.Game.Startup;
using Velmoor.Game.Startup.Records;
using Velmoor.Game.Ui;

namespace Velmoor.Game.CampCombat;

/// <summary>
/// The weekly contest of the two camps, for which all gold counts that foes drop. Every player chooses a camp anew each
/// week, and the game stands still until then.
/// </summary>
public sealed class CampCombatFeature : Component
{
    private const float SecondsBetweenChoices = 60f; // when no camp could be joined

    [ThreadStatic] private static CampCombatFeature? _instance;

    private readonly CampEntryFlow _entry;
    private readonly CampCombatRewardRetry _rewardRetry = new();
    private long _lastSeasonCheck = -1;
    private bool _isAppPaused;
    private bool _isChoosing;
    private float _nextChoiceAt;

    /// <summary>Something that the screens show has changed.</summary>
    public event Action? Changed;

    /// <summary>The player has paid and changed camps.</summary>
    public event Action? CampBetrayed;

    /// <summary>Null when the game runs without the contest.</summary>
    public static CampCombatFeature? Instance => _instance.OrNull();

    /// <summary>A returning player has no camp yet, or looks at what the contest has opened.</summary>
    public static bool BlocksAutomaticPopups =>
        MustChoose() || (Instance is { Ready: true } camp && !NeedsInitialSelection && camp.Popups.IsAnyOpen);

    /// <summary>The player has never had a camp.</summary>
    public static bool NeedsInitialSelection => !Profile.HasCompletedInitialCampSelection;

    public static IReadOnlyList<CampSeasonSelection> SelectionHistory => Profile.CampSeasonSelections;

    /// <summary>It has heard from the database, and does nothing before.</summary>
    public bool Ready { get; private set; }

    /// <summary>It is connecting, or a camp is being chosen. No gold counts meanwhile.</summary>
    public bool Busy { get; private set; }

    /// <summary>The last trouble, in words for the player; null after a success.</summary>
    public string? Error { get; internal set; }

    public ICampCombatRepository Repository { get; } = new FirebaseCampCombatRepository();
    public long SeasonKey { get; internal set; }

    /// <summary>Null while the player has no camp in this season.</summary>
    public CampCombatMember? Member => Memberships.GetValueOrDefault(SeasonKey);

    public bool NeedsSelection => Member is null;

    /// <summary>With the player's gold that is still on its way, so that a kill shows at once.</summary>
    public CampCombatTotals Totals => CampCombatScoreProjection.WithPending(ConfirmedTotals, SeasonKey, Member, Journal.Scores);

    /// <inheritdoc cref="Totals"/>
    public long DisplayScore => CampCombatScoreProjection.PersonalScore(SeasonKey, Member, Journal.Scores);

    public long Now => Clock.Now;
    public long ServerNow => Clock.ServerNow;
    public long SeasonTimeRemaining => Math.Max(0, SeasonKey + CampCombatSeason.WeekSeconds - Now);

    internal static PlayerSaveData Profile => PlayerSaveData.GetPlayerSaveData()!;

    /// <summary>By season, as far as the database has confirmed them.</summary>
    internal Dictionary<long, CampCombatMember> Memberships { get; set; } = [];

    /// <summary>The change of camp that holds the saves back until it has its answer.</summary>
    internal CampChoice? OpenChange { get; set; }

    internal CampCombatTotals ConfirmedTotals { get; set; } = new();
    internal CampJournal Journal { get; } = CampJournal.Load();
    internal CampClock Clock { get; } = new();
    internal ScoreUpload Upload { get; }
    internal TotalsReader TotalsReader { get; }
    internal SeasonResults Results { get; }
    internal CampPopups Popups { get; }

    private CampCombatFeature()
    {
        _entry = new CampEntryFlow(this);
        Upload = new ScoreUpload(this);
        TotalsReader = new TotalsReader(this);
        Results = new SeasonResults(this);
        Popups = new CampPopups(this);
    }

    /// <returns>Null when it can't begin and the player may play without the contest. A new player may not.</returns>
    public static async Task<CampCombatFeature?> InitializeAsync(SceneObject menuButtons)
    {
        Instance?.Object.Destroy();
        var camp = _instance = new SceneObject("CampCombat") { SurvivesSceneLoads = true }.Add(new CampCombatFeature());
        try
        {
            await camp.ConnectAsync();
            if (!camp.Exists()) // the game was taken down meanwhile
                return null;
            if (camp.Ready || NeedsInitialSelection)
            {
                if (!camp.Ready)
                    Log.Warning("[CampCombat] Initial camp selection is still required; keeping entry blocked until retry succeeds.");
                CampCombatMenuBar.Attach(menuButtons, camp);
                camp.RegisterSelectionHud(menuButtons);
                return camp;
            }

            Log.Warning("[CampCombat] Startup unavailable; normal game entry will continue. " + camp.Error);
        }
        catch (Exception fault) when (!NeedsInitialSelection)
        {
            Log.Error($"[CampCombat] Startup failed; normal game entry will continue. {fault}");
        }

        camp.Object.Destroy();
        return null;
    }

    protected override void OnActivated()
    {
        DeathResponse_ProjectBase.OnEnemyGoldDropped += CountGold;
        Enemy.OnEnemyKilled += SyncAfterBoss;
        LevelManager.OnDungeonCreated += OnAreaReady;
        SaveHandler.OnMoved += Journal.Persist; // under the new id
    }

    protected override void OnFrameUpdate()
    {
        if (_isAppPaused || !Ready)
            return;

        _entry.ReportFailedSelectionArea();
        if (!Busy)
            FollowSeason();
        if (_isChoosing && !MustChoose())
            EndChoice();
        if (Busy || AccountSessionManager.AreWritesSuspended) // another device plays
            return;

        if (Upload.IsDue)
            Upload.FlushAsync().Forget();
        if (TotalsReader.IsDue && !Upload.HasPending)
            TotalsReader.RefreshTotalsAsync().Forget();
        if (Clock.IsResyncDue)
            Clock.ResyncClockAsync().Forget();
        if (_rewardRetry.IsDue(Time.RealNow))
            DeliverSeasonRewardsAsync().Forget();
    }

    protected override void OnAppPause(bool paused)
    {
        _isAppPaused = paused;
        if (paused)
            return;

        Upload.MakeDue();
        TotalsReader.MakeDue();
        _rewardRetry.RetryOnResume(Time.RealNow);
        Clock.ResyncClockAsync().Forget();
    }

    protected override void OnAppQuit() => OpenChange?.SettleBeforeQuit();

    protected override void OnDeactivated()
    {
        DeathResponse_ProjectBase.OnEnemyGoldDropped -= CountGold;
        Enemy.OnEnemyKilled -= SyncAfterBoss;
        LevelManager.OnDungeonCreated -= OnAreaReady;
        SaveHandler.OnMoved -= Journal.Persist;
    }

    /// <summary>A returning player has no camp for this week. While the database is away nobody can join one, and all play on.</summary>
    public static bool MustChoose() => Instance is { Ready: true, NeedsSelection: true } camp && !NeedsInitialSelection
        && !SaveWatch.IsStalled && Time.RealNow >= camp._nextChoiceAt;

    /// <summary>The Long Shelves are never won, and until the choice no gold counts: there it comes between two floors.</summary>
    public static bool CanChoose() => Instance!._isChoosing || QuietMoment.IsNow || EndlessDungeonFeature.IsBetweenFloors;

    /// <summary>For every frame until the choice is made. The game stands still meanwhile.</summary>
    public static void Choose()
    {
        var camp = Instance!;
        camp._isChoosing = true;
        UIPauseManager.AcquirePause(camp);
        if (!camp.Busy && !AccountSessionManager.AreWritesSuspended)
            camp.ShowSelectionPopup(switching: false);
    }

    /// <summary>Never fails: a success makes it <see cref="Ready"/>, a failure leaves an <see cref="Error"/>.</summary>
    public async Task ConnectAsync()
    {
        if (Busy)
            return;

        SetBusy(true);
        try
        {
            await CampConnection.LoadAsync(this);
            if (!this.Exists())
                return;
            (Ready, Error) = (true, null);
            DeliverSeasonRewardsAsync().Forget();
        }
        catch (Exception failure)
        {
            Error = failure.Message; // a contest that was ready stays so, or the lanterns would no longer answer
            Log.Warning($"[CampCombat] Startup failed: {failure}");
        }

        SetBusy(false);
    }

    /// <summary>Begins the play: on the quay for a new player, else where the player left off.</summary>
    public void StartEntryFlow() => _entry.Start();

    /// <summary>Names parts of the HUD, which stay hidden until the first camp is chosen.</summary>
    public void RegisterSelectionHud(params ReadOnlySpan<SceneObject> parts)
    {
        foreach (var part in parts)
            _entry.RegisterHud(part);
    }

    /// <summary>Ends when a returning player has a camp. It does not wait for a new player, who has to walk to a lantern.</summary>
    public async Task CompleteStartupSelectionAsync()
    {
        Popups.IsStartupLoadingClosed = true;
        while (BlocksAutomaticPopups)
            await Task.Yield();
    }

    /// <param name="switching">Offers the paid change to a player who has a camp.</param>
    public void ShowSelectionPopup(bool switching) => Popups.Show(switching);

    public void SelectFromProp(string camp) => SelectCampAsync(camp).Forget();

    /// <summary>Never fails: the player is told what is in the way.</summary>
    /// <returns>Whether this call has brought the player into the camp.</returns>
    public async Task<bool> SelectCampAsync(string camp)
    {
        var choice = new CampChoice(this, camp);
        if (!Ready || Busy || !CampCombatSeason.IsCamp(camp) || !choice.IsAllowed())
            return false;

        SetBusy(true);
        try
        {
            await choice.MakeAsync();
            return true;
        }
        catch (Exception failure)
        {
            Error = failure.Message;
            if (_isChoosing)
                PostponeChoice();
            if (_isChoosing || !Popups.IsAnyOpen)
                HintViewManager.PlayRawMessage(Error, displayDurationSeconds: 4f, expandToFit: true);
            return false;
        }
        finally
        {
            SetBusy(false);
        }
    }

    /// <summary>Sends all gold that waits and reads the totals. Fails when some gold stays behind.</summary>
    public Task UploadAndRefreshAsync() => Upload.UploadAndRefreshAsync();

    /// <summary>The final totals of a finished season; null for one without gold.</summary>
    public Task<CampCombatTotals?> GetSeasonResultAsync(long season) => Results.GetSeasonResultAsync(season);

    /// <summary>Fetches the result that the player is about to be shown, if there is one. Never fails.</summary>
    public Task PreloadSeasonResultAsync()
    {
        var season = CampCombatSeason.GetKey(Now);
        var isDue = Ready && (NeedsSelection || season != SeasonKey) && season != Popups.ResultShownSeason;
        return isDue ? Results.PreloadAsync() : Task.CompletedTask;
    }

    public Task DeliverSeasonRewardsAsync() => _rewardRetry.RunAsync(() => new RewardDelivery(this).DeliverAsync());

    /// <summary>The player's row, without a rank.</summary>
    public CampCombatEntry OwnEntry() => new()
    {
        PlayerGuid = SaveHandler.UserGuid,
        PlayerName = Profile.playerName is { Length: > 0 } name ? name : "Player",
        HeroId = PartySaveData.LeaderID,
        Score = DisplayScore,
    };

    /// <summary>Asks what has become of a write that failed.</summary>
    /// <returns>Null when nothing is stored, and when the database is away.</returns>
    internal async Task<CampCombatMember?> TryReadMemberAsync(long season)
    {
        try
        {
            return await Repository.GetMemberAsync(season, SaveHandler.UserGuid).WithTimeout();
        }
        catch (Exception failure)
        {
            Log.Info("[CampCombat] The membership could not be read: " + failure.Message);
            return null;
        }
    }

    internal void Report(string? error)
    {
        Error = error;
        NotifyChanged();
    }

    internal void PostponeChoice() => _nextChoiceAt = Time.RealNow + SecondsBetweenChoices;

    internal void NotifyChanged() => Changed?.Invoke();

    internal void NotifyCampBetrayed() => CampBetrayed?.Invoke();

    private void SetBusy(bool isBusy)
    {
        Busy = isBusy;
        NotifyChanged();
    }

    /// <summary>Gold counts when it falls, whether or not the hero picks it up.</summary>
    private void CountGold(Enemy enemy, int gold)
    {
        var isCounting = Ready && !Busy && CampCombatSeason.GetKey(Now) == SeasonKey && !CampEntryFlow.IsInSelectionArea;
        if (!isCounting || Member is not { } member || gold < 1 || !enemy.CanDropGold)
            return;

        try
        {
            Upload.QueueGold(member, gold);
        }
        catch (Exception fault)
        {
            Log.Error($"[CampCombat] {gold} gold was not counted: {fault}"); // the foe's other drops come after this
        }
    }

    private void SyncAfterBoss(Enemy enemy)
    {
        if (Ready && !Busy && enemy is Boss or { CharacterData.IsBoss: EnemyType.Boss })
            Upload.SyncAfterBossAsync().Forget();
    }

    private void OnAreaReady() => _entry.RefreshHud();

    private void FollowSeason()
    {
        if (Now == _lastSeasonCheck)
            return;

        _lastSeasonCheck = Now;
        if (CampCombatSeason.GetKey(Now) == SeasonKey)
            return;

        (SeasonKey, ConfirmedTotals, _nextChoiceAt) = (CampCombatSeason.GetKey(Now), new(), 0f);
        Popups.CloseSelection(); // last week's, which would stand in the way of its result
        Report(error: null);
        if (!AccountSessionManager.AreWritesSuspended) // only the device that plays delivers, so that its own records hold the mail
            DeliverSeasonRewardsAsync().Forget();
    }

    private void EndChoice()
    {
        _isChoosing = false;
        Popups.CloseSelection();
        UIPauseManager.ReleasePause(this);
    }
}
