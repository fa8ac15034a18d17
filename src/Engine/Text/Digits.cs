namespace Velmoor.Engine.Text;

/// <summary>The texts of whole numbers that a fight shows again and again, such as damage and health.</summary>
public static class Digits
{
    private const uint CacheSize = 1021; // a prime, so that round numbers do not push each other out

    [field: ThreadStatic]
    private static (int Number, string? Text)[] Recent => field ??= new (int, string?)[CacheSize];

    public static string Of(int number)
    {
        ref var entry = ref Recent[(uint)number % CacheSize];
        if (entry.Text is null || entry.Number != number)
            entry = (number, number.ToString());
        return entry.Text!;
    }
}
