namespace Velmoor.Game.Data;

/// <summary>A row of one of the game's tables. Rows are shared by all running games and never change.</summary>
public interface IGameData
{
    int ID { get; }
    string Key { get; }
}
