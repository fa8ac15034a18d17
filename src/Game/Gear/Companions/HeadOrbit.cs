using Velmoor.Game.Actors;

namespace Velmoor.Game.Gear.Companions;

/// <summary>Flies a pet's body in circles around its hero's head. The pet itself still walks the ground, unseen.</summary>
public sealed class HeadOrbit : Component
{
    private const float Radius = 0.95f;
    private const float Height = 0.5f; // the flying clips add half a metre
    private const float DegreesPerSecond = 130f;

    public required Pet Pet { get; init; }

    protected override void OnLateFrameUpdate()
    {
        if (Pet.owner.OrNull() is not HeroBase hero)
            return;

        var heading = Angle.AroundUp(Time.Now * DegreesPerSecond);
        Transform.Position = hero.View.Transform.Position + Vector3.Transform(new Vector3(-Radius, Height, 0f), heading);
        if (Pet.Target.OrNull() is { } foe)
            Transform.LookAt(foe.Transform.Position with { Y = Transform.Position.Y });
        else
            Transform.Rotation = heading;
    }
}
