using QV.Buffs;
using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Actors;
using Velmoor.Game.Actors.Grants;

namespace Velmoor.Game.Heroes;

/// <summary>Poison, ice and whatever else ails a leader goes on to the next one, or a change of leader would be a cure.</summary>
internal static class Ailments
{
    public static void PassOn(HeroPlayer leader, HeroPlayer next)
    {
        var passed = new List<(Buff Old, Buff New)>();
        foreach (var ailment in leader.ActiveBuffs.Where(static buff => buff.HasDuration && GameActor.IsStandardStatusKey(buff.BuffKey)))
        {
            for (var stack = StatusBuffs.StacksOf(ailment); stack > 0; stack--)
            {
                if (next.GrantBuff(ailment.BuffKey, ailment.SourceActor as GameActor, ailment.SourceAbilityKey) is { } buff)
                    passed.Add((ailment, buff));
            }
        }

        foreach (var (old, buff) in passed) // last, for a further stack may start the time of the others again
        {
            buff.SetRemainingDuration(old.RemainingDuration);
            if (old.RootBuffData is KivBuffData before && buff.RootBuffData is KivBuffData now)
                now.LastTickTime = before.LastTickTime; // or it would hurt at once
        }
    }
}
