using Velmoor.Engine.Collisions;
using Velmoor.Engine.Drawing.Effects;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks.Hits;
using Velmoor.Game.Heroes;

namespace Velmoor.Game.Attacks;

/// <summary>A foe's breath or spray: the particles on its object hurt the hero when they touch them.</summary>
public sealed class AttackParticleSystem : Attack
{
    private float _lastAttackedTime = float.NegativeInfinity;

    /// <summary>Off, hits land at the hero's own position.</summary>
    public bool UseParticlePositionAsAttackPoint { get; set; } = true;

    /// <summary>Off, particles that arrive together make one hit.</summary>
    public bool HitEachEnteringParticle { get; set; } = true;

    private ParticleSystem Particles => field ??= Get<ParticleSystem>();

    protected override void OnCreated() => Particles.OnEntered += HitWith;

    /// <summary>The hero is built anew in every area, so the aim is renewed whenever its hurt box is gone.</summary>
    protected override void OnFrameUpdate()
    {
        if (Particles.Target is not { ActiveAndEnabled: true })
            Particles.Target = PartyManager.Instance?.LeaderHeroPlayer.OrNull()?.FindInChildren<HurtBox>()?.Find<Collider>();
    }

    private void HitWith(List<Particle> entered)
    {
        if (!Attacker.Exists() || Time.Now < _lastAttackedTime + (AttackData?.GetTickRate() ?? 0f))
            return;

        _lastAttackedTime = Time.Now;
        if (TargetQuery.TargetOf(Particles.Target!, Attacker.CampID) is not { } hero)
            return;

        var hits = HitEachEnteringParticle ? entered.Count : Math.Min(1, entered.Count);
        for (var i = 0; i < hits && !hero.IsDead; i++)
        {
            var point = UseParticlePositionAsAttackPoint ? Particles.ToWorld(entered[i].Position) : hero.Transform.Position;
            InitAttack();
            OnAttackHitEvent.Invoke();
            AttackHit(Attacker, hero, point);
        }
    }
}
