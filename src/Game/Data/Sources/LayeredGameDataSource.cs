using System.Diagnostics.CodeAnalysis;

namespace Velmoor.Game.Data.Sources;

/// <summary>
/// Another source's tables, and the game's own wherever it has none. A <see cref="RemoteGameDataSource"/> needs this to
/// serve a whole game: published sets never hold the buffs and the affix grants.
/// </summary>
public class LayeredGameDataSource(IGameDataSource top) : IGameDataSource
{
    private readonly LocalTxtGameDataSource _shipped = new();

    public bool TryGetText(string? tableKey, [NotNullWhen(true)] out string? text) =>
        top.TryGetText(tableKey, out text) || _shipped.TryGetText(tableKey, out text);
}
