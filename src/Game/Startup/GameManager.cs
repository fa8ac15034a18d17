using Velmoor.Engine.Storage;
using Velmoor.Game.Abilities;
using Velmoor.Game.Actors;
using Velmoor.Game.Analytics;
using Velmoor.Game.Data;
using Velmoor.Game.Experiments;
using Velmoor.Game.Save;
using Velmoor.Game.Startup.Entry;
using Velmoor.Game.Startup.Settings;
using Velmoor.Game.Startup.Views;
using Velmoor.Services.Reports;

namespace Velmoor.Game.Startup;

/// <summary>
/// The spine of a run: it loads the tables behind the splash screen, opens the account when the player presses Start, and
/// starts the game. Everybody else hangs off its events.
/// </summary>
/// <remarks>
/// In order: <see cref="OnGameDataInitialized"/>, the server's gate, Start, <see cref="AccountEntry"/>,
/// <see cref="OnAllSaveLoadedCompleted"/>, <see cref="GameStart"/>, <see cref="OnGameStart"/>.
/// </remarks>
public sealed class GameManager : Singleton
{
    private const int StartupLoadingStepCount = 31; // one more than there are: the server's gate fills the rest of the bar
    private const int LongestErrorEvent = 256;
    private const string InstallTrackedKey = "HasTrackedInstall";

    private int _startupLoadingStep;
    private bool _isHandlingLog;
    private Task? _entering;

    /// <summary>The tables are there.</summary>
    [field: ThreadStatic]
    public static event Action? OnGameDataInitialized;

    [field: ThreadStatic]
    public static event Action<float>? OnStartupLoadingProgress;

    /// <summary>Hears the name of each kind of record when it is read, and the share that is.</summary>
    [field: ThreadStatic]
    public static event Action<string, float>? BroadCastAnyHandlerLoaded;

    /// <summary>Hears why nobody can play this account now, for the player and for support.</summary>
    [field: ThreadStatic]
    public static event Action<string>? OnEntryBlocked;

    /// <summary>
    /// The records and the clock are there. A new save has no party and no hero yet. It comes again when another device gives the account
    /// back: then some records may be new, and some gone.
    /// </summary>
    [field: ThreadStatic]
    public static event Action? OnAllSaveLoadedCompleted;

    /// <summary>The HUD stands, the splash screen is gone, and the area is on its way. It comes again when another device gives the account back.</summary>
    [field: ThreadStatic]
    public static event Action? OnGameStart;

    [field: ThreadStatic]
    public static event Action? OnSaveDataCloned;

    /// <summary>Null in scenes that are not the game.</summary>
    public static GameManager? Instance => Newest<GameManager>();

    [field: ThreadStatic]
    public static bool HasCompletedSaveLoad { get; internal set; }

    /// <summary>From <see cref="OnGameStart"/> on.</summary>
    [field: ThreadStatic]
    public static bool HasGameStarted { get; private set; }

    /// <summary>How long nobody had played the account at this entry.</summary>
    [field: ThreadStatic]
    public static long PreviousSessionOfflineDurationMilliseconds { get; internal set; }

    public required GameDataManager Tables { get; init; }
    public required AbilityManager Abilities { get; init; }
    public required CrashlyticsInit CrashReports { get; init; }

    /// <summary>This run makes the account's save.</summary>
    public bool isNewSave { get; set; }

    /// <summary>The hero has fallen, or another device plays. It only tells; it stops no clock.</summary>
    public bool gamePaused { get; set; }

    protected override void OnCreated()
    {
        base.OnCreated();
        Object.SurvivesSceneLoads = true;
        Log.Listen(OnLogMessageReceived);
    }

    // Not at creation: by the first frame every manager of the scene listens.
    protected override void OnStarted() => StartUpAsync().Forget();

    protected override void OnFrameUpdate() => ExperimentService.TickMission1EnrollmentRefresh();

    protected override void OnAppPause(bool paused)
    {
        SaveHandler.NotifyApplicationPause(paused);
        if (paused)
            return;

        InitSocialSdk();
        SessionGuard.TrySyncForegroundState();
    }

    protected override void OnAppFocus(bool hasFocus)
    {
        SaveHandler.NotifyApplicationFocus(hasFocus);
        if (hasFocus)
            SessionGuard.TrySyncForegroundState();
    }

