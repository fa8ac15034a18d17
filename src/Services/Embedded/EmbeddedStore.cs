using System.Diagnostics;
using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using Microsoft.Data.Sqlite;
using SQLitePCL;

namespace Velmoor.Services.Embedded;

/// <summary>The one file in which the embedded services keep everything; without a file it lives in memory.</summary>
public sealed class EmbeddedStore : IDisposable
{
    private static readonly TimeSpan TimeBetweenLooks = TimeSpan.FromMinutes(5), TimeBetweenSyncs = TimeSpan.FromSeconds(2);

    private readonly Lock _gate = new();
    private readonly Lock _next = new(); // held by who waits for the gate
    private readonly List<string> _tables = [];
    private readonly StoreGuard? _guard;
    private readonly DiskSync? _disk;
    private readonly ITimer? _timer, _syncTimer;
    private readonly Action<string>? _report;
    private readonly DiskTrouble _saving, _copying, _mending;
    private StoreConnection _connection;
    private bool _isClosed;

    [ThreadStatic]
    private static long _ticksInStores;

    /// <summary>For how long the calling thread has kept others from stores, in ticks of <see cref="Stopwatch"/>. To wait for them isn't counted.</summary>
    public static long TicksInStores => _ticksInStores;

    /// <summary>What has happened to the file, until the player has heard of it; null mostly.</summary>
    public StoreMishap? Mishap { get; private set; }

    /// <param name="report">Hears what a developer should know: a damaged file that was set aside.</param>
    /// <param name="time">Says when a copy of the file is due, and when it was made.</param>
    public EmbeddedStore(string? file = null, Action<string>? report = null, TimeProvider? time = null)
    {
        _report = report;
        time ??= TimeProvider.System;
        _saving = new DiskTrouble(time, report, $"{file} takes no saves now; games keep them and try again.", $"{file} takes saves again.");
        _copying = new DiskTrouble(time, report, $"{file} has no second copy of the last changes.", $"{file} has a second copy of everything again.");
        _mending = new DiskTrouble(time, report, $"{file} is damaged in places, and can't be mended now.", $"{file} has been mended.");
        if (file is null)
        {
            _connection = new StoreConnection(":memory:");
            return;
        }

        _guard = new StoreGuard(file, time);
        _disk = new DiskSync(_guard.SyncLog);
        try
        {
            OpenFile(_guard);
        }
        catch
        {
            _guard.Dispose();
            throw;
        }

        _timer = time.CreateTimer(_ => LookAfterFile(), null, TimeBetweenLooks, TimeBetweenLooks);
        if (time == TimeProvider.System) // a stepped clock is faster than any disk
            _syncTimer = time.CreateTimer(_ => SyncInBackground(), null, TimeBetweenSyncs, TimeBetweenSyncs);
    }

    public void Dispose()
    {
        _timer?.Dispose();
        _syncTimer?.Dispose();
        lock (_gate)
        {
            LookAfterFile(isToRead: false);
            _isClosed = true;
            _connection.Dispose();
            _guard?.Dispose();
        }
    }

    /// <summary>Makes a service's tables where they are missing: <c>create table if not exists ...</c></summary>
    public void Require(string tables)
    {
        _tables.Add(tables);
        Write(store => store.Execute(tables));
    }

    /// <summary>Runs the work on one unchanging state of the store.</summary>
    public T Read<T>(Func<StoreTransaction, T> work)
    {
        using (TakeTurn())
        {
            OpenAgain();
            return Transact("begin", work);
        }
    }

    /// <summary>
    /// Keeps all that the work changes, or nothing when it throws. Once this returns, it outlives the process, and two seconds later a power cut.
    /// </summary>
    public T Write<T>(Func<StoreTransaction, T> work)
    {
        using (TakeTurn())
        {
            try
            {
                OpenAgain();
                if (_guard?.IsFileGone == true)
                    WriteFileAgain(_guard);
                if (_guard?.IsLogLong == true)
                {
                    LookAfterFile(isToRead: false);
                    _guard.KeepRoomForLog();
                }

                _guard?.NoteChange(_connection);
                var result = Transact("begin immediate", work);
                _disk?.NoteChange();
                _saving.End();
                return result;
            }
            catch (Exception disk) when (IsDiskTrouble(disk))
            {
                _saving.Note(disk);
                throw;
            }
        }
    }

