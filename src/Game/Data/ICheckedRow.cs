namespace Velmoor.Game.Data;

/// <summary>A row with cells that depend on each other, which <c>./play --check</c> asks after all others.</summary>
public interface ICheckedRow
{
    /// <summary>Null when all is well; otherwise the column, what was found and what was expected.</summary>
    string? FindMistake();
}
