using Microsoft.Win32.SafeHandles;

namespace Velmoor.Services.Embedded;

/// <summary>
/// Finds what the disk has damaged in the store's file and SQLite has then taken into its log: it reads a page, changes some of
/// it, and writes all of it. In the log that looks sound, and no copy can mend it.
/// </summary>
internal static class LoggedDamage
{
    /// <param name="copy">Of the file as it was before the damage.</param>
    public static bool IsIn(string logFile, SafeFileHandle file, SafeFileHandle copy)
    {
        var pages = StoreLog.ListPages(logFile);
        var damage = pages.Keys.Where(at => !StorePages.AreSame(file, copy, [at])).SelectMany(at => ListPieces(file, at)).ToHashSet();
        if (damage.Count == 0)
            return false;

        foreach (var at in pages.Keys)
            damage.ExceptWith(ListPieces(copy, at));
        using var log = File.OpenHandle(logFile, share: FileShare.ReadWrite | FileShare.Delete);
        return pages.Values.Any(at => damage.Overlaps(ListPieces(log, at)));
    }

    /// <summary>Each eight bytes that stand side by side, for SQLite moves what lies in a page. Gaps say nothing.</summary>
    private static IEnumerable<ulong> ListPieces(SafeFileHandle file, long at)
    {
        var page = new byte[StorePages.PageBytes];
        var length = RandomAccess.Read(file, page, at);
        for (var i = 0; i + 8 <= length; i++)
        {
            if (BitConverter.ToUInt32(page, i) != 0 && BitConverter.ToUInt32(page, i + 4) != 0)
                yield return BitConverter.ToUInt64(page, i);
        }
    }
}
