namespace Velmoor.Game.Actors.Views;

/// <summary>Keeps what is seen of an attack pointed where it was aimed, while the body runs elsewhere.</summary>
internal sealed class ActionFacing(Transform container)
{
    private readonly Quaternion _atRest = container.LocalRotation;

    public Vector3? Direction { get; private set; }

    public void Set(Vector3 direction)
    {
        if (direction.Flat().LengthSquared() <= float.Epsilon)
            return;

        Direction = direction.Flat().Normalized();
        Refresh();
    }

    public void Refresh()
    {
        if (Direction is { } direction)
            container.Rotation = Angle.Look(direction);
    }

    public void Clear()
    {
        Direction = null;
        container.LocalRotation = _atRest;
    }
}
