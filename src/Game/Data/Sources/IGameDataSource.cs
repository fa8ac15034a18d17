using System.Diagnostics.CodeAnalysis;

namespace Velmoor.Game.Data.Sources;

/// <summary>Where the texts of tables come from.</summary>
public interface IGameDataSource
{
    bool TryGetText(string? tableKey, [NotNullWhen(true)] out string? text);
}
