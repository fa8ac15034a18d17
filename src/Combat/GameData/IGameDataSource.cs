using System.Diagnostics.CodeAnalysis;

namespace QV.GameData;

/// <summary>Where the texts of tables come from.</summary>
public interface IGameDataSource
{
    bool TryGetText(string tableKey, [NotNullWhen(true)] out string? text);
}
