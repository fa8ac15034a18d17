using System.Net.NetworkInformation;
using Velmoor.Services.Accounts;
using Velmoor.Services.Ads;
using Velmoor.Services.Content;
using Velmoor.Services.Database;
using Velmoor.Services.Embedded;
using Velmoor.Services.Notifications;
using Velmoor.Services.Reports;
using Velmoor.Services.ServerTime;

namespace Velmoor.Services;

/// <summary>
/// All services of one running game. Without addresses in the settings they are answered inside the game, and all of
/// it works with nothing to set up.
/// </summary>
public sealed class ServiceHost : IDisposable
{
    private readonly TimeProvider _time;
    private readonly Action<string> _report;
    private readonly string? _dataFolder;
    private readonly HttpClient _web = new() { Timeout = Timeout.InfiniteTimeSpan }; // waits follow the game's clock
    private readonly HttpClient _project;
    private readonly LateHandler? _inside;
    private readonly RoomWatch? _room;
    private readonly EmbeddedServer? _sharedServer;
    private EmbeddedServer? _ownServer;

    /// <summary>With the addresses that are in use, also where the file leaves them blank.</summary>
    public ServiceSettings Settings { get; }

    public AccountClient Accounts { get; }
    public RealtimeDatabase Database { get; }
    public OwnClips Ads { get; }
    public LocalAnalytics Analytics { get; }
    public LocalCrashReporter Crashes { get; }

    /// <summary>What analytics and crash reporter have written down.</summary>
    public ReportFile Reports { get; }

    public LocalNotifications Notifications { get; }
    public ShippedContent Content { get; }
    public WebTime ServerTime { get; }
    public SocialNetwork Social { get; } = new();

    /// <summary>What goes wrong between the game and the services inside it. Ads and content have faults of their own.</summary>
    public Faults Faults { get; } = new();

    /// <summary>No hosted project answers, so every address leads to the same store.</summary>
    public bool IsInsideGame => _inside is not null;

    /// <summary>The disk of a shared database is full: it can be read, and takes nothing.</summary>
    public bool IsDatabaseFull => _ownServer is null && _room?.IsFull == true;

    /// <summary>By the clock of these services, on any thread.</summary>
    public DateTime UtcNow => _time.GetUtcNow().UtcDateTime;

    /// <summary>What has happened to the player's files, until <see cref="ForgetMishap"/>. It is known once the services have started.</summary>
    public StoreMishap? Mishap =>
        _ownServer?.Mishap ?? (Accounts.HasMendedSignIn ? new StoreMishap(StoreLoss.Nothing) : null);

    public bool HasNetwork => !Faults.IsOffline && (_inside is not null || NetworkInterface.GetIsNetworkAvailable());

    /// <param name="time">The system's where frames are drawn. A stepped clock keeps all work on the thread that steps it.</param>
    /// <param name="dataFolder">The player's; null keeps everything in memory.</param>
    /// <param name="report">Hears what a player or developer should know, on any thread. No secret reaches it.</param>
    /// <param name="server">Answers where the settings name no address, in place of one that is the game's own.</param>
    public ServiceHost(
        ServiceSettings settings, TimeProvider time, string? dataFolder = null, Action<string>? report = null, EmbeddedServer? server = null)
    {
        settings.Check();
        Settings = settings.FillBlanks();
        _time = time;
        _report = report ?? (_ => { });
        _dataFolder = dataFolder;
        _sharedServer = server;

        var isClockReal = time == TimeProvider.System;
        _inside = settings.IsInsideGame ? new LateHandler(Open, worksInBackground: isClockReal) : null;
        HttpMessageHandler? way = _inside is not null ? _inside : new Uri(Settings.DatabaseUrl).IsLoopback ? new FewConnections() : null;
        _room = way is null ? null : new RoomWatch(way); // a hosted project has no disk of its own
        _project = _room is null ? _web : new HttpClient(_room) { Timeout = Timeout.InfiniteTimeSpan };

        var accounts = new AccountAddresses(
            new Uri(Settings.AccountsUrl), new Uri(Settings.TokensUrl), Settings.ApiKey, IsHosted: settings.AccountsUrl.Length > 0);
        Accounts = new AccountClient(_project, accounts, time, FindSignInFile(accounts.Accounts), _report)
        {
            OwnKeys = _inside is null ? null : uid => _ownServer?.Readmit(uid),
            HasSave = HasSaveAsync,
        };
        Database = OpenDatabase(Accounts);

        Reports = new ReportFile(FileOf("reports.jsonl"), time, _report) { IsOff = !settings.KeepsReports };
        Analytics = new LocalAnalytics(Reports, time);
        Crashes = new LocalCrashReporter(Reports);
        Notifications = new LocalNotifications(time, FileOf("notifications.json"), isClockReal ? DesktopNotice.Show : null, _report);
        Ads = new OwnClips(time);
        Content = new ShippedContent(time);
        ServerTime = new WebTime(_web, AddressOrNull(settings.TimeUrl), AddressOrNull(settings.WorldTimeUrl), time);
    }

