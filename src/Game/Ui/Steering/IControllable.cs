namespace Velmoor.Game.Ui.Steering;

/// <summary>What the player steers. The directions of drags lie on the ground of the world, that of a swipe on the screen, in pixels.</summary>
public interface IControllable
{
    /// <param name="time">When the press began, in game time.</param>
    void MouseDown(float time);

    void HoldStart();

    /// <summary>Every frame of a hold.</summary>
    void Holding();

    /// <summary>Every pressed frame in which the stick rests.</summary>
    void MouseStill();

    void MouseUp();

    /// <summary>Every frame without a press.</summary>
    void MouseFree();

    void Tap();
    void DragStart(Vector3 direction);

    /// <summary>Every frame in which the stick points somewhere.</summary>
    void Dragging(Vector3 direction);

    void DragEnd(Vector3 direction);
    void Swipe(Vector3 way);
}
