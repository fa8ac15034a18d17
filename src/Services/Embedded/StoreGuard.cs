using System.Buffers.Binary;

namespace Velmoor.Services.Embedded;

/// <summary>
/// Keeps a second copy of the store's file. The file itself changes only while a copy is made: all later changes wait in
/// SQLite's log, which has sums of its own. So file and copy are the same, byte for byte. A difference is damage, and copy
/// and log together lack nothing.
/// </summary>
/// <remarks>
/// Two windows may have the file open, or a window and the database for others. They make copies in turn, but only one that is
/// alone mends the file.
/// </remarks>
internal sealed class StoreGuard(string file, TimeProvider time) : IDisposable
{
    private const string Presence = "in-use";
    private const int ChangesAt = 24, ChangesAgainAt = 92; // in the header, where SQLite counts changes twice

    private static readonly TimeSpan LongestWait = TimeSpan.FromSeconds(1);

    private readonly string _log = file + "-wal";
    private readonly string _folder = Path.GetDirectoryName(OwnFile.CopyOf(file))!;
    private FileStream? _presence;
    private FileStream? _original; // stays open: closing it would drop the locks that SQLite has on the same file
    private StoreCopy? _copy;

    public string File => file;
    public bool IsFileGone => !System.IO.File.Exists(file);

    /// <summary>The file was found to be the same as its copy, which spares SQLite the search for damage.</summary>
    public bool HasCopy => _copy is { State: not StoreCopyState.Changing };

    public bool IsCopyOld => StoreCopy.List(_folder) is not [{ State: StoreCopyState.Latest }]; // another program may have made or renamed it

    private FileStream Original => _original ??= new FileStream(file, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete);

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
        _copy = null;
        TakeTurn(LongestWait, isAlone =>
        {
            if (isAlone)
                mishap = MendAlone();
            else if (!IsFileGone && FindSame() is { State: StoreCopyState.Latest } latest)
                latest.Become(StoreCopyState.Followed); // nobody else would see that this program changes something
        });
        return mishap;
    }

    /// <summary>Call it before each change of the store.</summary>
    public void NoteChange(StoreConnection store)
    {
        if (_copy is not { State: StoreCopyState.Latest } copy)
            return;

        BeginLog(store);
        try
        {
            _copy = copy.Become(StoreCopyState.Followed);
        }
        catch (Exception disk) when (disk is IOException or UnauthorizedAccessException)
        {
            _copy = null; // it is gone; the next takes its place
        }
    }

    /// <summary>Does nothing while another program makes one.</summary>
    /// <returns>False when the disk has changed the file under the running game, and <see cref="Mend"/> can help.</returns>
    public bool TryMakeCopy(StoreConnection store)
    {
        var canMend = false;
        TakeTurn(TimeSpan.Zero, isAlone =>
        {
            var isDamaged = StoreCopy.List(_folder) is [{ State: not StoreCopyState.Changing }, ..] && FindSame() is null;
            canMend = isDamaged && isAlone;
            if (!isDamaged)
                MakeCopy(store, isAlone);
        });
        return !canMend;
    }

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
        var copies = StoreCopy.List(_folder);
        if (copies is [])
            return !IsFileGone && Original.Length == 0 ? new StoreMishap(StoreLoss.Unknown) : null;

        var sum = IsFileGone ? null : StoreCopy.SumOf(Original);
        var missesLog = !StoreLog.IsWhole(_log);
        _copy = copies.Find(copy => copy.Sum == sum);
        if (_copy is { } same)
            return missesLog && same.State == StoreCopyState.Followed ? new StoreMishap(StoreLoss.SinceCopy, same.MadeAt) : null;

        var newest = copies[0];
        var isWhole = newest.IsWhole;
        if (sum is not null && ((MayBeSound(newest) && StoreConnection.IsSound(file)) || !isWhole)) // of two damaged files SQLite finds out what is left
        {
            newest.Become(StoreCopyState.Changing); // else the file would count as damaged until it is the same as this copy
            return null;
        }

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

    private StoreCopy? FindSame()
    {
        var sum = StoreCopy.SumOf(Original);
        return StoreCopy.List(_folder).Find(copy => copy.Sum == sum);
    }

    private void MakeCopy(StoreConnection store, bool isAlone)
    {
        StoreCopy.CheckRoom(_folder, Original.Length + (System.IO.File.Exists(_log) ? new FileInfo(_log).Length : 0)); // on a full disk the old copy still serves
        var older = StoreCopy.List(_folder).ConvertAll(copy => copy.Become(StoreCopyState.Changing));
        try
        {
            store.Execute("pragma wal_checkpoint(passive)");
            var copy = ReplaceCopies(older);
            store.Execute("pragma wal_checkpoint(truncate)"); // not before: if this were cut short, the log would still be needed
            if (!isAlone)
            {
                if (FindSame() is null)
                    copy = ReplaceCopies([copy]); // another program has changed something in between
                BeginLog(store);
            }

            _copy = copy.Become(isAlone ? StoreCopyState.Latest : StoreCopyState.Followed);
        }
        catch
        {
            _copy = null;
            StoreCopy.List(_folder).ForEach(copy => copy.Delete()); // the log no longer goes with them
            throw;
        }
    }

    private StoreCopy ReplaceCopies(List<StoreCopy> older)
    {
        var copy = StoreCopy.Make(Original, _folder, time.GetUtcNow().UtcDateTime);
        older.ForEach(copy => copy.Delete());
        return copy;
    }

    /// <summary>Changes nothing. But an empty log couldn't be told from one that was lost.</summary>
    private static void BeginLog(StoreConnection store) => store.Execute("pragma user_version = 0");

    /// <summary>
    /// Every program that has the file open shares one lock, which shows whether there are others. A second lock is for the one that looks
    /// after the file.
    /// </summary>
    /// <param name="act">Hears whether no other program has the file open. None can open it meanwhile.</param>
    private void TakeTurn(TimeSpan wait, Action<bool> act)
    {
        using var turn = TryLock("turn", FileShare.None, wait);
        if (turn is null)
        {
            _presence ??= TryLock(Presence, FileShare.Read, LongestWait);
            return;
        }

        _presence?.Dispose();
        var alone = TryLock(Presence, FileShare.None, TimeSpan.Zero);
        alone?.Dispose();
        _presence = TryLock(Presence, FileShare.Read, LongestWait);
        act(alone is not null);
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
