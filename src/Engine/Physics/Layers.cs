namespace Velmoor.Engine.Physics;

/// <summary>The names of the 32 object layers.</summary>
public static class Layers
{
}
