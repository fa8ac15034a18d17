using System.Runtime.ExceptionServices;
using Velmoor.Game.Save.Cloud;
using Velmoor.Game.Startup;
using Velmoor.Game.Ui;
using Velmoor.Services;
using Velmoor.Services.Database;

namespace Velmoor.Game.Save;

/// <summary>
/// The player's account. A feature gets a record by its key, changes it and hands it back to <see cref="Set"/>, which
/// stores it. Until then everybody sees the change and nobody keeps it.
/// </summary>
public static class SaveHandler
{
    [SharedByAllGames]
    private static readonly Type[] RecordTypes = [.. Marked.Types<SavedInAttribute>().OrderBy(static type => type.Name, StringComparer.Ordinal)];

    [ThreadStatic] private static Dictionary<Type, IFirebaseSaveDataHandler>? _handlers;
    [ThreadStatic] private static FirebaseSaveManager? _manager;
    [ThreadStatic] private static UnsentChanges? _unsent;
    [ThreadStatic] private static Task? _delivery;
    [ThreadStatic] private static Task<bool>? _move;
    [ThreadStatic] private static SaveFlushes? _flushes;
    [ThreadStatic] private static Task? _loading;
    [ThreadStatic] private static SaveLoadFailureInfo? _entryFailure;

    /// <summary>The save has moved to a login, and <see cref="UserGuid"/> is another.</summary>
    [field: ThreadStatic]
    public static event Action? OnMoved;

    /// <summary>The save is on its way to a login. What is written into the account past its records would miss the copy.</summary>
    public static bool IsMoving => _move is { IsCompleted: false };

    /// <summary>Whether there are records. Before, reads find nothing and writes are refused.</summary>
    public static bool IsInitialized => _handlers is not null;

    /// <summary>
    /// Names the account's node, <c>users/GUID</c>, and is the id of whoever is signed in, guest or login; empty before the
    /// account is loaded. The id is public: access needs the sign-in's token.
    /// </summary>
    public static string UserGuid => _manager?.UserGuid ?? "";

    /// <summary>Whether the account lies on the test server.</summary>
    public static bool IsUsingTestDatabase => _manager is not null && HostedServices.Host.Settings.ShouldUseTestDatabase;

    /// <inheritdoc cref="UnsentChanges.LostPlay"/>
    public static TimeSpan? LostPlay => _unsent?.LostPlay;

    private static IEnumerable<IFirebaseSaveDataHandler> Handlers => _handlers?.Values.AsEnumerable() ?? [];
    private static IEnumerable<IFirebaseSaveDataHandler> OwnHandlers => Handlers.Where(static handler => !handler.IsFromOthers);

    /// <summary>
    /// Takes over the account of whoever is signed in, a new player's too, and reads it, once in a game. This always ends
    /// well; then <see cref="GetInitialLoadFailures"/> tells what could not be read, and nobody may play on.
    /// </summary>
    /// <param name="onAnyHandlerLoaded">Hears the name of each kind of record when it is done, and the share that is.</param>
    public static Task InitializeAsync(Action<string, float>? onAnyHandlerLoaded = null)
    {
        if (_loading is null || (_loading.IsCompleted && !IsInitialized)) // after a failed entry the player may try again
            _loading = LoadAsync(onAnyHandlerLoaded);
        return _loading;
    }

    /// <summary>Plays without an account, as test scenes do: records last as long as the game.</summary>
    public static void InitializeInMemory() => _handlers ??= MakeHandlers(manager: null);

    public static IReadOnlyList<SaveLoadFailureInfo> GetInitialLoadFailures()
    {
        if (_entryFailure is not null)
            return [_entryFailure];
        return
        [
            .. from handler in Handlers
               where handler.InitialLoadException is not null
               select new SaveLoadFailureInfo(handler.TypeName, handler.InitialLoadException!),
        ];
    }

    /// <summary>The database that holds the account; null before it is opened.</summary>
    public static string? GetCurrentDatabaseUrl() => _manager?.CurrentDatabaseUrl;

    /// <summary>Whether there is anything of the player's own: a letter alone makes no account.</summary>
    public static bool HasLoadedAnySaveData() => OwnHandlers.Any(static handler => handler.GetAll().Count > 0);

    /// <summary>Whether the records of this kind were read, so that they may be written.</summary>
    public static bool HasHandler<T>() where T : class, ISaveDataInstance => FindLoaded(typeof(T)) is not null;

