namespace QV.GameData;

/// <summary>A row of a table.</summary>
public interface IGameData
{
    int ID { get; }
    string Key { get; }
}
