using System.Buffers.Binary;
using System.Security.Cryptography;
using Microsoft.Win32.SafeHandles;

namespace Velmoor.Services.Embedded;

/// <summary>Adds up the store's file page by page. So when a few pages change, only theirs are added up again.</summary>
internal static class StorePages
{
    /// <summary>SQLite's own measure.</summary>
    public const int PageBytes = 4096;

    public const int PartBytes = 256 * PageBytes;

    public static ulong SumOf(SafeFileHandle file)
    {
        var sum = 0UL;
        var part = new byte[PartBytes];
        for (var at = 0L; RandomAccess.Read(file, part, at) is > 0 and var length; at += length)
            sum += SumOf(part.AsSpan(0, length), at);
        return sum;
    }

    /// <param name="at">Where in the file the part begins.</param>
    public static ulong SumOf(ReadOnlySpan<byte> part, long at)
    {
        Span<byte> hash = stackalloc byte[SHA256.HashSizeInBytes];
        var sum = 0UL;
        for (; part.Length > 0; part = part[Math.Min(PageBytes, part.Length)..], at += PageBytes)
        {
            var page = part[..Math.Min(PageBytes, part.Length)];
            if (!page.ContainsAnyExcept((byte)0))
                continue; // SQLite never writes the page at 1 GB, which is then a gap or isn't there yet
            SHA256.HashData(page, hash);
            sum += BinaryPrimitives.ReadUInt64BigEndian(hash) * (ulong)((2 * at / PageBytes) + 1); // so that no two can change places
        }

        return sum;
    }

    public static ulong SumOfPage(SafeFileHandle file, long at)
    {
        Span<byte> page = stackalloc byte[PageBytes];
        return SumOf(page[..RandomAccess.Read(file, page, at)], at);
    }

    public static bool AreSame(SafeFileHandle file, SafeFileHandle other, IEnumerable<long> pages)
    {
        Span<byte> page = stackalloc byte[PageBytes], otherPage = stackalloc byte[PageBytes];
        foreach (var at in pages)
        {
            if (!page[..RandomAccess.Read(file, page, at)].SequenceEqual(otherPage[..RandomAccess.Read(other, otherPage, at)]))
                return false;
        }

        return true;
    }

    public static ulong Add(IEnumerable<KeyValuePair<long, ulong>> sums) => sums.Aggregate(0UL, static (sum, page) => sum + page.Value);

    public static void Copy(SafeFileHandle from, SafeFileHandle to, IEnumerable<long> pages)
    {
        Span<byte> page = stackalloc byte[PageBytes];
        foreach (var at in pages)
            RandomAccess.Write(to, page[..RandomAccess.Read(from, page, at)], at);
        RandomAccess.FlushToDisk(to);
    }
}