    public static T? GetWithKey<T>(string key) where T : class, ISaveDataInstance =>
        (T?)_handlers?.GetValueOrDefault(typeof(T))?.GetWithKey(key);

    /// <summary>A list of the caller's own, with the records that all share.</summary>
    public static List<T> GetAll<T>() where T : class, ISaveDataInstance =>
        _handlers?.GetValueOrDefault(typeof(T))?.GetAll().Cast<T>().ToList() ?? [];

    /// <summary>Of every kind.</summary>
    public static List<ISaveDataInstance> GetAllRecords() => [.. Handlers.SelectMany(static handler => handler.GetAll())];

    /// <summary>Stores a record. All that is set within one frame is stored together or not at all.</summary>
    public static void Set(ISaveDataInstance record) => Find(record.GetType())?.Set(record);

    public static void Remove(ISaveDataInstance record) => Find(record.GetType())?.Remove(record);

    public static void RemoveAll<T>() where T : class, ISaveDataInstance => Find(typeof(T))?.RemoveAll();

    /// <summary>Covers the screen until a record is stored, and only then lets the game see it.</summary>
    public static Task AsyncSet(ISaveDataInstance record) =>
        Find(record.GetType()) is { } handler ? Cover(handler.AsyncSet(record), $"save {record.GetSavePath()}") : Task.CompletedTask;

    /// <summary>Covers the screen until one field of a record is stored. The record holds the value already.</summary>
    public static Task AsyncSaveDirectlyToField(ISaveDataInstance record, object? value, string field) =>
        Find(record.GetType()) is { } handler
            ? Cover(handler.AsyncSaveDirectlyToField(record, value, field), $"save {record.GetSavePath()}/{field}")
            : Task.CompletedTask;

    /// <summary>Takes over what others have changed in the account. Records stay the same objects.</summary>
    public static async Task ReloadDataAsync<T>() where T : class, ISaveDataInstance
    {
        if (Find(typeof(T)) is not { } handler)
            return;
        await ServiceTimeout.Save.AwaitWithTimeoutAsync(handler.ReloadData(), $"reload {handler.TypeName}");
        if (handler.ReloadException is { } failure)
            ExceptionDispatchInfo.Throw(failure);
    }

    /// <inheritdoc cref="ReloadDataAsync"/>
    public static async Task ReloadAllDataAsync()
    {
        await ServiceTimeout.Save.AwaitWithTimeoutAsync(ReadAsync(Handlers, static handler => handler.ReloadData()), "reload account data");
        var failures = OwnHandlers.Select(static handler => handler.ReloadException).OfType<Exception>().ToList();
        if (failures.Count > 0)
            throw new AggregateException("One or more account data reloads failed.", failures);
    }

    /// <summary>Stores records together, or none of them. The game sees them once they are stored; a failure changes nothing.</summary>
    /// <param name="fields">By a record's save path, the only fields of it to store.</param>
    public static Task CommitAtomicallyAsync(IEnumerable<ISaveDataInstance> records, IReadOnlyDictionary<string, string[]>? fields = null) =>
        BeginCommit().SaveAtomicallyAsync(records, fields);

    /// <summary>Stores some records and removes others, all or nothing. The game sees it once it is stored.</summary>
    /// <param name="appliedByCaller">Cancel it after making the same changes by hand: the commit then leaves the game's records alone.</param>
    public static Task CommitReplacementAtomicallyAsync(
        IEnumerable<ISaveDataInstance> additions, IEnumerable<ISaveDataInstance> removals, CancellationToken appliedByCaller = default) =>
        BeginCommit().ReplaceAtomicallyAsync(additions, removals, appliedByCaller);

    /// <summary>Waits until all changes so far have arrived. Give it a time of your own: without a network it waits on.</summary>
    public static Task<SaveFlushResult> FlushPendingWritesAsync() =>
        _manager?.FlushPendingWritesAsync() ?? Task.FromResult(new SaveFlushResult(FirebaseSaveManager.DurabilityLevel));

    /// <inheritdoc cref="SaveOutbox.Hold"/>
    public static SaveHold HoldWrites(OpenPrice? price = null) => _manager!.Hold(price);

    /// <summary>A player who puts the game away may never come back, so what waits is sent now.</summary>
    public static void NotifyApplicationPause(bool isPaused)
    {
        if (isPaused)
            _flushes?.RequestBestEffortFlush(SaveFlushes.FlushReasonPause);
    }

