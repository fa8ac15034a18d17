using QV.CharacterActors;
using Velmoor.Game.Actors;

namespace Velmoor.Game.Attacks;

/// <summary>Drags whom the attack on its object hits up to the attacker: a tongue, a magnet, a draught.</summary>
public sealed class PullOnHit : Component
{
    private const float Seconds = 0.4f;
    private const float Gap = 0.5f; // metres that stay between the two

    protected override void OnCreated() => Get<Attack>().AttackHitEvents.Add(Pull);

    private static void Pull(AttackMessage hit)
    {
        if (hit.attacker.OrNull() is not CharacterActor puller || hit.defender is not CharacterActor { IsDead: false } caught)
            return;

        var distance = GameActorContainer.GetDistanceToTargetEdge(caught.Transform.Position, puller) - caught.Agent.Radius - Gap;
        if (distance <= 0f)
            return;

        var acceleration = 2f * distance / (Seconds * Seconds);
        var pull = new ExternalForce { PullPoint = puller.Transform.Position, Duration = Seconds, StartTime = Time.Now, Power = acceleration };
        caught.AddExternalNavmeshForce(pull);
    }
}
