namespace QV.Abilities;

/// <summary>Reads the parameters of calls.</summary>
public static class EffectValueParser
{
    private static readonly char[] Separators = [';', ','];

    public static AbilityCall Parse(string? effectName, string? rawValues) => new(effectName?.Trim() ?? "", ParseValues(rawValues));

    /// <summary>Every ; and , separates, also inside brackets. Empty pieces count.</summary>
    public static IReadOnlyList<string> ParseValues(string? rawValues) =>
        string.IsNullOrWhiteSpace(rawValues) ? [] : rawValues.Split(Separators, StringSplitOptions.TrimEntries);
}
