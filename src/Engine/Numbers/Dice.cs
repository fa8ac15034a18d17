namespace Velmoor.Engine.Numbers;

/// <summary>The one source of chance. A seed repeats a game.</summary>
public static class Dice
{
    [ThreadStatic] private static ulong _state;

    /// <summary>Uniform in 0 to 1, both included.</summary>
    public static float Value => (Next() >> 8) / 16777215f;

    public static Vector3 Direction
    {
        get
        {
            var height = Range(-1f, 1f);
            var angle = Range(0f, 2f * MathF.PI);
            var radius = MathF.Sqrt(MathF.Max(0f, 1f - height * height));
            return new Vector3(radius * MathF.Cos(angle), height, radius * MathF.Sin(angle));
        }
    }

    public static Vector3 InSphere => Direction * MathF.Cbrt(Value);

    public static Vector2 InDisc
    {
        get
        {
            var angle = Range(0f, 2f * MathF.PI);
            return new Vector2(MathF.Cos(angle), MathF.Sin(angle)) * MathF.Sqrt(Value);
        }
    }

    public static void Seed(int seed)
    {
        _state = (uint)seed * 0x9E3779B97F4A7C15UL + 0x2545F4914F6CDD1DUL;
        Next(); // neighbouring seeds begin alike
        Next();
    }

    /// <summary>Both ends included.</summary>
    public static float Range(float min, float max) => min + (max - min) * Value;

    /// <summary>The upper end is left out; an empty range gives its lower end.</summary>
    public static int Range(int min, int max) =>
        max <= min ? min : min + (int)((ulong)Next() * (ulong)((long)max - min) >> 32);

    /// <summary>Any one of some things, of which there must be one at least.</summary>
    public static T Pick<T>(IReadOnlyList<T> things) => things[Range(0, things.Count)];

    /// <summary>One of some things, each as likely as its weight.</summary>
    public static T Pick<T>(IReadOnlyList<T> things, Func<T, float> weightOf)
    {
        var rest = Range(0f, things.Sum(weightOf));
        foreach (var thing in things)
        {
            rest -= weightOf(thing);
            if (rest <= 0f)
                return thing;
        }

        return things[^1]; // rounding has left a remainder
    }

    private static uint Next()
    {
        _state = _state * 6364136223846793005UL + 1442695040888963407UL;
        var mixed = (uint)(((_state >> 18) ^ _state) >> 27);
        return uint.RotateRight(mixed, (int)(_state >> 59));
    }
}