    /// <summary>Gets everything ready for the first request, and says whether it can be answered.</summary>
    public async Task<ServiceStatus> StartAsync()
    {
        SameThread.FromHere();
        try
        {
            if (_inside is not null)
                await _inside.OpenAsync();
            return ServiceStatus.Available;
        }
        catch (HttpRequestException disk)
        {
            _report($"The services inside the game can't start: {disk.Message}");
            return disk.InnerException is NewerFileException ? ServiceStatus.StoreIsNewer : ServiceStatus.StoreUnavailable;
        }
    }

    /// <summary>The player has heard of it.</summary>
    public void ForgetMishap()
    {
        Accounts.ForgetDamage();
        _ownServer?.ForgetMishap();
    }

    /// <summary>A shared database that was full may have room by now.</summary>
    public void ForgetFullDisk() => _room?.Forget();

    /// <summary>Another window on the same data folder may have signed in since this one started. Call it before an account is opened.</summary>
    public void ReadSignInAgain() => Accounts.ReadAgain();

    /// <inheritdoc cref="AccountClient.FindPlayerAsync"/>
    /// <exception cref="AccountException">The service can't be asked now.</exception>
    public Task FindPlayerAsync() => Accounts.FindPlayerAsync();

    /// <summary>Those who have played on this data folder, when nobody is signed in. A new game would bury theirs.</summary>
    public IReadOnlyList<Account> FindLostAccounts() => Accounts.Current is null ? _ownServer?.FindAccounts() ?? [] : [];

    /// <summary>Signs in to such an account, to look into it or to stay.</summary>
    public Task<AccountVisit> VisitLostAsync(Account account) => VisitAsync(visitor => Task.FromResult(((AccountClient)visitor).Return(account)));

    /// <summary>Writes again what lies beside the store, after the folder was deleted under the running game.</summary>
    public void KeepSignInAgain() => Accounts.KeepAgain();

    /// <inheritdoc cref="FolderOwner.FindWayBack"/>
    public string? FindWayBackToDataFolder() => _dataFolder is null ? null : FolderOwner.FindWayBack(_dataFolder);

    /// <summary>A text in the player's data folder that belongs to this database.</summary>
    public SafeText FindText(string name) => new(FileOf($"{PlaceOf(new Uri(Settings.DatabaseUrl))}-{name}"), _report);

    /// <summary>All such texts whose names begin alike, also where only the second copy is left, or the beginning of one.</summary>
    public IReadOnlyList<SafeText> FindTexts(string beginning) =>
        Path.GetDirectoryName(FileOf(beginning)) is { } folder && Directory.Exists(folder)
            ?
            [
                .. Directory.EnumerateFiles(folder, $"{PlaceOf(new Uri(Settings.DatabaseUrl))}-{beginning}*.json*", SearchOption.AllDirectories)
                    .Select(static file => Path.GetFileName(file.EndsWith(OwnFile.Unfinished, StringComparison.Ordinal) ? file[..^OwnFile.Unfinished.Length] : file)).Distinct()
                    .Select(name => new SafeText(FileOf(name), _report)),
            ]
            : [];

