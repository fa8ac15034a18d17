using System.Buffers.Binary;

namespace Velmoor.Services.Embedded;

/// <summary>
/// Reads SQLite's write-ahead log as SQLite does at a start: up to the first frame whose sum is wrong. After a kill that is
/// the end of the log. Where more of it follows, the disk has damaged it, and SQLite would drop the rest without a word.
/// </summary>
internal static class StoreLog
{
    private const int HeaderBytes = 32, FrameHeaderBytes = 24;
    private const uint BigEndianMagic = 0x377f0683;

    /// <summary>Where it has changed one page.</summary>
    public const int BytesOfFirstChange = HeaderBytes + FrameHeaderBytes + StorePages.PageBytes;

    public static bool IsWhole(string file)
    {
        if (!File.Exists(file))
            return false;

        using var log = new FileStream(file, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete);
        var header = new byte[HeaderBytes];
        if (log.ReadAtLeast(header, HeaderBytes, throwOnEndOfStream: false) < HeaderBytes)
            return false;

        var isBigEndian = Number(header, 0) == BigEndianMagic;
        var sum = Add((0, 0), header.AsSpan(0, 24), isBigEndian);
        if (sum != (Number(header, 24), Number(header, 28)))
            return false;

        var salt = header.AsSpan(16, 8).ToArray();
        var frame = new byte[FrameHeaderBytes + Number(header, 8)];
        var hasEnded = false;
        while (log.ReadAtLeast(frame, frame.Length, throwOnEndOfStream: false) == frame.Length)
        {
            var isOfThisLog = frame.AsSpan(8, 8).SequenceEqual(salt); // older frames lie behind the end
            if (hasEnded && isOfThisLog)
                return false;

            sum = Add(Add(sum, frame.AsSpan(0, 8), isBigEndian), frame.AsSpan(FrameHeaderBytes), isBigEndian);
            hasEnded |= !isOfThisLog || sum != (Number(frame, 16), Number(frame, 20));
        }

        return true;
    }

    /// <summary>What isn't in the log any more was synced when it was worked into the file.</summary>
    public static void Sync(string file)
    {
        if (!File.Exists(file))
            return;

        using var log = File.OpenHandle(file, access: FileAccess.ReadWrite, share: FileShare.ReadWrite | FileShare.Delete);
        RandomAccess.FlushToDisk(log);
    }

    /// <summary>Where in the store's file the pages lie that the log has changed since it was begun, and where in the log each was written last.</summary>
    public static SortedDictionary<long, long> ListPages(string file)
    {
        var pages = new SortedDictionary<long, long>();
        if (!File.Exists(file))
            return pages;

        using var log = File.OpenHandle(file, share: FileShare.ReadWrite | FileShare.Delete);
        Span<byte> header = stackalloc byte[HeaderBytes], frame = stackalloc byte[FrameHeaderBytes];
        if (RandomAccess.Read(log, header, 0) < HeaderBytes)
            return pages;

        for (long at = HeaderBytes; RandomAccess.Read(log, frame, at) == FrameHeaderBytes; at += FrameHeaderBytes + StorePages.PageBytes)
        {
            if (!frame[8..16].SequenceEqual(header[16..24]))
                break; // older frames lie behind the end
            pages[(Number(frame, 0) - 1L) * StorePages.PageBytes] = at + FrameHeaderBytes;
        }

        return pages;
    }

    private static uint Number(ReadOnlySpan<byte> bytes, int at) => BinaryPrimitives.ReadUInt32BigEndian(bytes[at..]);

    private static (uint, uint) Add((uint First, uint Second) sum, ReadOnlySpan<byte> bytes, bool isBigEndian)
    {
        var (first, second) = sum;
        for (var at = 0; at < bytes.Length; at += 8)
        {
            first += Word(bytes[at..]) + second;
            second += Word(bytes[(at + 4)..]) + first;
        }

        return (first, second);

        uint Word(ReadOnlySpan<byte> word) =>
            isBigEndian ? BinaryPrimitives.ReadUInt32BigEndian(word) : BinaryPrimitives.ReadUInt32LittleEndian(word);
    }
}
