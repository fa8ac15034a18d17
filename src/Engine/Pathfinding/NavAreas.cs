namespace Velmoor.Engine.Pathfinding;

/// <summary>Kinds of ground, each a bit, so that a mask tells where someone may walk.</summary>
public static class NavAreas
{
    public const int Walkable = 1;
    public const int All = -1;
}
