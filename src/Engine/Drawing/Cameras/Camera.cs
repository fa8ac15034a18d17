using System.Runtime.InteropServices;
using Velmoor.Engine.Scenes;
using Velmoor.Engine.Windows;

namespace Velmoor.Engine.Drawing.Cameras;

/// <summary>
/// Looks along its object's z. The main one fills the window; others draw into a picture, such as the portrait of a
/// hero that turns in a screen.
/// </summary>
public sealed class Camera : Component
{
    public const int EveryLayer = -1;

    [ThreadStatic] private static List<Camera>? _inPlay;

    /// <summary>Just before a camera's picture is drawn.</summary>
    [field: ThreadStatic]
    public static event Action<Camera>? OnBeforeDrawing;

    /// <summary>The one that fills the window, or null. The last one to come into play wins.</summary>
    public static Camera? Main => _inPlay?.FindLast(camera => camera.Picture is null);

    internal static ReadOnlySpan<Camera> InPlay => CollectionsMarshal.AsSpan(_inPlay);

    /// <summary>Degrees from the lower to the upper edge.</summary>
    public float FieldOfView { get; set; } = 38f;

    /// <summary>For a low camera, which sees far: beyond so many metres a machine without a graphics card leaves small scenery out.</summary>
    public float Background { get; set; } = float.PositiveInfinity;

    public float Near { get; set; } = 0.3f;
    public float Far { get; set; } = 120f;

    /// <summary>The height of the ground that it looks at: shadows are drawn around there.</summary>
    public float GroundHeight { get; set; }

    /// <summary>A bit for each layer that it sees.</summary>
    public int CullingMask { get; set; } = EveryLayer;

    /// <summary>Draws into this instead of the window.</summary>
    public CameraPicture? Picture { get; set; }

    /// <summary>Light and air for this camera alone. Left out, the window has those of the area, and a <see cref="Picture"/> is by day.</summary>
    public Mood? Mood { get; set; }

    /// <summary>Haze, clouds, rich colours and soft shadows. Off is quicker, for machines that can't keep up.</summary>
    public bool HasFilm { get; set; } = true;

    /// <summary>Whom roofs, trees and other people in front of it let be seen.</summary>
    public SceneObject? Subject { get; set; }

    public float Aspect => Picture is { } picture ? (float)picture.Width / picture.Height : Screen.Aspect;

    /// <summary>What it sees now, with all that shakes it.</summary>
    public View View
    {
        get
        {
            var (shift, turn) = Picture is null ? CameraImpulse.Current : (Vector3.Zero, Quaternion.Identity);
            var rotation = Transform.Rotation * turn;
            return new View(Transform.Position + Vector3.Transform(shift, rotation), rotation, FieldOfView, Aspect, Near, Far);
        }
    }

    /// <summary>0, 0 is the lower left corner, 1, 1 the upper right one; Z is the depth, negative behind the camera.</summary>
    public Vector3 WorldToViewport(Vector3 point) => View.WorldToViewport(point);

    /// <summary>The same in pixels.</summary>
    public Vector3 WorldToScreen(Vector3 point)
    {
        var at = View.WorldToViewport(point);
        return new Vector3(at.X * Screen.Width, at.Y * Screen.Height, at.Z);
    }

    /// <summary>Where level ground lies under a viewport point; null above the horizon.</summary>
    public Vector3? GroundAt(Vector2 viewport)
    {
        var view = View;
        var way = view.DirectionAt(viewport);
        var along = (GroundHeight - view.Eye.Y) / way.Y;
        return along > 0f && float.IsFinite(along) ? view.Eye + way * along : null;
    }

    public bool Sees(Vector3 center, float radius) => View.Sees(center, radius);

    internal void AnnounceDrawing() => OnBeforeDrawing?.Invoke(this);

    protected override void OnActivated() => (_inPlay ??= []).Add(this);
    protected override void OnDeactivated() => _inPlay!.Remove(this);
}
