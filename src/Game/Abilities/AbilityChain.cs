namespace Velmoor.Game.Abilities;

/// <summary>
/// Stops abilities that set themselves off. One may come back within its own execution, as when a blast kills somebody whose
/// death sets off the next; one that does so without end is a mistake in its row, and would take the whole game down.
/// </summary>
internal static class AbilityChain
{
    private const int MostRounds = 100;

    [ThreadStatic] private static Dictionary<string, int>? _rounds; // how often each row came back since the outermost execution began
    [ThreadStatic] private static int _depth;

    /// <summary>False when the row has to stop here. After true comes a <see cref="Leave"/>.</summary>
    public static bool TryEnter(string key)
    {
        if (_depth > 0 && !CountRound(key))
            return false;

        _depth++;
        return true;
    }

    public static void Leave()
    {
        if (--_depth == 0)
            _rounds?.Clear();
    }

    private static bool CountRound(string key)
    {
        var rounds = (_rounds ??= [])[key] = _rounds.GetValueOrDefault(key) + 1;
        if (rounds == MostRounds)
            Log.Error($"AbilityData, row \"{key}\": it sets itself off again and again, and was stopped after {MostRounds} rounds");
        return rounds < MostRounds;
    }
}
