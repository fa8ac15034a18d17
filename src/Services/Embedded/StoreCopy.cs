using System.Globalization;
using System.Security.Cryptography;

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
            using var copy = System.IO.File.OpenRead(File);
            return SumOf(copy) == Sum;
        }
    }

    /// <summary>The newest first.</summary>
    public static List<StoreCopy> List(string folder) => !Directory.Exists(folder) ? []
        : [.. Directory.GetFiles(folder, "*.db").Select(Parse).OfType<StoreCopy>().OrderByDescending(copy => copy.MadeAt)];

    /// <exception cref="IOException">The disk is full.</exception>
    public static void CheckRoom(string folder, long bytes) => System.IO.File
        .Open(FreshIn(folder), new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write, PreallocationSize = bytes }).Dispose();

    /// <returns>One that still says <see cref="StoreCopyState.Changing"/>.</returns>
    public static StoreCopy Make(Stream original, string folder, DateTime now)
    {
        var fresh = FreshIn(folder);
        string sum;
        using (var file = System.IO.File.Create(fresh))
        {
            original.Position = 0;
            original.CopyTo(file);
            file.Flush(flushToDisk: true);
            sum = SumOf(original);
        }

        var copy = new StoreCopy(folder, now, sum, StoreCopyState.Changing);
        System.IO.File.Move(fresh, copy.File, overwrite: true);
        return copy;
    }

    public static string SumOf(Stream file)
    {
        file.Position = 0;
        return Convert.ToHexString(SHA256.HashData(file).AsSpan(0, 8));
    }

    public StoreCopy Become(StoreCopyState state)
    {
        var renamed = this with { State = state };
        System.IO.File.Move(File, renamed.File, overwrite: true);
        return renamed;
    }

    public void CopyTo(string path) => System.IO.File.Copy(File, path, overwrite: true);

    public void Delete() => System.IO.File.Delete(File);

    private static string FreshIn(string folder) => Path.Combine(folder, "new");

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