    /// <inheritdoc cref="NotifyApplicationPause"/>
    public static void NotifyApplicationFocus(bool hasFocus)
    {
        if (!hasFocus)
            _flushes?.RequestBestEffortFlush(SaveFlushes.FlushReasonFocusLoss);
    }

    /// <summary>Whether the database holds anything of the account, be it records that no longer have a class.</summary>
    public static async Task<bool> AccountRootExistsAsync()
    {
        if (_manager is null)
            return true;
        var account = await ServiceTimeout.Save.AwaitWithTimeoutAsync(_manager.Account.ReadAsync(), "check account root");
        return account.Children.Any(static node => node.Key != "Session");
    }

    /// <summary>The plain value at a path from the database's root; null when nothing is there.</summary>
    public static Task<object?> SimpleLoadWithFullPath(string fullPath) => _manager?.SimpleLoad(fullPath) ?? Task.FromResult<object?>(null);

    /// <summary>Reads the stored account, and tells why no game could start on it; null for a sound one.</summary>
    public static async Task<string?> ValidateAccountIntegrityAsync() => _manager is null
        ? "Firebase save manager is not initialized."
        : AccountSaveIntegrityValidator.ValidateAccountSnapshot(await _manager.Account.ReadAsync());

    /// <summary>Removes the account from the database. Suspend writes first: the records in memory stay, and so does the sign-in.</summary>
    /// <param name="givenUp">The player stays, and a removal must not arrive late.</param>
    public static Task DeleteAccount(CancellationToken givenUp = default)
    {
        Log.Info($"Deleting account from: {SavePaths.OfAccount(UserGuid)}");
        ForgetLostPlay();
        return RemoveStoredAccountAsync(givenUp);
    }

    /// <summary>For developers: empties the account, stored and in memory. Its sign-in stays.</summary>
    public static async Task ResetCurrentAccount()
    {
        Log.Info($"Resetting account from: {SavePaths.OfAccount(UserGuid)}");
        await RemoveStoredAccountAsync();
        await AccountSessionManager.ClaimSessionAsync(UserGuid); // without a session nothing may be written into an empty account
        foreach (var handler in Handlers)
            handler.RemoveAll();
    }

    /// <summary>Moves the account to a login that has none. Later changes go there.</summary>
    /// <returns>False when the login has one of its own, which stays as it is, or there is nothing to move.</returns>
    public static Task<bool> CloneSaveDataToNewUID(AccountVisit login) => _move = MoveAsync(login);

    /// <summary>Takes the account over from whatever device played it, with all that was played on this one and could not be saved.</summary>
    /// <inheritdoc cref="AccountSessionManager.ClaimSessionAsync"/>
    internal static async Task<string?> ClaimAccountAsync(string userGuid, bool resumeWrites = true)
    {
        HostedServices.Host.ForgetFullDisk(); // or a slow line would be given up for an old refusal
        if (_unsent?.UserGuid != userGuid)
            (_unsent, _delivery) = (new UnsentChanges(userGuid), null);
        if (_delivery is { IsCompleted: false }) // it goes on after its timeout, and would take the next one's claim for another device's
            HostedServices.Database.Root().RetryNow();
        else
            _delivery = _unsent.DeliverAsync();
        await ServiceTimeout.Session.AwaitWriteAsync(_delivery, "send what was kept on this device");
        return await AccountSessionManager.ClaimSessionAsync(userGuid, resumeWrites);
    }

    /// <summary>The player has heard of it.</summary>
    internal static void ForgetLostPlay() => _unsent?.Forget();

    /// <summary>The account has moved to this id: records and session follow in one step.</summary>
    internal static void SetUSERGUID(string userGuid)
    {
        _manager!.ChangeSaveManagerGUID(userGuid);
        AccountSessionManager.MoveTo(userGuid);
        OnMoved?.Invoke();
    }

    private static async Task<bool> MoveAsync(AccountVisit login) =>
        _manager is not null && !await AccountClone.HasSaveAsync(login, UserGuid) && await AccountClone.MoveAsync(_manager, login);

    private static Task RemoveStoredAccountAsync(CancellationToken givenUp = default) =>
        _manager?.RemoveByPathAsync(SavePaths.OfAccount(UserGuid), givenUp) ?? Task.CompletedTask;

