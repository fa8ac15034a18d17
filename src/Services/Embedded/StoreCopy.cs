using System.Globalization;
using System.Security.Cryptography;
using Microsoft.Win32.SafeHandles;

namespace Velmoor.Services.Embedded;

/// <summary>A copy of the store's file. Its name says when it was made, its sum, and where the changes since then lie.</summary>
internal sealed record StoreCopy(string Folder, DateTime MadeAt, string Sum, StoreCopyState State)
{
    private const string TimeFormat = "yyyyMMdd-HHmmss";

    public string File => Path.Combine(Folder, $"{MadeAt.ToString(TimeFormat)}_{Sum}_{State}.db");

    /// <summary>Whether the disk still holds what was written.</summary>
    public bool IsWhole
    {
        get
        {
            using var copy = System.IO.File.OpenHandle(File);
            return Text(StorePages.SumOf(copy)) == Sum;
        }
    }

    /// <summary>The newest first.</summary>
    public static List<StoreCopy> List(string folder) => !Directory.Exists(folder) ? []
        : [.. Directory.GetFiles(folder, "*.db").Select(Parse).OfType<StoreCopy>().OrderByDescending(copy => copy.MadeAt)];

    /// <exception cref="IOException">The disk is full.</exception>
    public static void CheckRoom(string folder, long bytes)
    {
        var room = Path.Combine(folder, "new");
        System.IO.File.Open(room, new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write, PreallocationSize = bytes }).Dispose();
        System.IO.File.Delete(room);
    }

    public static string Text(ulong sum) => sum.ToString("X16", CultureInfo.InvariantCulture);

    /// <summary>Takes over the pages of the store's file that have changed.</summary>
    /// <param name="changes">What each adds to the sum.</param>
    public StoreCopy Follow(SafeFileHandle original, IReadOnlyDictionary<long, ulong> changes, DateTime now)
    {
        using (var copy = System.IO.File.OpenHandle(File, FileMode.Open, FileAccess.Write))
            StorePages.Copy(original, copy, changes.Keys);
        var sum = ulong.Parse(Sum, NumberStyles.HexNumber, CultureInfo.InvariantCulture) + StorePages.Add(changes);
        return Become(this with { MadeAt = now, Sum = Text(sum) });
    }

    /// <summary>Older versions of the game added up the whole file at once.</summary>
    /// <returns>The copy under its present sum, if that can be told from the copy or from the original.</returns>
    public StoreCopy FollowVersion(string original)
    {
        foreach (var file in ((string[])[File, original]).Where(System.IO.File.Exists))
        {
            string? present = null;
            using (var same = System.IO.File.OpenRead(file))
            {
                if (Convert.ToHexString(SHA256.HashData(same).AsSpan(0, 8)) == Sum)
                    present = Text(StorePages.SumOf(same.SafeFileHandle));
            }

            if (present is not null) // Windows renames no open file
                return Become(this with { Sum = present });
        }

        return this;
    }

    public StoreCopy Become(StoreCopyState state) => Become(this with { State = state });

    public SafeFileHandle Open() => System.IO.File.OpenHandle(File, share: FileShare.ReadWrite | FileShare.Delete);

    public void CopyTo(string path) => System.IO.File.Copy(File, path, overwrite: true);

    public void Delete() => System.IO.File.Delete(File);

    private StoreCopy Become(StoreCopy renamed)
    {
        System.IO.File.Move(File, renamed.File, overwrite: true);
        return renamed;
    }

    private static StoreCopy? Parse(string file)
    {
        var parts = Path.GetFileNameWithoutExtension(file).Split('_');
        const DateTimeStyles utc = DateTimeStyles.AssumeUniversal | DateTimeStyles.AdjustToUniversal;
        return parts.Length == 3 && Enum.TryParse<StoreCopyState>(parts[2], out var state)
            && DateTime.TryParseExact(parts[0], TimeFormat, CultureInfo.InvariantCulture, utc, out var madeAt)
            ? new StoreCopy(Path.GetDirectoryName(file)!, madeAt, parts[1], state)
            : null;
    }
}

internal enum StoreCopyState
{
    /// <summary>Nothing has changed since.</summary>
    Latest,

    /// <summary>All changes since lie in the log, and the file is still the same as the copy.</summary>
    Followed,

    /// <summary>The log is being worked into the file, and still lacks nothing.</summary>
    Changing,
}
