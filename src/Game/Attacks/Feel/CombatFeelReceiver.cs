using Velmoor.Game.Actors;

namespace Velmoor.Game.Attacks.Feel;

/// <summary>Lets one character's hits be felt: its body reacts, and the director is told.</summary>
public sealed class CombatFeelReceiver : Component
{
    private const string TemplateName = "CombatFeelReceiver";
    private const float ImpactSeconds = 0.26f;
    private const float KillSeconds = 0.36f;
    private const float DamageOverTimeSeconds = 0.16f;

    private bool _isKillReaction;

    public required BodyReaction Body { get; init; }

    /// <summary>The character above it.</summary>
    public CharacterActor BoundActor => field ??= FindInParents<CharacterActor>(includeInactive: true)
        ?? throw new InvalidOperationException($"{Object.Path} is below no character");

    protected override void OnCreated()
    {
        if (Object.Parent is null)
            return; // made by itself, it has nobody to feel for

        BoundActor.OnDamageTaken.Add(PlayDamage);
        BoundActor.OnShieldDamageTaken.Add(PlayShieldDamage);
        BoundActor.OnBlock.Add(PlayBlock);
        BoundActor.OnDeathEvent.Add(HandleDeath);
    }

    /// <summary>A character gets its receiver once, and keeps it through all its lives.</summary>
    public static CombatFeelReceiver EnsurePresent(CharacterActor actor)
    {
        if (actor.Object.FindChild(TemplateName) is not { } receiver)
        {
            receiver = Template.Named(TemplateName).Instantiate(actor.Object);
            receiver.Name = TemplateName;
        }

        return receiver.Get<CombatFeelReceiver>();
    }

    /// <summary>The damage event comes before health falls, so the old health tells.</summary>
    private bool IsKillingBlow(AttackMessage hit) =>
        BoundActor is not HeroPlayer and { IsDead: false, CombatUnit: not null }
        && !hit.UsesDamageOverTimeCombatMessage()
        && hit.damage >= BoundActor.GetCurrentHealth();

    private void PlayDamage(AttackMessage hit) => Play(hit, IsKillingBlow(hit));
    private void PlayShieldDamage(AttackMessage hit) => Play(hit, isKillingBlow: false);

    private void Play(AttackMessage hit, bool isKillingBlow)
    {
        var profile = CombatFeelImpactRules.Resolve(hit, BoundActor, isKillingBlow);
        if (profile.Tier == 0 || !ActiveAndEnabled)
            return;

        _isKillReaction = isKillingBlow;
        React(profile.BodyIntensity, isKillingBlow ? KillSeconds : profile.AllowGlobalFeedback ? ImpactSeconds : DamageOverTimeSeconds);
        CombatFeelDirector.Instance?.PlayImpact(hit, BoundActor, isKillingBlow);
    }

    private void PlayBlock(AttackMessage hit)
    {
        if (!CombatFeelSettings.Enabled || !ActiveAndEnabled)
            return;

        React(BoundActor is HeroPlayer ? 0.52f : 0.36f, ImpactSeconds);
        CombatFeelDirector.Instance?.PlayBlock(BoundActor);
    }

    private void React(float intensity, float seconds)
    {
        if (CombatFeelSettings.BodyFeedbackIntensity > 0f)
            Body.Play(BoundActor, intensity * CombatFeelSettings.BodyFeedbackIntensity, seconds);
    }

    private void HandleDeath(AttackMessage? hit)
    {
        if (!_isKillReaction)
            Body.Stop();
    }

    [Template(TemplateName)]
    private static void Build(SceneObject root) => root.Add(new CombatFeelReceiver { Body = root.Add<BodyReaction>() });
}
