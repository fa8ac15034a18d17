using Velmoor.Engine.Drawing.Materials;
using Velmoor.Engine.Sound;
using Velmoor.Game.Actors;

namespace Velmoor.Game.Attacks.Responses;

/// <summary>
/// A blow is seen and heard on its victim, also with combat feel off: a heavy one lets it flash white, others let it glow.
/// Damage over time is quiet.
/// </summary>
public sealed class HurtResponse : Component
{
    private const float HeavyShare = 0.1f; // of the victim's health
    private const float GlowSeconds = 0.07f;

    private static readonly Color Glow = Color.Hex(0x423C38);

    private readonly Action _endGlow;

    public required CharacterActor Character { get; init; }

    /// <summary>
    /// It never flashes. Struck several times a second, a giant would hide its own wind-up and whoever stands before it, and nobody
    /// would find the hero.
    /// </summary>
    public bool OnlyGlows { get; set; }

    /// <summary>What its body sounds like: "hits/Wood", "hits/Metal", "hits/Slime".</summary>
    public string Sound { get; set; } = "hits/Soft";

    public HurtResponse() => _endGlow = EndGlow;

    protected override void OnCreated() => Character.OnDamageTaken.Add(Respond);

    protected override void OnDeactivated() => EndGlow();

    private void Respond(AttackMessage hit)
    {
        if (hit.damage < 1 || hit.UsesDamageOverTimeCombatMessage())
            return;

        if (!OnlyGlows && hit.damage >= HeavyShare * Character.GetMaxHealth())
            Character.View.PlayDamageFlash();
        else
            BeginGlow();
        Audio.Play(Sound, Transform.Position);
        if (hit.isCritical || hit.isCrushingBlow)
            Audio.Play("hits/Critical", Transform.Position);
    }

    private void BeginGlow()
    {
        Character.View.SetPropertyOfAll(MaterialProperty.EmissionColor, Glow);
        CallAfter(GlowSeconds, _endGlow);
    }

    private void EndGlow() => Character.View.RestorePropertyOfAll(MaterialProperty.EmissionColor);
}
