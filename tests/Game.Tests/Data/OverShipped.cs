using System.Diagnostics.CodeAnalysis;
using Velmoor.Game.Data.Sources;

namespace Velmoor.Game.Tests.Data;

/// <summary>The game's own tables, with some of them replaced.</summary>
internal sealed class OverShipped(params (string Table, string Text)[] tables) : IGameDataSource
{
    public bool TryGetText(string? tableKey, [NotNullWhen(true)] out string? text) =>
        new Texts(tables).TryGetText(tableKey, out text) || new LocalTxtGameDataSource().TryGetText(tableKey, out text);
}