    /// <summary>Ends once all that was written outlives a power cut. Meanwhile others get at the store.</summary>
    /// <exception cref="IOException">The disk fails.</exception>
    public Task SyncAsync() => _disk?.SyncAsync() ?? Task.CompletedTask;

    public void ForgetMishap()
    {
        Mishap = null;
        try
        {
            Write(store => store.Execute("delete from mishaps"));
        }
        catch (Exception disk) when (IsDiskTrouble(disk))
        {
            _report?.Invoke($"The player will hear again of what has happened to the file: {disk.Message}");
        }
    }

    /// <summary>What a full, missing or closed disk causes. It may pass.</summary>
    internal static bool IsDiskTrouble(Exception error) => error is IOException or UnauthorizedAccessException or SqliteException
    {
        SqliteErrorCode: raw.SQLITE_FULL or raw.SQLITE_IOERR or raw.SQLITE_BUSY or raw.SQLITE_CANTOPEN or raw.SQLITE_READONLY
    };

    /// <summary>Whether a disk that fails has no room. A file that may not grow has none either.</summary>
    internal static bool IsFull(Exception disk) => disk is IOException and not (FileNotFoundException or DirectoryNotFoundException)
        or SqliteException { SqliteErrorCode: raw.SQLITE_FULL } or SqliteException { SqliteExtendedErrorCode: raw.SQLITE_IOERR_WRITE };

    private async void SyncInBackground()
    {
        try
        {
            await SyncAsync();
        }
        catch (Exception disk) when (IsDiskTrouble(disk))
        {
            // The next change meets it too, and is refused.
        }
    }

    /// <summary>Others get at the store between two steps, however large the file is.</summary>
    private void LookAfterFile()
    {
        for (var goesOn = true; goesOn;)
        {
            using (TakeTurn())
                goesOn = LookAfterFile(isToRead: true);
        }
    }

    /// <summary>The gate alone would let in the same thread again and again when it reads part after part: it is there before the others have woken up.</summary>
    private Lock.Scope TakeTurn()
    {
        lock (_next)
            return _gate.EnterScope();
    }

    private T Transact<T>(string begin, Func<StoreTransaction, T> work)
    {
        var began = Stopwatch.GetTimestamp();
        try
        {
            return _connection.Transact(begin, work);
        }
        catch (SqliteException damage) when (StoreConnection.IsDamage(damage) && _guard is not null)
        {
            Reopen(_guard, isToCheck: true);
            return _connection.Transact(begin, work);
        }
        finally
        {
            _ticksInStores += Stopwatch.GetTimestamp() - began;
        }
    }

    [MemberNotNull(nameof(_connection))]
    private void OpenFile(StoreGuard guard, bool isToCheck = false)
    {
        var mishap = guard.Mend();
        try
        {
            _connection = new StoreConnection(guard.File, isToCheck || !guard.HasCopy);
        }
        catch (SqliteException damage) when (StoreConnection.IsDamage(damage))
        {
            _report?.Invoke($"{guard.File}: {damage.Message}");
            mishap = new StoreMishap(StoreLoss.Unknown);
            OpenAfresh(guard);
        }

        if (mishap is not null)
            Report(mishap, guard);
        _connection.Execute("create table if not exists mishaps (loss integer not null, copy_made_at text)");
        while (!guard.HasCopy && LookAfterFile(isToRead: true))
        {
        }

        if (mishap is not null)
            Keep(mishap, guard);
        else
            Mishap = ReadMishap();
    }

