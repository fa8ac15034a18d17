namespace Velmoor.Engine.Numbers;

/// <summary>Directions and turns, in degrees, with x right, y up and z forward.</summary>
public static class Angle
{
    public const float ToRadians = MathF.PI / 180f;

    /// <summary>Turns around z, then x, then y.</summary>
    public static Quaternion Rotation(Vector3 degrees) =>
        Quaternion.CreateFromYawPitchRoll(degrees.Y * ToRadians, degrees.X * ToRadians, degrees.Z * ToRadians);

    public static Quaternion Around(Vector3 axis, float degrees) =>
        Quaternion.CreateFromAxisAngle(axis.Normalized(), degrees * ToRadians);

    public static Quaternion AroundUp(float degrees) => Quaternion.CreateFromAxisAngle(Vector3.UnitY, degrees * ToRadians);

    /// <summary>The turn that points z along a direction and keeps y as close to up as it can.</summary>
    public static Quaternion Look(Vector3 direction) => Look(direction, Vector3.UnitY);

    public static Quaternion Look(Vector3 direction, Vector3 up)
    {
        var forward = direction.Normalized();
        if (forward == Vector3.Zero)
            return Quaternion.Identity;

        var right = Vector3.Cross(up, forward).Normalized();
        if (right == Vector3.Zero) // straight up or down: as if it had tipped there from looking ahead
            right = Vector3.Cross(up, MathF.Abs(up.Z) < 0.9f ? Vector3.UnitZ : Vector3.UnitX).Normalized();

        var top = Vector3.Cross(forward, right);
        return Quaternion.CreateFromRotationMatrix(new Matrix4x4(
            right.X, right.Y, right.Z, 0f,
            top.X, top.Y, top.Z, 0f,
            forward.X, forward.Y, forward.Z, 0f,
            0f, 0f, 0f, 1f));
    }

    /// <summary>The angle between two directions, 0 to 180.</summary>
    public static float Between(Vector3 from, Vector3 to) =>
        MathF.Acos(Math.Clamp(Vector3.Dot(from.Normalized(), to.Normalized()), -1f, 1f)) / ToRadians;

    /// <summary>Seen from above: the degrees by which one direction lies to the right of another, -180 to 180.</summary>
    public static float SignedBetween(Vector3 from, Vector3 to) =>
        MathF.Atan2(Vector3.Cross(from, to).Y, Vector3.Dot(from.Flat(), to.Flat())) / ToRadians;

    /// <summary>Moves a turn toward another by at most some degrees.</summary>
    public static Quaternion Toward(Quaternion from, Quaternion to, float maxDegrees)
    {
        var angle = 2f * MathF.Acos(Math.Clamp(MathF.Abs(Quaternion.Dot(from, to)), 0f, 1f)) / ToRadians;
        return angle <= maxDegrees ? to : Quaternion.Slerp(from, to, maxDegrees / angle);
    }

    public static Vector3 ToAngles(this Quaternion turn)
    {
        var forward = Vector3.Transform(Vector3.UnitZ, turn);
        var pitch = MathF.Asin(Math.Clamp(-forward.Y, -1f, 1f));
        var isUpright = MathF.Abs(forward.Y) < 0.9999f;
        var right = Vector3.Transform(Vector3.UnitX, turn);
        var up = Vector3.Transform(Vector3.UnitY, turn);
        var yaw = isUpright ? MathF.Atan2(forward.X, forward.Z) : MathF.Atan2(-right.Z, right.X);
        var roll = isUpright ? MathF.Atan2(right.Y, up.Y) : 0f;
        return new Vector3(Positive(pitch), Positive(yaw), Positive(roll));
    }

    private static float Positive(float radians)
    {
        var degrees = radians / ToRadians;
        return degrees < -0.0001f ? degrees + 360f : MathF.Max(degrees, 0f);
    }
}
