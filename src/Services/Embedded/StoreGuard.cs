using System.Buffers.Binary;
using Microsoft.Win32.SafeHandles;

namespace Velmoor.Services.Embedded;

/// <summary>
/// Keeps a second copy of the store's file. Both change only while the log is worked in: until then all changes wait in
/// SQLite's log, which has sums of its own. So file and copy are the same, byte for byte. A difference is damage, and copy
/// and log together lack nothing.
/// </summary>
/// <remarks>
/// Two windows may have the file open, or a window and the database for others. They work in the log in turn, but only one that is
/// alone mends the file.
/// </remarks>
internal sealed class StoreGuard(string file, TimeProvider time) : IDisposable
{
    private const string Presence = "in-use";
    private const int ChangesAt = 24, ChangesAgainAt = 92; // in the header, where SQLite counts changes twice

    private const long LongestLog = 8 << 20; // to work in as much takes a tenth of a second

    private static readonly TimeSpan LongestWait = TimeSpan.FromSeconds(1);
    private static readonly TimeSpan LongestWork = TimeSpan.FromSeconds(30); // on a slow disk

    private readonly string _log = file + "-wal";
    private readonly string _folder = Path.GetDirectoryName(OwnFile.CopyOf(file))!;
    private readonly Dictionary<long, ulong> _sums = []; // of the pages that were worked in: while the file has them, nobody needs to look into the copy
    private FileStream? _presence;
    private SafeFileHandle? _original; // stays open: closing it would drop the locks that SQLite has on the same file
    private StoreReading? _reading;
    private bool _isLogNoted;

    public string File => file;
    public bool IsFileGone => !System.IO.File.Exists(file);

    /// <summary>The file was found to be the same as its copy, which spares SQLite the search for damage.</summary>
    public bool HasCopy { get; private set; }

    /// <summary>The disk has changed the file under the running game, and <see cref="Mend"/> may help.</summary>
    public bool IsDamaged { get; private set; }

    /// <summary>The first change of a log changes nothing: <see cref="BeginLog"/>.</summary>
    private bool HoldsLogChanges => new FileInfo(_log) is { Exists: true, Length: > StoreLog.BytesOfFirstChange };

    public bool IsLogLong => new FileInfo(_log) is { Exists: true, Length: > LongestLog };

    private string HalfCopy => Path.Combine(_folder, "half");

    private SafeFileHandle Original => _original ??= System.IO.File.OpenHandle(file, share: FileShare.ReadWrite | FileShare.Delete);

    /// <summary>Call it once the file is closed.</summary>
    public void Dispose()
    {
        LetGo();
        _presence?.Dispose();
    }

    /// <summary>Puts the copy in the place of a damaged file. Call it before the file is opened.</summary>
    /// <returns>What the player should hear of.</returns>
    public StoreMishap? Mend()
    {
        StoreMishap? mishap = null;
        LetGo();
        HasCopy = IsDamaged = _isLogNoted = false;
        TakeTurn(LongestWait, isAlone => mishap = isAlone ? MendAlone() : null);
        return mishap;
    }

    /// <summary>Call it before each change of the store.</summary>
    public void NoteChange(StoreConnection store)
    {
        if (_isLogNoted)
            return;

        if (StoreCopy.List(_folder) is [{ State: StoreCopyState.Latest } latest, ..])
        {
            BeginLog(store);
            SyncLog(); // after a power cut a log that is noted, but empty, would count as lost
            NoteLog(latest);
        }

        _isLogNoted = true;
    }

    /// <summary>Takes one more step through the whole file, to compare it with its copy, or to make the copy that is missing.</summary>
    /// <returns>False when there is nothing more to do.</returns>
    public bool ReadOn(StoreConnection store)
    {
        if (_reading is null)
            return BeginReading();
        try
        {
            if (_reading.ReadOn())
                return true;
            if (_reading.MakesCopy)
                KeepCopy(_reading, store);
            else
                TakeTurn(TimeSpan.Zero, isAlone => Compare(_reading, isAlone));
        }
        catch
        {
            EndReading();
            throw;
        }

        EndReading();
        return false;
    }

