using Velmoor.Engine.Scenes;

namespace Velmoor.Engine.Pathfinding;

/// <summary>Cuts a box out of the walkable ground while it is switched on: a barrier that comes and goes.</summary>
/// <remarks>It counts where it stood when it was switched on. The ground is cut anew for each change, so it is not for what moves.</remarks>
public sealed class NavObstacle : Component
{
    /// <summary>Along the x and z axes of the object.</summary>
    public Vector2 Size { get; set; } = Vector2.One;

    internal Vector2[] Outline { get; private set; } = [];

    protected override void OnActivated()
    {
        var half = Size * 0.5f;
        Outline = [Corner(-half.X, -half.Y), Corner(half.X, -half.Y), Corner(half.X, half.Y), Corner(-half.X, half.Y)];
        Navigation.World.Add(this);
    }

    protected override void OnDeactivated() => Navigation.World.Remove(this);

    private Vector2 Corner(float x, float z)
    {
        var corner = Transform.PointToWorld(new Vector3(x, 0f, z));
        return new Vector2(corner.X, corner.Z);
    }
}
