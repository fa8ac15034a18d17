using Velmoor.Game.Attacks;

namespace Velmoor.Game.Actors.Health;

/// <summary>Tells those who had a hand in a kill: the hero behind the weapon first, the victim last.</summary>
internal static class KillCredit
{
    public static void Give(GameActor victim, AttackMessage? message)
    {
        if (message?.attackData is not { CanProcSkills: true })
            return;

        var attacker = message.attacker.OrNull(); // a projectile may outlive whoever shot it
        if (attacker?.owner.OrNull() is { } owner)
        {
            owner.OnKillTarget.Invoke(message);
            if (victim.IsElite)
            {
                Log.Info($"ELITE KILLED! {victim.Object.Name} by {owner.Object.Name}");
                owner.OnEliteKilled.Invoke(message);
            }
        }

        attacker?.OnKillTarget.Invoke(message);
        victim.OnKilledEvent.Invoke(message);
    }
}
