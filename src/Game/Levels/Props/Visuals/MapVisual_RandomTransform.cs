namespace Velmoor.Game.Levels.Props.Visuals;

/// <summary>Makes a decoration look a little different each time. Each pair is a least and a most.</summary>
public sealed class MapVisual_RandomTransform : Component
{
    /// <summary>Degrees.</summary>
    public Vector2 RandomRotation { get; set; }

    public Vector2 RandomYOffset { get; set; }
    public Vector2 RandomScale { get; set; } = Vector2.One;

    protected override void OnStarted()
    {
        Transform.Rotation = Angle.AroundUp(Draw(RandomRotation));
        Transform.LocalPosition += Vector3.UnitY * Draw(RandomYOffset);
        Transform.LocalScale = new Vector3(Transform.LocalScale.X * Draw(RandomScale));
    }

    private static float Draw(Vector2 range) => Dice.Range(range.X, range.Y);
}
