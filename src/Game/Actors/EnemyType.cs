namespace Velmoor.Game.Actors;

public enum EnemyType
{
    Normal = 0,
    Boss = 1,
    MidBoss = 2,
}