    /// <summary>Goes on with what can be read of the damaged file. That stays where it is until all is copied.</summary>
    [MemberNotNull(nameof(_connection))]
    private void OpenAfresh(StoreGuard guard)
    {
        guard.CheckRoomToMend();
        var fresh = guard.File + ".new";
        File.Delete(fresh);
        using (var copy = new StoreConnection(fresh))
        {
            copy.Execute("pragma journal_mode = delete"); // a log would take as much room again
            copy.Transact("begin immediate", store =>
            {
                foreach (var tables in _tables)
                    store.Execute(tables);
                guard.ListRuins().ForEach(ruin => Salvage.Copy(ruin, store));
                return true;
            });
        }

        guard.SetAside();
        File.Move(fresh, guard.File);
        _connection = new StoreConnection(guard.File);
    }

    /// <summary>The player has deleted the data folder. On most systems the open file lives on until the game closes it.</summary>
    private void WriteFileAgain(StoreGuard guard)
    {
        var fresh = guard.File + ".new";
        OwnFile.MakeFolderOf(fresh);
        File.Delete(fresh);
        _connection.CopyTo(fresh);
        _connection.Dispose();
        guard.Replace(fresh);
        OpenFile(guard);
        Keep(new StoreMishap(StoreLoss.Nothing), guard);
        _report?.Invoke($"{guard.File} was gone. It is written again, and nothing is lost.");
    }

    /// <summary>Compares the file with its copy or makes one, step by step, and then works the log into both.</summary>
    /// <returns>Whether there is more to do.</returns>
    private bool LookAfterFile(bool isToRead)
    {
        if (_isClosed || _guard is null)
            return false;

        try
        {
            OpenAgain();
            if (_guard.IsFileGone)
                WriteFileAgain(_guard);
            if (isToRead && _guard.ReadOn(_connection))
                return true;
            if (_guard.IsDamaged)
                Reopen(_guard, isToCheck: false);
            if (_guard.WorkInLog(_connection) is { } mishap)
            {
                Report(mishap, _guard);
                Keep(mishap, _guard);
            }

            _copying.End();
        }
        catch (Exception disk) when (disk is IOException or UnauthorizedAccessException or SqliteException)
        {
            _copying.Note(disk);
        }

        return false;
    }

    /// <summary>Where the last try to mend the file ended halfway.</summary>
    private void OpenAgain()
    {
        if (_connection.IsClosed && _guard is not null)
            Reopen(_guard, isToCheck: true);
    }

    /// <exception cref="IOException">There is no room to mend the file. What isn't damaged can still be read.</exception>
    private void Reopen(StoreGuard guard, bool isToCheck)
    {
        try
        {
            guard.CheckRoomToMend();
            _connection.Dispose();
            OpenFile(guard, isToCheck);
            _mending.End();
        }
        catch (Exception disk) when (IsDiskTrouble(disk))
        {
            _mending.Note(disk);
            throw;
        }
    }

    private void Report(StoreMishap mishap, StoreGuard guard) =>
        _report?.Invoke($"{guard.File} was damaged or gone. Lost: {mishap.Loss}.{(mishap.CopyMadeAt is { } madeAt ? $" The copy is of {madeAt:u}." : "")}");

    /// <summary>Until the player has heard of it, it outlives the game.</summary>
    private void Keep(StoreMishap mishap, StoreGuard guard)
    {
        if (ReadMishap() is { } earlier && earlier.Loss > mishap.Loss)
            mishap = earlier;
        guard.NoteChange(_connection);
        _connection.Transact("begin immediate", store =>
        {
            store.Execute("delete from mishaps");
            return store.Execute("insert into mishaps values ($1, $2)", (int)mishap.Loss, mishap.CopyMadeAt?.ToString("O"));
        });
        Mishap = mishap;
    }

    private StoreMishap? ReadMishap() => _connection.Transact("begin", store => store.List(
        "select loss, copy_made_at from mishaps",
        row => new StoreMishap((StoreLoss)row.GetNumber(0), row.GetValue(1) is string madeAt ? DateTime.Parse(madeAt, null, DateTimeStyles.RoundtripKind) : null)))
        .FirstOrDefault();
}
