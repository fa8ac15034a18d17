using Velmoor.Engine.Scenes;

namespace Velmoor.Engine.Pathfinding;

/// <summary>Cuts a box or something round out of the walkable ground while it is switched on: a barrier that comes and goes.</summary>
/// <remarks>It counts where it stood when it was switched on. The ground is cut anew for each change, so it is not for what moves.</remarks>
public sealed class NavObstacle : Component
{
    /// <summary>Along the x and z axes of the object.</summary>
    public Vector2 Size { get; set; } = Vector2.One;

    /// <summary>People slide along a round one. A flat side stops who runs straight into it.</summary>
    public bool IsRound { get; set; }

    internal Vector2[] Outline { get; private set; } = [];

    protected override void OnActivated()
    {
        Outline = [.. UnitCorners(IsRound).Select(InWorld)];
        Navigation.World.Add(this);
    }

    protected override void OnDeactivated() => Navigation.World.Remove(this);

    /// <summary>The corners of a round or a square obstacle that reaches from -1 to 1.</summary>
    internal static IEnumerable<Vector2> UnitCorners(bool isRound) => isRound
        ? Enumerable.Range(0, 8).Select(i => new Vector2(MathF.Cos(i * MathF.PI / 4f), MathF.Sin(i * MathF.PI / 4f)))
        : [new(-1f, -1f), new(1f, -1f), new(1f, 1f), new(-1f, 1f)];

    private Vector2 InWorld(Vector2 corner) => Transform.PointToWorld(new Vector3(corner.X * Size.X, 0f, corner.Y * Size.Y) * 0.5f).XZ();
}