    protected override void OnAppQuit() => AccountSessionManager.StopMonitoring();

    protected override void OnTeardown() => Log.StopListening(OnLogMessageReceived);

    public static string GetDisplayVersionText() => $"v. {App.Version}a";

    /// <summary>Opens this device's account, or begins a new one, and starts the game. Once in a run, unless nobody got in.</summary>
    public static Task LoadFirebaseSaveData() => LoadSaveDataAfter(static () => Task.CompletedTask);

    public void SetGamePauseState(bool setTo) => gamePaused = setTo;

    /// <returns>Whether crashes are reported.</returns>
    public Task<bool> LoadCrashlyticsAsync() => CrashReports.DoInitAsync();

    public void RecordStartupException(Exception exception) => CrashReports.RecordException(exception);

    /// <summary>The same for an account that is written first. Start, if it is pressed meanwhile, waits for that too.</summary>
    internal static Task LoadSaveDataAfter(Func<Task> write)
    {
        var game = Instance ?? throw new InvalidOperationException("Only the game's own scene opens an account");
        if (game._entering is null || (game._entering.IsCompleted && !SaveHandler.IsInitialized))
            game._entering = game.EnterAsync(write);
        return game._entering;
    }

    internal static void NotifyEntryBlocked(string text) => OnEntryBlocked?.Invoke(text);

    internal static void NotifyAllSaveLoaded() => OnAllSaveLoadedCompleted?.Invoke();

    internal static void NotifySaveDataCloned() => OnSaveDataCloned?.Invoke();

    internal static void NotifyGameStart()
    {
        HasGameStarted = true;
        OnGameStart?.Invoke();
    }

    private static void InitSocialSdk()
    {
        var social = HostedServices.Social;
        if (social.IsInitialized)
            social.ReportActivation();
        else
            social.Initialize(social.ReportActivation);
    }

    private static void MarkInstall()
    {
        Preferences.SetInt(InstallTrackedKey, 1);
        Preferences.Save();
    }

    private async Task EnterAsync(Func<Task> write)
    {
        await write();
        await AccountEntry.LoadAsync(this, static (kind, share) => BroadCastAnyHandlerLoaded?.Invoke(kind, share));
    }

    private async Task StartUpAsync()
    {
        var stage = "services";
        try
        {
            SettingView.ApplySavedCameraShakePreference();
            FpsPreference.ApplyPreferredFps();
            SplashScreen.Open();
            InitSocialSdk();
            MarkInstall();

            stage = "asset preload";
            if (!await AssetManager.PreloadByLabel("Init"))
                throw new InvalidDataException("The templates could not be loaded.");
            ReportStartupLoadingStep();

            stage = "game data";
            await Tables.PrepareAsync();
            ReportStartupLoadingStep();
            Tables.Initialize();
            ReportStartupLoadingStep();
            for (var frame = Time.Frame; Time.Frame == frame;) // the player sees the splash screen before the long work
                await Task.Yield();
            Tables.LoadAll(ReportStartupLoadingStep);
            StartCrashlyticsEarlyAsync().Forget(); // it opens the services' store, which would hold up the tables and so the bar

            stage = "abilities";
            Abilities.Init();
            ReportStartupLoadingStep();
            OnGameDataInitialized?.Invoke();
        }
        catch (Exception failure)
        {
            EntryBlock.BlockForException("The game could not start.", stage, failure);
        }
    }

    private async Task StartCrashlyticsEarlyAsync()
    {
        if (!await LoadCrashlyticsAsync())
            Log.Warning("[GameManager] The crash reporter was not ready during early start-up; device logs remain the only record.");
    }

    private void ReportStartupLoadingStep() => OnStartupLoadingProgress?.Invoke(++_startupLoadingStep / (float)StartupLoadingStepCount);

    private void OnLogMessageReceived(LogLine line)
    {
        if (line.Level < LogLevel.Error || _isHandlingLog)
            return;

        _isHandlingLog = true; // sending may log an error of its own
        try
        {
            var severity = line.Level == LogLevel.Exception ? ErrorSeverity.Critical : ErrorSeverity.Error;
            GameAnalyticEventHandler.SendErrorEvent(severity, line.Text[..Math.Min(line.Text.Length, LongestErrorEvent)]);
        }
        finally
        {
            _isHandlingLog = false;
        }
    }
}
