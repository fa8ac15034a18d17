using Velmoor.Engine.Scenes;

namespace Velmoor.Engine.Physics;

/// <summary>A shape that queries find and triggers feel.</summary>
public abstract class Collider : Component
{
    /// <summary>Felt but not solid.</summary>
    public bool IsTrigger { get; set; }
}
