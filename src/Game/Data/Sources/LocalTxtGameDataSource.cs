using System.Diagnostics.CodeAnalysis;
using Velmoor.Engine.Assets;

namespace Velmoor.Game.Data.Sources;

/// <summary>The tables that ship with the game.</summary>
public sealed class LocalTxtGameDataSource : IGameDataSource
{
    public bool TryGetText(string? tableKey, [NotNullWhen(true)] out string? text)
    {
        text = GameDataTableRegistry.Contains(tableKey) || GameDataTableRegistry.IsLocal(tableKey)
            ? Content.Text($"tables/{tableKey}.json")
            : null;
        return !string.IsNullOrWhiteSpace(text);
    }
}
