namespace Velmoor.Game.Missions.Npcs;

/// <summary>Knuth's subtractive generator, written out so that a seed gives the same draw on every device and in every version.</summary>
internal static class SubtractiveRandom
{
    private const int Modulus = int.MaxValue;
    private const int GoldenSeed = 161803398;
    private const int Length = 55;
    private const int Lag = 21;

    /// <summary>The first number below <paramref name="count"/> that a fresh generator gives.</summary>
    /// <param name="seed">Not negative.</param>
    public static int First(int seed, int count)
    {
        Span<int> table = stackalloc int[Length + 1]; // counted from 1
        var previous = GoldenSeed - seed;
        var current = 1;
        table[Length] = previous;
        for (var i = 1; i < Length; i++)
        {
            table[Lag * i % Length] = current;
            (previous, current) = (current, Subtract(previous, current));
        }

        for (var pass = 0; pass < 4; pass++)
        {
            for (var i = 1; i <= Length; i++)
                table[i] = Subtract(table[i], table[1 + (i + 30) % Length]);
        }

        var sample = Math.Min(Subtract(table[1], table[1 + Lag]), Modulus - 1);
        return (int)(sample * (1.0 / Modulus) * count);
    }

    private static int Subtract(int left, int right)
    {
        var difference = left - right;
        return difference < 0 ? difference + Modulus : difference;
    }
}
