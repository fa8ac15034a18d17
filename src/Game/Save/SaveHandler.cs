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
    private const float TimeoutSeconds = 20f;

    [SharedByAllGames]
    private static readonly Type[] RecordTypes = [.. Marked.Types<SavedInAttribute>().OrderBy(static type => type.Name, StringComparer.Ordinal)];

    [ThreadStatic] private static Dictionary<Type, FirebaseRelatedDataHandler>? _handlers;
    [ThreadStatic] private static FirebaseSaveManager? _manager;
    [ThreadStatic] private static Task? _loading;
    [ThreadStatic] private static SaveLoadFailureInfo? _entryFailure;

    /// <summary>Whether there are records. Before, reads find nothing and writes are refused.</summary>
    public static bool IsInitialized => _handlers is not null;

    /// <summary>
    /// Names the account's node, <c>users/GUID</c>, and is the id of whoever is signed in, guest or login; empty before the
    /// account is loaded. The id is public: access needs the sign-in's token.
    /// </summary>
    public static string UserGuid => _manager?.UserGuid ?? "";

    /// <summary>Whether the account lies on the test server.</summary>
    public static bool IsUsingTestDatabase =>
        _manager is not null && HostedServices.Host.Settings is { TestDatabaseUrl.Length: > 0 } settings
        && settings.TestDatabaseUrl.Equals(settings.DatabaseUrl, StringComparison.OrdinalIgnoreCase);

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

    public static IReadOnlyList<SaveLoadFailureInfo> GetInitialLoadFailures() =>
    [
        .. _entryFailure is null ? [] : (SaveLoadFailureInfo[])[_entryFailure],
        .. from handler in _handlers?.Values.AsEnumerable() ?? []
           let failure = handler.InitialLoadException
           where failure is not null
           select new SaveLoadFailureInfo(handler.TypeName, failure),
    ];

    public static bool HasLoadedAnySaveData() => _handlers?.Values.Any(static handler => handler.Records.Count > 0) == true;

    public static T? GetWithKey<T>(string key) where T : class, ISaveDataInstance =>
        (T?)_handlers?.GetValueOrDefault(typeof(T))?.GetWithKey(key);

    /// <summary>A list of the caller's own, with the records that all share.</summary>
    public static List<T> GetAll<T>() where T : class, ISaveDataInstance =>
        _handlers?.GetValueOrDefault(typeof(T))?.Records.Cast<T>().ToList() ?? [];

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
    public static Task ReloadDataAsync<T>() where T : class, ISaveDataInstance =>
        Find(typeof(T))?.ReloadData().Within(TimeoutSeconds, $"reload {typeof(T).Name}") ?? Task.CompletedTask;

    /// <inheritdoc cref="ReloadDataAsync"/>
    public static Task ReloadAllDataAsync() =>
        Task.WhenAll(_handlers?.Values.Select(static handler => handler.ReloadData()) ?? []).Within(TimeoutSeconds, "reload account data");

    /// <summary>
    /// Stores and removes records together, or none of them. The game sees it once it is stored; a failure changes nothing.
    /// </summary>
    /// <param name="fields">By a record's save path, the only fields of it to store.</param>
    /// <param name="appliedByCaller">Cancel it after making the same changes by hand: the commit then leaves the game's records alone.</param>
    public static Task CommitAtomicallyAsync(
        IEnumerable<ISaveDataInstance> records, IEnumerable<ISaveDataInstance>? removals = null,
        IReadOnlyDictionary<string, string[]>? fields = null, CancellationToken appliedByCaller = default)
    {
        var commit = new SaveCommit();
        foreach (var record in removals ?? [])
            commit.Remove(record, FindForCommit(record));
        foreach (var record in records)
        {
            if (fields?.GetValueOrDefault(record.GetSavePath()) is { } names)
                commit.AddFields(record, FindForCommit(record), names);
            else
                commit.Add(record, FindForCommit(record));
        }

        return commit.SendAsync(_manager, appliedByCaller);
    }

    /// <summary>Waits until all changes so far have arrived. Give it a time of your own: without a network it waits on.</summary>
    public static Task<SaveFlushResult> FlushPendingWritesAsync() =>
        _manager?.FlushPendingWritesAsync() ?? Task.FromResult(new SaveFlushResult([]));

    /// <summary>Waits until all changes so far are sent, and keeps later ones back until the result is disposed of.</summary>
    public static Task<IDisposable> HoldWritesAsync() => _manager!.HoldAsync();

    /// <summary>A player who puts the game away may never come back, so what waits is sent now.</summary>
    public static void NotifyApplicationPause(bool isPaused)
    {
        if (isPaused)
            FlushAndLogAsync("application pause").Forget();
    }

    /// <inheritdoc cref="NotifyApplicationPause"/>
    public static void NotifyApplicationFocus(bool hasFocus)
    {
        if (!hasFocus)
            FlushAndLogAsync("application focus lost").Forget();
    }

    /// <summary>Whether the database holds anything of the account, be it records that no longer have a class.</summary>
    public static async Task<bool> AccountRootExistsAsync() =>
        _manager is null
        || (await _manager.Account.ReadAsync().Within(TimeoutSeconds, "check account root")).Children.Any(static node => node.Key != "Session");

    /// <summary>Reads the stored account, and tells why no game could start on it; null for a sound one.</summary>
    public static async Task<string?> ValidateAccountIntegrityAsync() => _manager is null
        ? "Firebase save manager is not initialized."
        : AccountSaveIntegrityValidator.ValidateAccountSnapshot(await _manager.Account.ReadAsync());

    /// <summary>For developers: empties the account, stored and in memory. Its sign-in stays.</summary>
    public static async Task ResetCurrentAccount()
    {
        Log.Info($"Resetting account from: users/{UserGuid}");
        await FlushPendingWritesAsync();
        if (_manager is not null)
            await _manager.Account.RemoveAsync();
        foreach (var handler in _handlers?.Values.AsEnumerable() ?? [])
            handler.RemoveAll();
    }

    /// <summary>Moves the account to a login that has none. Later changes go there.</summary>
    /// <returns>False when the login has one of its own, which stays as it is.</returns>
    public static async Task<bool> CloneSaveDataToNewUID(AccountVisit login)
    {
        if (_manager is null || await AccountClone.HasSaveAsync(login, UserGuid))
            return false;
        await AccountClone.MoveAsync(_manager, login);
        return true;
    }

    private static async Task FlushAndLogAsync(string reason)
    {
        if (await FlushPendingWritesAsync() is { CompletedSuccessfully: false } result)
            Log.Error($"Firebase save flush failed for {reason}. {result}");
    }

    private static async Task LoadAsync(Action<string, float>? onAnyHandlerLoaded)
    {
        _entryFailure = null;
        var step = SaveLoadFailureInfo.SignIn;
        try
        {
            var userGuid = await SignInAsync().Within(TimeoutSeconds, "sign in");
            step = SaveLoadFailureInfo.SessionClaim;
            if (!AccountSessionManager.HasClaimedSession) // a login has
                await AccountSessionManager.ClaimSessionAsync(userGuid); // before the reading: what others did until now is there
            _manager = GameHost.Current.Own(new FirebaseSaveManager(userGuid));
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
        await Task.WhenAll(handlers.Values.Select(LoadAsync));
        _handlers = handlers; // not before: what looks new would take the place of what is there

        async Task LoadAsync(FirebaseRelatedDataHandler handler)
        {
            await handler.LoadData(TimeoutSeconds);
            loaded++;
            onAnyHandlerLoaded?.Invoke(handler.TypeName, loaded / (float)handlers.Count);
        }
    }

    /// <summary>A new player becomes a guest.</summary>
    /// <returns>The account's id.</returns>
    private static async Task<string> SignInAsync()
    {
        if (!HostedServices.Host.CanWriteDataFolder())
            throw new DeviceException("DEVICE-FOLDER", "Account/FolderNotWritable");
        if (HostedServices.Accounts.HasLostSignIn)
            throw new DeviceException("DEVICE-SIGN-IN", "Account/SignInDamaged");

        var player = HostedServices.Accounts.Current ?? await HostedServices.Accounts.SignInAsGuestAsync();
        return player.Id;
    }

    private static Dictionary<Type, FirebaseRelatedDataHandler> MakeHandlers(FirebaseSaveManager? manager) =>
        RecordTypes.ToDictionary(static type => type, type => new FirebaseRelatedDataHandler(type, manager));

    /// <summary>For writing: there must be an account, and the records of this kind must have been read.</summary>
    private static FirebaseRelatedDataHandler? Find(Type recordType)
    {
        if (_handlers?.GetValueOrDefault(recordType) is { InitialLoadException: null } handler)
            return handler;
        Log.Error($"No handler for {recordType.Name}. It takes a loaded account, and [SavedIn] on the class.");
        return null;
    }

    private static FirebaseRelatedDataHandler FindForCommit(ISaveDataInstance record) =>
        Find(record.GetType()) is { } handler && handler.CanSave(record)
            ? handler
            : throw new InvalidOperationException($"Atomic save handler is unavailable: {record.GetType().Name}");

    private static async Task Cover(Task write, string what)
    {
        UIController.ShowGeneralBlackScreen(true);
        try
        {
            await write.Within(TimeoutSeconds, what); // without a network it may take hours, and still arrives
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