    /// <summary>Works the log into the file and its copy. That takes as long as the log is, however large they are.</summary>
    /// <returns>What the player should hear of.</returns>
    /// <exception cref="IOException">There is no room for it. All is as it was.</exception>
    public StoreMishap? WorkInLog(StoreConnection store)
    {
        StoreMishap? mishap = null;
        TakeTurn(TimeSpan.Zero, isAlone =>
        {
            var copies = StoreCopy.List(_folder);
            if (copies is [{ State: StoreCopyState.Latest }] && !HoldsLogChanges)
                return;

            var copy = copies.Find(static copy => copy.State != StoreCopyState.Changing);
            copies.Remove(copy!);
            store.Transact("begin immediate", _ => // no other program may write meanwhile
            {
                (copy, mishap) = WorkInLog(copy);
                return true;
            });
            copies.ForEach(old => old.Delete()); // the log no longer goes with them
            if (isAlone)
                store.Execute("pragma wal_checkpoint(truncate)"); // not before: if all this were cut short, the log would still be needed
            else
                BeginLog(store);
            copy?.Become(isAlone ? StoreCopyState.Latest : StoreCopyState.Followed);
            _isLogNoted = !isAlone;
        });
        return mishap;
    }

    /// <summary>Waits until the disk has what was written. That takes a few milliseconds, or a hundred.</summary>
    public void SyncLog() => StoreLog.Sync(_log);

    /// <summary>A log that took the last room of a full disk couldn't be worked in any more, not even once there is some.</summary>
    /// <exception cref="IOException">The log must not grow.</exception>
    public void KeepRoomForLog()
    {
        if (IsLogLong && new DriveInfo(_folder).AvailableFreeSpace < 2 * new FileInfo(_log).Length)
            throw new IOException("The disk is full: what is left of it is needed for what was saved last.");
    }

    /// <summary>To mend a file takes as much room as it has: the damaged one is kept.</summary>
    /// <exception cref="IOException">There is too little.</exception>
    public void CheckRoomToMend()
    {
        var bytes = ListRuins().Where(System.IO.File.Exists).Select(static ruin => new FileInfo(ruin).Length).DefaultIfEmpty().Max() + LongestLog;
        try
        {
            StoreCopy.CheckRoom(Path.GetDirectoryName(file)!, bytes);
        }
        catch (Exception full) when (full is IOException or UnauthorizedAccessException)
        {
            throw new IOException($"To mend {file} takes {bytes >> 20} MB of room. {full.Message}", full);
        }
    }

    /// <summary>All that something can be read from, the best first.</summary>
    public List<string> ListRuins() => [file, .. StoreCopy.List(_folder).Select(static copy => copy.File)];

    /// <summary>Moves a file that can't be mended out of the way, where it waits for somebody with better tools.</summary>
    public void SetAside()
    {
        LetGo();
        HasCopy = false;
        var aside = FindPlaceAside();
        foreach (var part in (string[])["-wal", "-shm", ""])
        {
            if (System.IO.File.Exists(file + part))
                System.IO.File.Move(file + part, aside + part);
        }

        StoreCopy.List(_folder).ForEach(static copy => copy.Become(StoreCopyState.Changing)); // the next file isn't the same as any of them
    }

    /// <summary>Puts a file that lacks nothing in the place of the present one.</summary>
    public void Replace(string fresh)
    {
        LetGo();
        StoreCopy.List(_folder).ForEach(copy => copy.Delete());
        System.IO.File.Delete(_log);
        System.IO.File.Delete(file + "-shm");
        System.IO.File.Move(fresh, file, overwrite: true);
    }

    /// <returns>0 where the count is damaged.</returns>
    private static uint CountChanges(SafeFileHandle database)
    {
        var header = new byte[ChangesAgainAt + 4];
        RandomAccess.Read(database, header, 0);
        var changes = BinaryPrimitives.ReadUInt32BigEndian(header.AsSpan(ChangesAt));
        return header.AsSpan().StartsWith("SQLite"u8) && changes == BinaryPrimitives.ReadUInt32BigEndian(header.AsSpan(ChangesAgainAt)) ? changes : 0;
    }

    private static void NoteLog(StoreCopy latest)
    {
        try
        {
            latest.Become(StoreCopyState.Followed);
        }
        catch (Exception disk) when (disk is IOException or UnauthorizedAccessException)
        {
            // The copy is gone, or another program has just done the same.
        }
    }

    private void LetGo()
    {
        EndReading();
        _original?.Dispose();
        _original = null;
    }

