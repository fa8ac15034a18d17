/*
 * Serves texts from memory by exact key; an unknown key or an empty text counts as not found.
 */
using Velmoor.Game.Data.Sources;

namespace Velmoor.Game.Tests.Data;

/// <summary>Table texts of a test's own.</summary>
internal sealed class Texts(params (string Table, string Text)[] tables) : IGameDataSource
{
    public bool TryGetText(string? tableKey, out string text)
    {
        text = tables.FirstOrDefault(table => table.Table == tableKey).Text ?? "";
        return text.Length > 0;
    }
}
