using Microsoft.Win32.SafeHandles;

namespace Velmoor.Services.Embedded;

/// <summary>
/// A way through the whole file of the store, which adds it up, and compares it with its copy or makes one. It goes part by part,
/// for others need the store in between.
/// </summary>
/// <param name="turn">Keeps other programs from changing the file until the end.</param>
internal sealed class StoreReading(SafeFileHandle file, SafeFileHandle copy, bool makesCopy, IDisposable turn) : IDisposable
{
    private const long BytesBetweenFlushes = 16 * StorePages.PartBytes; // all at the end would take as long as the file is large

    private readonly byte[] _part = new byte[StorePages.PartBytes], _copied = new byte[StorePages.PartBytes];
    private long _at;

    public bool MakesCopy => makesCopy;

    /// <summary>Whether the copy holds the same, as far as both are read.</summary>
    public bool IsSame { get; private set; } = true;

    /// <summary>Of what lies behind.</summary>
    public ulong Sum { get; private set; }

    public void Dispose()
    {
        copy.Dispose();
        turn.Dispose();
    }

    /// <summary>The turn lasts until the copy has its name.</summary>
    public void CloseCopy() => copy.Dispose();

    /// <returns>False at the end.</returns>
    public bool ReadOn()
    {
        var part = _part.AsSpan(0, RandomAccess.Read(file, _part, _at));
        Sum += StorePages.SumOf(part, _at);
        if (makesCopy)
        {
            RandomAccess.Write(copy, part, _at);
            if (part.Length == 0 || _at % BytesBetweenFlushes == 0)
                RandomAccess.FlushToDisk(copy);
        }
        else
        {
            var copied = _copied.AsSpan(0, part.Length);
            IsSame &= RandomAccess.Read(copy, copied, _at) == part.Length && part.SequenceEqual(copied);
        }

        _at += part.Length;
        return part.Length > 0;
    }

    /// <param name="changes">Pages that have changed, and what that adds to the sum.</param>
    public void Follow(IEnumerable<KeyValuePair<long, ulong>> changes)
    {
        var behind = changes.Where(change => change.Key < _at).ToList();
        Sum += StorePages.Add(behind);
        if (makesCopy)
            StorePages.Copy(file, copy, behind.Select(static change => change.Key));
    }
}
