using QV.CharacterActors;
using Velmoor.Game.Attacks;

namespace Velmoor.Game.Actors.Movement;

/// <summary>The push of a hit. Its strength only decides whether there is one: all pushes are alike.</summary>
internal static class Knockback
{
    private const float Seconds = 0.25f;
    private const float Power = 10f;
    private const float PullPointMetres = 10f; // behind the one who is hit

    public static ExternalForce? Of(AttackMessage hit, CharacterActor defender)
    {
        if (!hit.attacker.Exists() || defender.CharacterData is not { CanKnockback: true, KnockBackResistance: < 100 })
            return null;

        var strength = (hit.attacker.OwnStat("KnockBack") / 1000f + (hit.attackData?.Knockback ?? 0) / 10f)
            * (hit.attacker.OwnStat("KnockBackBonus") / 100f + 1f);
        if (strength <= 0f)
            return null;

        var position = defender.Transform.Position;
        var pullPoint = position - (hit.attackPoint - position).Flat().Normalized() * PullPointMetres;
        return new ExternalForce { PullPoint = pullPoint, Duration = Seconds, StartTime = Time.Now, Power = Power };
    }
}
