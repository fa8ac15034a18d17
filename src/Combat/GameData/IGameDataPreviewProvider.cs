namespace QV.GameData;

/// <summary>Gives rows to tools that show them without loading any table.</summary>
public interface IGameDataPreviewProvider
{
    /// <summary>Null when it has no rows of this class.</summary>
    IGameData[]? GetRows(Type rowType);

    /// <summary>Drops what it has cached.</summary>
    void Clear();
}
