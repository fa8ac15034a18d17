using Velmoor.Engine.Sound;
using Velmoor.Game.Actors;

namespace Velmoor.Game.Attacks.Responses;

/// <summary>A blow is seen and heard on its victim, also with combat feel off. Damage over time is quiet.</summary>
public sealed class HurtResponse : Component
{
    public required CharacterActor Character { get; init; }

    /// <summary>What its body sounds like: "hits/Wood", "hits/Metal", "hits/Slime".</summary>
    public string Sound { get; set; } = "hits/Soft";

    protected override void OnCreated() => Character.OnDamageTaken.Add(Respond);

    private void Respond(AttackMessage hit)
    {
        if (hit.damage < 1 || hit.UsesDamageOverTimeCombatMessage())
            return;

        Character.View.PlayDamageFlash();
        Audio.Play(Sound, Transform.Position);
        if (hit.isCritical || hit.isCrushingBlow)
            Audio.Play("hits/Critical", Transform.Position);
    }
}
