using Velmoor.Engine.Drawing.Effects;
using Velmoor.Engine.Drawing.Models;
using Velmoor.Engine.Sound;
using Velmoor.Game.Actors;

namespace Velmoor.Game.Attacks.Deaths;

/// <summary>No corpse stays: a fallen foe reels for a moment, bursts into its parts and goes back to the pool.</summary>
public sealed class BurstingBody : DeathResponseBase
{
    private const float PushSpeed = 2.5f;

    public required Model Model { get; init; }

    /// <summary>How much of its death is seen before it bursts.</summary>
    public float Seconds { get; set; } = 0.4f;

    protected override void DoDeathAction(AttackMessage? attackInfo)
    {
        var here = Transform.Position;
        if (Object.ActiveInHierarchy)
            Start(Burst(push: (here - (attackInfo?.GetImpactPosition(here) ?? here)).Flat().Normalized() * PushSpeed));
    }

    private IEnumerator<Wait> Burst(Vector3 push)
    {
        yield return Wait.Seconds(Seconds);
        if (!CharacterActor.IsDead)
            yield break;

        Shards.Of(Model, push);
        PoolingSystem.PlayEffect(Template.Named("DeathPuffFX"), Transform.Position, seconds: 1f);
        Audio.Play("hits/Burst", Transform.Position);
        PoolingSystem.Instance.ReturnObjectToPool(Object, 0f, childOfPoolingSystem: false);
    }
}
