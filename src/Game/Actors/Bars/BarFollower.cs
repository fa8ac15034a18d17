using Velmoor.Game.Hud;
using Velmoor.Game.Ui.Following;

namespace Velmoor.Game.Actors.Bars;

/// <summary>Keeps a character's bar over its head, as large as the HUD.</summary>
internal class BarFollower : ScreenSpaceUIElement
{
    public sealed override void RefreshScreenPosition(ScreenSpaceUIReferences references)
    {
        if (TargetPosition() is { } owner)
            references.Place(this, owner + PlaceAt(owner));
        Transform.LocalScale = new Vector3(HudLayout.BarScale);
    }

    /// <returns>From its feet, in metres.</returns>
    protected virtual Vector3 PlaceAt(Vector3 owner) => Offset;
}