    /// <summary>Tries it out: false on a full disk or in a read-only folder.</summary>
    public bool CanWriteDataFolder()
    {
        if (FileOf($"probe-{Guid.NewGuid():N}") is not { } probe)
            return true;

        try
        {
            OwnFile.MakeFolderOf(probe);
            using var file = File.Create(probe, bufferSize: 1, FileOptions.DeleteOnClose);
            file.Write(new byte[64 * 1024]);
            return true;
        }
        catch (Exception disk) when (disk is IOException or UnauthorizedAccessException)
        {
            return false;
        }
    }

    /// <summary>Signs in to another account while the present one stays: so one can look into it first, and bring something along.</summary>
    public async Task<AccountVisit> VisitAsync(Func<IAccounts, Task<Account>> signIn)
    {
        SameThread.FromHere();
        var visitor = Accounts.OpenAnother();
        var account = await signIn(visitor);
        return new AccountVisit(account, OpenDatabase(visitor), () => OpenDatabase(Accounts.Become(visitor)));
    }

    /// <summary>Starts work that needs nothing of the game: beside its thread, or on it where a stepped clock waits for nobody.</summary>
    public void Start(Func<Task> work) => _ = _time == TimeProvider.System ? Task.Run(work) : work();

    /// <summary>Lets the calling thread stand still until work of these services ends. Only for the end of a game.</summary>
    /// <returns>False when time is up. A stepped clock stands still too, so there it is up at once.</returns>
    public bool Wait(Task work, TimeSpan limit) => Task.WaitAny([work], _time == TimeProvider.System ? limit : TimeSpan.Zero) == 0;

    public void Dispose()
    {
        Crashes.Dispose();
        Notifications.Dispose();
        _project.Dispose();
        _web.Dispose();
        _ownServer?.Dispose();
    }

    private RealtimeDatabase OpenDatabase(AccountClient player) => new(_project, new Uri(Settings.DatabaseUrl), player, _time);

    private EmbeddedHandler Open()
    {
        try
        {
            var server = _sharedServer ?? (_ownServer = new EmbeddedServer(_time, _dataFolder, _report, OperatorNodes.ReadFile(Settings.OperatorFile, _report)));
            return server.Connect(_time, Faults);
        }
        catch (IOException disk)
        {
            throw new HttpRequestException(HttpRequestError.ConnectionError, disk.Message, disk);
        }
    }

    private string? FileOf(string name) => OwnFile.In(_dataFolder, name);

    /// <summary>Another service knows nobody from here, so each has its own file. Older versions had one for either name of this machine.</summary>
    private string? FindSignInFile(Uri service)
    {
        var file = FileOf($"account-{PlaceOf(service)}.json");
        string?[] older = service.Host is "localhost" or "127.0.0.1"
            ? [FileOf($"account-{service.Host}-{service.Port}.json"), file, FileOf($"account-localhost-{service.Port}.json")]
            : [];
        return Array.Find(older, static file => File.Exists(file) || (file is not null && File.Exists(OwnFile.CopyOf(file)))) ?? file;
    }

    private async Task<bool> HasSaveAsync(AccountClient player)
    {
        try
        {
            return (await OpenDatabase(player).Root().Child($"users/{player.Current!.Id}/PlayerSave").ReadAsync()).Exists;
        }
        catch (DatabaseException trouble)
        {
            throw new AccountException(AccountError.NetworkRequestFailed, trouble.Message, trouble);
        }
    }

    private static string PlaceOf(Uri address) => $"{(address.Host == "localhost" ? "127.0.0.1" : address.Host)}-{address.Port}";

    private static Uri? AddressOrNull(string address) => address.Length == 0 ? null : new Uri(address);
}

/// <summary>Players quote the name to support.</summary>
public enum ServiceStatus
{
    Available,

    /// <summary>The player's data folder can't be written to.</summary>
    StoreUnavailable,

    /// <summary>A newer version of the game has written what lies there.</summary>
    StoreIsNewer,
}

/// <summary>Another account of this player, beside the one that is signed in.</summary>
/// <param name="Database">In the name of that account.</param>
/// <param name="Stay">Leaves the present account for this one, and returns the database as the former one sees it. It takes no network.</param>
public sealed record AccountVisit(Account Account, IRealtimeDatabase Database, Func<IRealtimeDatabase> Stay);
