namespace Velmoor.Game.Levels;

/// <summary>How an area is played.</summary>
public enum GameMode
{
    None = 0,
    ClearWaves = 1,
    TimedBoss = 2,
    EndlessDungeon = 3,
}