    private StoreMishap? MendAlone()
    {
        System.IO.File.Delete(HalfCopy); // a kill may have left it
        var copies = StoreCopy.List(_folder);
        var isEmpty = !IsFileGone && RandomAccess.GetLength(Original) == 0; // SQLite would take it for a new one, and delete its log
        if (copies is [])
            return isEmpty ? new StoreMishap(StoreLoss.Unknown) : null;

        var sum = IsFileGone || isEmpty ? null : StoreCopy.Text(StorePages.SumOf(Original));
        var missesLog = !StoreLog.IsWhole(_log);
        bool HasLost(StoreCopy copy) => missesLog && (copy.State != StoreCopyState.Latest || HoldsLogChanges);
        if (!copies.Exists(copy => copy.Sum == sum))
            copies = copies.ConvertAll(copy => copy.FollowVersion(file));
        if (copies.Find(copy => copy.Sum == sum) is { } same)
        {
            HasCopy = same.State != StoreCopyState.Changing;
            return HasCopy && HasLost(same) ? new StoreMishap(StoreLoss.SinceCopy, same.MadeAt) : null;
        }

        var newest = copies[0];
        var isWhole = newest.IsWhole || (newest.State == StoreCopyState.Changing && !missesLog); // which holds what it still lacks
        var isSound = sum is not null && MayBeSound(newest) && StoreConnection.IsSound(file);
        if (isSound || (sum is not null && !isWhole)) // of two damaged files this one has the latest
        {
            newest.Become(StoreCopyState.Changing); // else the file would count as damaged until it is the same as this copy
            return isSound ? null : new StoreMishap(StoreLoss.Unknown);
        }

        var isInLog = false;
        if (sum is not null && newest.State != StoreCopyState.Changing) // else the file may have some of the log already
        {
            using var copy = newest.Open();
            isInLog = LoggedDamage.IsIn(_log, Original, copy);
        }

        LetGo();
        CheckRoomToMend();
        var fresh = file + ".new";
        newest.CopyTo(fresh);
        if (sum is not null)
            System.IO.File.Move(file, FindPlaceAside());
        System.IO.File.Move(fresh, file, overwrite: true);
        HasCopy = isWhole && newest.State != StoreCopyState.Changing;
        var loss = !isWhole || isInLog ? StoreLoss.Unknown
            : HasLost(newest) ? StoreLoss.SinceCopy
            : StoreLoss.Nothing;
        return new StoreMishap(loss, newest.MadeAt);
    }

    /// <summary>
    /// The last copy was cut short, or another program has changed the file since, such as an older version of the game:
    /// that counts its change, or takes the log away.
    /// </summary>
    private bool MayBeSound(StoreCopy newest)
    {
        using var copy = System.IO.File.OpenHandle(newest.File);
        return newest.State == StoreCopyState.Changing || !System.IO.File.Exists(_log) || CountChanges(Original) > CountChanges(copy);
    }

    private string FindPlaceAside()
    {
        var number = 1;
        while (System.IO.File.Exists($"{file}.damaged{number}"))
            number++;
        return $"{file}.damaged{number}";
    }

    private StoreCopy? FindCopy(ulong sum) => StoreCopy.List(_folder).Find(copy => copy.Sum == StoreCopy.Text(sum));

    private bool BeginReading()
    {
        if (StoreCopy.List(_folder) is [{ State: StoreCopyState.Latest }])
            return false; // nothing has changed since
        if (TryLock("turn", FileShare.None) is not { } turn)
            return false; // another program does it

        try
        {
            var present = StoreCopy.List(_folder).Find(static copy => copy.State != StoreCopyState.Changing);
            if (present is null)
                StoreCopy.CheckRoom(_folder, RandomAccess.GetLength(Original) + 4 * LongestLog); // with the last room saves would go too
            var copy = present is null ? System.IO.File.OpenHandle(HalfCopy, FileMode.Create, FileAccess.Write)
                : System.IO.File.OpenHandle(present.File, share: FileShare.ReadWrite | FileShare.Delete);
            _reading = new StoreReading(Original, copy, makesCopy: present is null, turn);
            return true;
        }
        catch
        {
            turn.Dispose();
            throw;
        }
    }

    private void Compare(StoreReading reading, bool isAlone)
    {
        var same = FindCopy(reading.Sum);
        IsDamaged = isAlone && same is null;
        if (!reading.IsSame)
            same?.Delete(); // the disk has damaged the copy, and the next takes its place
    }