    private static async Task LoadAsync(Action<string, float>? onAnyHandlerLoaded)
    {
        _entryFailure = null;
        var step = SaveLoadFailureInfo.SignIn;
        try
        {
            var userGuid = await ServiceTimeout.Save.AwaitWithTimeoutAsync(SignInAsync(), "sign in");
            step = SaveLoadFailureInfo.SessionClaim;
            if (!AccountSessionManager.HasClaimedSession) // a login has
                await ClaimAccountAsync(userGuid); // before the reading: what others did until now is there
            _manager = new FirebaseSaveManager(_unsent!);
            _flushes = GameHost.Current.Own(new SaveFlushes(_manager));
        }
        catch (Exception failure)
        {
            _entryFailure = HostedServices.Accounts.NeedsPassword
                ? new(SaveLoadFailureInfo.SignIn, new DatabaseException(DatabaseError.InvalidToken, "This device is signed out.", failure))
                : new(step, failure);
            return;
        }

        var handlers = MakeHandlers(_manager);
        var loaded = 0;
        await ReadAsync(handlers.Values, LoadAsync);
        _handlers = handlers; // not before: what looks new would take the place of what is there

        async Task LoadAsync(IFirebaseSaveDataHandler handler)
        {
            try
            {
                await ServiceTimeout.Save.AwaitWithTimeoutAsync(handler.LoadData(), $"load {handler.TypeName}");
            }
            catch (TimeoutException late)
            {
                handler.SetInitialLoadException(late);
                Log.Error($"Initial save load failed for {handler.TypeName}: {late}");
            }

            loaded++;
            onAnyHandlerLoaded?.Invoke(handler.TypeName, loaded / (float)handlers.Values.Count(static handler => !handler.IsFromOthers));
        }
    }

    /// <summary>Every way into the account reads it here, and waits only for what the player's own games have written.</summary>
    private static Task ReadAsync(IEnumerable<IFirebaseSaveDataHandler> handlers, Func<IFirebaseSaveDataHandler, Task> read)
    {
        var kinds = handlers.ToLookup(static handler => handler.IsFromOthers);
        foreach (var handler in kinds[true])
            handler.ReloadData().Forget();
        return Task.WhenAll(kinds[false].Select(read));
    }

    /// <summary>A new player becomes a guest.</summary>
    /// <returns>The account's id.</returns>
    private static async Task<string> SignInAsync()
    {
        if (!HostedServices.Host.CanWriteDataFolder())
            throw new DeviceException("DEVICE-FOLDER", "Account/FolderNotWritable", GameHost.Current.Options.DataFolder);
        if (HostedServices.Accounts.HasLostSignIn)
            throw new DeviceException("DEVICE-SIGN-IN", "Account/SignInDamaged");

        if (HostedServices.Accounts.IsAccountGone)
            await HostedServices.Host.FindPlayerAsync(); // the right database may be back
        var player = HostedServices.Accounts.Current ?? await HostedServices.Accounts.SignInAsGuestAsync();
        return player.Id;
    }

    private static Dictionary<Type, IFirebaseSaveDataHandler> MakeHandlers(FirebaseSaveManager? manager)
    {
        var unsaved = UnsavedChanges.Watch();
        return RecordTypes.ToDictionary(
            static type => type, IFirebaseSaveDataHandler (type) => new FirebaseRelatedDataHandler(type, manager, unsaved));
    }

    private static IFirebaseSaveDataHandler? FindLoaded(Type recordType) =>
        _handlers?.GetValueOrDefault(recordType) is { InitialLoadException: null } handler ? handler : null;

    /// <summary>For writing: there must be an account, and the records of this kind must have been read.</summary>
    private static IFirebaseSaveDataHandler? Find(Type recordType)
    {
        var handler = FindLoaded(recordType);
        if (!IsInitialized)
            Log.Error($"SaveHandler is not initialized. Please call Initialize() first. No {recordType.Name} was written.");
        else if (handler is null)
            Log.Error($"No handler for {recordType.Name}. Its records could not be read, or the class lacks [SavedIn].");
        return handler;
    }

    private static SaveCommit BeginCommit() => new(_manager, _handlers ?? throw new InvalidOperationException("Save storage is not ready."));

    private static async Task Cover(Task write, string what)
    {
        UIController.ShowGeneralBlackScreen(true);
        try
        {
            await ServiceTimeout.Save.AwaitWithTimeoutAsync(write, what); // without a network it may take hours, and still arrives
        }
        finally
        {
            UIController.ShowGeneralBlackScreen(false);
        }
    }
}

/// <summary>A kind of record that could not be read at the start, or one of the two steps before the reading.</summary>
public sealed record SaveLoadFailureInfo(string HandlerType, Exception Exception)
{
    public const string SignIn = "Account";
    public const string SessionClaim = "Session";
}
