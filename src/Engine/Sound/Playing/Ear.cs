using Velmoor.Engine.Drawing.Cameras;

namespace Velmoor.Engine.Sound.Playing;

/// <summary>Where the player listens: on the ground in the middle of the picture, with the right ear to the right.</summary>
internal readonly record struct Ear(Vector3 Place, Vector3 Right)
{
    private const float MostAside = 0.75f; // nothing is ever heard by one ear alone
    private const float FarAside = 9f;
    private const float WithoutGround = 15f;

    public static Ear Now
    {
        get
        {
            if (Camera.Main is not { } camera)
                return new Ear(Vector3.Zero, Vector3.UnitX);

            var (place, forward) = (camera.Transform.Position, Vector3.Transform(Vector3.UnitZ, camera.Transform.Rotation));
            var height = place.Y - camera.GroundHeight;
            var distance = forward.Y < -0.2f && height > 0f ? height / -forward.Y : WithoutGround;
            return new Ear(place + forward * distance, Vector3.Transform(Vector3.UnitX, camera.Transform.Rotation));
        }
    }

    /// <param name="reach">From here on nothing is left of it; 0 is heard everywhere.</param>
    public bool Hears(Vector3 place, float reach) => reach <= 0f || Vector3.DistanceSquared(place, Place) < reach * reach;

    /// <summary>How loud a sound arrives at both ears.</summary>
    public (float Left, float Right) Hear(Vector3? place, float reach)
    {
        if (place is not { } from || reach <= 0f)
            return (1f, 1f);

        var way = from - Place;
        var near = Math.Max(0f, 1f - way.Length() / reach);
        var aside = Math.Clamp(Vector3.Dot(way, Right) / FarAside, -1f, 1f) * MostAside;
        return (near * near * MathF.Sqrt(1f - aside), near * near * MathF.Sqrt(1f + aside));
    }
}
