using Velmoor.Game.Data.Sources;

namespace Velmoor.Game.Tests.Data;

/// <summary>The game's own tables, with some of them replaced.</summary>
internal sealed class OverShipped(params (string Table, string Text)[] tables) : LayeredGameDataSource(new Texts(tables));
