using Velmoor.Engine.Scenes;
using Velmoor.Engine.Timing;

namespace Velmoor.Engine.Drawing.Cameras;

/// <summary>Keeps a hero in the middle of the picture, from above and behind.</summary>
[HookOrder(-1000)] // before everything that places itself on the screen
public sealed class FollowCamera : Component
{
    private Vector3 _focus;
    private bool _hasFocus;

    /// <summary>Whom it moves with.</summary>
    public Transform? Follow { get; set; }

    /// <summary>Whom it turns to; nobody: it keeps <see cref="Pitch"/> and <see cref="Yaw"/>.</summary>
    public Transform? LookAt { get; set; }

    /// <summary>Metres to what it follows.</summary>
    public float Distance { get; set; } = 26f;

    /// <summary>Degrees down from the horizon.</summary>
    public float Pitch { get; set; } = 49f;

    public float Yaw { get; set; }

    /// <summary>Added to the place of what it follows.</summary>
    public Vector3 Offset { get; set; } = new(0f, 0.4f, -0.3f);

    /// <summary>Moves the camera itself, at once.</summary>
    public Vector3 Shift { get; set; }

    /// <summary>About how long it takes to catch up. 0 sticks.</summary>
    public float LagSeconds { get; set; } = 0.12f;

    /// <summary>Jumps to its place, as after a change of areas.</summary>
    public void Snap() => _hasFocus = false;

    protected override void OnActivated() => Snap();

    protected override void OnLateFrameUpdate()
    {
        if (Follow is null || !Follow.Object.Exists())
            return;

        var wanted = Follow.Position + Vector3.Transform(Offset, Angle.AroundUp(Yaw));
        var share = LagSeconds <= 0f || !_hasFocus ? 1f : 1f - MathF.Exp(-Time.Delta / LagSeconds);
        _focus = Vector3.Lerp(_focus, wanted, share);
        _hasFocus = true;

        var rotation = Angle.Rotation(new Vector3(Pitch, Yaw, 0f));
        var place = _focus - Vector3.Transform(Vector3.UnitZ, rotation) * Distance;
        if (LookAt is { } target && target.Object.Exists())
            rotation = Angle.Look(target.Position - place);
        Transform.Place(place + Shift, rotation);
        if (Find<Camera>() is not { } camera)
            return;
        camera.GroundHeight = _focus.Y - Offset.Y;
        camera.Subject = Follow.Object;
    }
}
