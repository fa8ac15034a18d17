namespace Velmoor.Engine.Ui;

/// <summary>
/// Counts what changes on the screen of the running game, so that a place that was computed, or a picture that was
/// drawn, is known to be good still.
/// </summary>
internal static class Changes
{
    [ThreadStatic] private static int _layout;
    [ThreadStatic] private static int _look;

    /// <summary>Something may have another size or place than it had.</summary>
    public static int Layout => _layout;

    /// <summary>Something looks different, a new layout included.</summary>
    public static int Look => _look;

    public static void MarkLayout()
    {
        _layout++;
        _look++;
    }

    public static void MarkLook() => _look++;
}