    private void KeepCopy(StoreReading reading, StoreConnection store)
    {
        reading.CloseCopy(); // Windows moves no open file
        BeginLog(store);
        var older = StoreCopy.List(_folder);
        var copy = new StoreCopy(_folder, time.GetUtcNow().UtcDateTime, StoreCopy.Text(reading.Sum), StoreCopyState.Followed);
        System.IO.File.Move(HalfCopy, copy.File, overwrite: true);
        HasCopy = true;
        older.ForEach(static old => old.Delete());
    }

    private void EndReading()
    {
        using var reading = _reading;
        _reading = null;
        reading?.CloseCopy();
        if (reading is { MakesCopy: true } && System.IO.File.Exists(HalfCopy)) // else it may be another program's
            System.IO.File.Delete(HalfCopy);
    }

    /// <returns>The copy as it is now, and what the player should hear of.</returns>
    private (StoreCopy? Copy, StoreMishap? Mishap) WorkInLog(StoreCopy? copy)
    {
        var pages = StoreLog.ListPages(_log);
        StoreCopy.CheckRoom(_folder, Math.Max(0, 2 * (pages.Keys.LastOrDefault() + StorePages.PageBytes - RandomAccess.GetLength(Original))));
        copy = copy?.Become(StoreCopyState.Changing);
        var before = pages.Keys.ToDictionary(at => at, at => StorePages.SumOfPage(Original, at));
        StoreMishap? mishap = null;
        using (var copied = copy?.Open())
        {
            var unsure = before.Where(page => _sums.GetValueOrDefault(page.Key) != page.Value).Select(static page => page.Key);
            if (copied is not null && !StorePages.AreSame(Original, copied, unsure) && copy!.IsWhole) // so the disk has damaged the file
            {
                before = pages.Keys.ToDictionary(at => at, at => StorePages.SumOfPage(copied, at));
                mishap = LoggedDamage.IsIn(_log, Original, copied) ? new StoreMishap(StoreLoss.Unknown) : null;
            }
        }

        using (var worker = new StoreConnection(file))
            worker.Execute("pragma wal_checkpoint(passive)");
        foreach (var at in pages.Keys)
            _sums[at] = StorePages.SumOfPage(Original, at);
        var changes = before.ToDictionary(static page => page.Key, page => _sums[page.Key] - page.Value);
        _reading?.Follow(changes);
        return (copy?.Follow(Original, changes, time.GetUtcNow().UtcDateTime), mishap);
    }

    /// <summary>Changes nothing but an older version's number. An empty log couldn't be told from one that was lost.</summary>
    private static void BeginLog(StoreConnection store) => store.Execute($"pragma user_version = {StoreConnection.Version}");

    /// <summary>
    /// Every program that has the file open shares one lock, which shows whether there are others. A second lock is for the one that looks
    /// after the file.
    /// </summary>
    /// <param name="act">Hears whether no other program has the file open. None can open it meanwhile.</param>
    private void TakeTurn(TimeSpan wait, Action<bool> act)
    {
        using var turn = _reading is null ? TryLock("turn", FileShare.None, wait) : null;
        if (turn is null && _reading is null)
        {
            _presence ??= TryLock(Presence, FileShare.Read, LongestWork);
            return;
        }

        _presence?.Dispose();
        var alone = TryLock(Presence, FileShare.None, TimeSpan.Zero);
        _presence = alone ?? TryLock(Presence, FileShare.Read, LongestWait);
        try
        {
            act(alone is not null);
        }
        finally
        {
            if (alone is not null)
            {
                alone.Dispose();
                _presence = TryLock(Presence, FileShare.Read, LongestWait);
            }
        }
    }

    private FileStream? TryLock(string name, FileShare share, TimeSpan wait)
    {
        FileStream? taken = null;
        SpinWait.SpinUntil(() => (taken = TryLock(name, share)) is not null, wait);
        return taken;
    }

    private FileStream? TryLock(string name, FileShare share)
    {
        try
        {
            var file = Path.Combine(_folder, name);
            OwnFile.MakeFolderOf(file);
            return new FileStream(file, FileMode.OpenOrCreate, FileAccess.Read, share);
        }
        catch (IOException)
        {
            return null;
        }
    }
}
