using System.Buffers.Binary;

namespace Velmoor.Services.Embedded;

/// <summary>
/// Keeps a second copy of the store's file. The file itself changes only while a copy is made: all later changes wait in
/// SQLite's log, which has sums of its own. So file and copy are the same, byte for byte. A difference is damage, and copy
/// and log together lack nothing.
/// </summary>
internal sealed class StoreGuard(string file, TimeProvider time) : IDisposable
{
    private const int ChangesAt = 24, ChangesAgainAt = 92; // in the header, where SQLite counts changes twice

    private static readonly TimeSpan LongestWait = TimeSpan.FromSeconds(1);

    private readonly string _log = file + "-wal";
    private readonly string _folder = Path.GetDirectoryName(OwnFile.CopyOf(file))!;
    private FileStream? _lock;
    private FileStream? _original; // stays open: closing it would drop the locks that SQLite has on the same file
    private StoreCopy? _copy;

    public string File => file;
    public bool IsFileGone => !System.IO.File.Exists(file);

    /// <summary>The file was found to be the same as its copy, which spares SQLite the search for damage.</summary>
    public bool HasCopy => _copy is not null;

    public bool IsCopyOld => _copy is not { State: StoreCopyState.Latest };

    private FileStream Original => _original ??= new FileStream(file, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete);

    /// <summary>Call it once the file is closed.</summary>
    public void Dispose()
    {
        LetGo();
        _lock?.Dispose();
    }

    /// <summary>Puts the copy in the place of a damaged file. Call it before the file is opened.</summary>
    /// <returns>What the player should hear of.</returns>
    public StoreMishap? Mend()
    {
        StoreMishap? mishap = null;
        LetGo();
        DoAlone(() => mishap = MendAlone());
        return mishap;
    }

    /// <summary>Call it before each change of the store.</summary>
    public void NoteChange()
    {
        if (_copy is not { State: StoreCopyState.Latest } copy)
            return;

        try
        {
            _copy = copy.Become(StoreCopyState.Followed);
        }
        catch (Exception disk) when (disk is IOException or UnauthorizedAccessException)
        {
            _copy = null; // it is gone; the next takes its place
        }
    }

    /// <summary>Whether the disk has changed the file under the running game.</summary>
    public bool FindsDamage() => _copy is { } copy && StoreCopy.SumOf(Original) != copy.Sum;

    /// <summary>Does nothing while another window has the file open too: the last one makes the copy.</summary>
    public void MakeCopy(StoreConnection store) => DoAlone(() =>
    {
        StoreCopy.CheckRoom(_folder, Original.Length + (System.IO.File.Exists(_log) ? new FileInfo(_log).Length : 0)); // on a full disk the old copy still serves
        var older = StoreCopy.List(_folder).ConvertAll(copy => copy.Become(StoreCopyState.Changing));
        try
        {
            store.Execute("pragma wal_checkpoint(passive)");
            _copy = StoreCopy.Make(Original, _folder, time.GetUtcNow().UtcDateTime);
            older.ForEach(copy => copy.Delete());
            store.Execute("pragma wal_checkpoint(truncate)"); // not before: if this were cut short, the log would still be needed
        }
        catch
        {
            _copy = null;
            StoreCopy.List(_folder).ForEach(copy => copy.Delete()); // the log no longer goes with them
            throw;
        }
    });

    /// <summary>Moves a file that can't be mended out of the way, where it waits for somebody with better tools.</summary>
    /// <returns>All that something can be read from, the best first.</returns>
    public List<string> SetAside()
    {
        LetGo();
        _copy = null;
        var aside = FindPlaceAside();
        foreach (var part in (string[])["-wal", "-shm", ""])
        {
            if (System.IO.File.Exists(file + part))
                System.IO.File.Move(file + part, aside + part);
        }

        return [aside, .. StoreCopy.List(_folder).Select(copy => copy.File)];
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
    private static uint CountChanges(Stream database)
    {
        var header = new byte[ChangesAgainAt + 4];
        database.Position = 0;
        database.ReadAtLeast(header, header.Length, throwOnEndOfStream: false);
        var changes = BinaryPrimitives.ReadUInt32BigEndian(header.AsSpan(ChangesAt));
        return header.AsSpan().StartsWith("SQLite"u8) && changes == BinaryPrimitives.ReadUInt32BigEndian(header.AsSpan(ChangesAgainAt)) ? changes : 0;
    }

    private void LetGo()
    {
        _original?.Dispose();
        _original = null;
    }

    private StoreMishap? MendAlone()
    {
        _copy = null;
        var copies = StoreCopy.List(_folder);
        if (copies is [])
            return !IsFileGone && Original.Length == 0 ? new StoreMishap(StoreLoss.Unknown) : null;

        var sum = IsFileGone ? null : StoreCopy.SumOf(Original);
        var missesLog = !StoreLog.IsWhole(_log);
        _copy = copies.Find(copy => copy.Sum == sum);
        if (_copy is { } same)
            return missesLog && same.State == StoreCopyState.Followed ? new StoreMishap(StoreLoss.SinceCopy, same.MadeAt) : null;

        var newest = copies[0];
        if (sum is not null && MayBeSound(newest) && StoreConnection.IsSound(file))
            return null;

        var isWhole = newest.IsWhole;
        if (sum is not null && !isWhole)
            return null; // two damaged files: SQLite finds out what is left of this one

        LetGo();
        if (sum is not null)
            System.IO.File.Move(file, FindPlaceAside());
        newest.CopyTo(file);
        _copy = isWhole ? newest : null;
        var loss = !isWhole ? StoreLoss.Unknown
            : missesLog && newest.State != StoreCopyState.Latest ? StoreLoss.SinceCopy
            : StoreLoss.Nothing;
        return new StoreMishap(loss, newest.MadeAt);
    }

    /// <summary>
    /// The last copy was cut short, or another program has changed the file since, such as an older version of the game:
    /// that counts its change, or takes the log away.
    /// </summary>
    private bool MayBeSound(StoreCopy newest)
    {
        using var copy = System.IO.File.OpenRead(newest.File);
        return newest.State == StoreCopyState.Changing || !System.IO.File.Exists(_log) || CountChanges(Original) > CountChanges(copy);
    }

    private string FindPlaceAside()
    {
        var number = 1;
        while (System.IO.File.Exists($"{file}.damaged{number}"))
            number++;
        return $"{file}.damaged{number}";
    }

    /// <summary>Every window that has the file open shares the lock; whoever is alone can have it to itself for a moment.</summary>
    private void DoAlone(Action act)
    {
        _lock?.Dispose();
        try
        {
            using var alone = TryLock(FileShare.None);
            if (alone is not null)
                act();
        }
        finally
        {
            SpinWait.SpinUntil(() => (_lock = TryLock(FileShare.Read)) is not null, LongestWait); // another window makes its copy
        }
    }

    private FileStream? TryLock(FileShare share)
    {
        try
        {
            var file = Path.Combine(_folder, "in-use");
            OwnFile.MakeFolderOf(file);
            return new FileStream(file, FileMode.OpenOrCreate, FileAccess.Read, share);
        }
        catch (IOException)
        {
            return null;
        }
    }
}
