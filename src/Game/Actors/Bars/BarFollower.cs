using Velmoor.Game.Ui.Following;

namespace Velmoor.Game.Actors.Bars;

/// <summary>Keeps a character's bar over its head.</summary>
internal class BarFollower : ScreenSpaceUIElement
{
    public override void RefreshScreenPosition(ScreenSpaceUIReferences references)
    {
        if (TargetPosition() is { } owner)
            references.Place(this, owner + PlaceAt(owner));
    }

    /// <returns>From its feet, in metres.</returns>
    protected virtual Vector3 PlaceAt(Vector3 owner) => Offset;
}
