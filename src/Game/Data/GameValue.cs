using QV.GameActors;

namespace Velmoor.Game.Data;

/// <summary>The formulas that the whole game shares.</summary>
public static class GameValue
{
    /// <summary>Additive where nothing is said. A name that is none is a mistake in a table and throws.</summary>
    public static CalculationType GetCalculationType(string? text) =>
        string.IsNullOrEmpty(text) ? CalculationType.Additive : Enum.Parse<CalculationType>(text);
}
