using Velmoor.Engine.Sound.Synthesis;
using Velmoor.Engine.Timing;

namespace Velmoor.Engine.Sound.Playing;

/// <summary>Something that can be heard. It is recorded when somebody first wants it, on a worker thread, once for all games.</summary>
internal sealed class SoundEvent(string name, RecipeGroup group, Func<int, Recording> record)
{
    private const long KeptMilliseconds = 2 * 60 * 1000;

    private readonly Recording?[] _takes = new Recording?[group.Takes];
    private int _isWanted;
    private long _lastWanted; // a lasting sound

    public string Name => name;
    public float Reach => group.Reach;
    public int AtOnce => group.AtOnce;
    public float JoinSeconds => group.JoinSeconds;
    public bool HushesMusic => group.HushesMusic;
    public bool IsMusic { get; init; }

    /// <summary>Goes on until it is stopped.</summary>
    public bool Lasts { get; init; }

    /// <summary>The takes go round, so that repeats don't tire. Null as long as none is ready.</summary>
    public Recording? Take(int turn)
    {
        if (Interlocked.Exchange(ref _isWanted, 1) == 0)
            Task.Run(RecordAll).Forget();

        for (var i = 0; i < _takes.Length; i++)
        {
            if (Volatile.Read(ref _takes[(turn + i) % _takes.Length]) is { } ready)
                return ready;
        }

        return null;
    }

    /// <summary>Keeps a lasting sound: it is forgotten some minutes after nobody has wanted it any more.</summary>
    public void NoteWanted() => Volatile.Write(ref _lastWanted, Environment.TickCount64);

    public Recording Record(int take)
    {
        try
        {
            return record(take);
        }
        catch (FormatException mistake)
        {
            throw new InvalidDataException($"The sound {name}: {mistake.Message}", mistake);
        }
    }

    /// <summary>Music takes up to 25 MB. It fades in, so nobody notices that it is recorded again when he comes back to its land.</summary>
    public void ForgetUnwanted()
    {
        if (!Lasts || Environment.TickCount64 - Volatile.Read(ref _lastWanted) < KeptMilliseconds)
            return;
        Array.Clear(_takes);
        Volatile.Write(ref _isWanted, 0);
    }

    private void RecordAll()
    {
        for (var take = 0; take < _takes.Length; take++)
            Volatile.Write(ref _takes[take], Record(take));
    }
}
