using Velmoor.Engine.Animation;
using Velmoor.Game.Actors.Movement;

namespace Velmoor.Game.Actors.Control;

/// <summary>Turns a running hero's chest toward his target. When that is too far round, all of him turns and he runs backwards.</summary>
internal sealed class UpperBodyTwist(HeroPlayer hero)
{
    private const float MaxYaw = 100.01f;

    /// <summary>Degrees to the right.</summary>
    public float Yaw { get; private set; }

    public void Look(Vector3 movement, Vector3 look)
    {
        var (way, aim) = (movement.Flat().Normalized(), look.Flat().Normalized());
        Clear();
        if (way == Vector3.Zero || aim == Vector3.Zero)
            return;

        var angle = Angle.SignedBetween(way, aim);
        var canTwist = MathF.Abs(angle) <= MaxYaw;
        Yaw = canTwist ? angle : 0f;
        hero.LookMovementDirection(canTwist ? way : aim, KivCharacterMotor.AtOnce);
        hero.SetDirectionalMovementAnimation(way, canTwist ? way : aim, movement.Length());
    }

    public void Clear() => Yaw = 0f;

    /// <summary>After the animation, which it adds to. Our bodies have one bone between hips and head.</summary>
    public void Apply()
    {
        if (Yaw != 0f)
            hero.animator.Get<Rig>().Turn("chest", Angle.AroundUp(Yaw));
    }
}
