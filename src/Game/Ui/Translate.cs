namespace Velmoor.Game.Ui;

/// <summary>Turns a term into what the player reads.</summary>
public static class Translate
{
    /// <summary>The text in the player's language. A term without one shows itself, so that the gap is seen.</summary>
    /// <remarks>A test that meets such a term fails. Where a fallback is meant, ask <see cref="Terms.Find"/>.</remarks>
    /// <param name="arguments">Fill {0}, {1} and so on; without any the braces stay.</param>
    public static string T(string term, params ReadOnlySpan<object?> arguments)
    {
        if (Terms.Find(term) is not { } text)
        {
            Terms.ReportMissing(term);
            return term;
        }

        if (arguments.IsEmpty)
            return text;

        try
        {
            return string.Format(PlayerCulture.Current, text, arguments);
        }
        catch (FormatException exception)
        {
            Log.Warning($"{term}: {exception.Message}");
            return text;
        }
    }
}
