using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.DevTools;

namespace Velmoor.Game.Tests.Attacks;

/// <summary>An attacker on the hero's side that does nothing by itself: level 1, with an Attack of 100 and the stats that a test gives it.</summary>
internal sealed class Striker : GameActor
{
    public const int VictimHealth = 10_000;

    /// <param name="stats">Such as "Attack=5 LifeLeech=10".</param>
    public static Striker Enter(string stats = "")
    {
        var striker = new SceneObject("Striker").Add(new Striker { level = 1 });
        striker.CreateDummyCombatUnit();
        SetStats(striker, "Attack=100 " + stats);
        return striker;
    }

    /// <summary>A wolf of level 1 that can take many hits.</summary>
    public static Enemy AddVictim(float east = 0f, float north = 3f, string stats = "")
    {
        var wolf = Arena.AddFoe("Wolf", new Vector3(east, 0f, north));
        SetStats(wolf, $"MaxHealth={VictimHealth} Health={VictimHealth} {stats}");
        return wolf;
    }

    public static int DamageTo(GameActor victim) => VictimHealth - victim.GetCurrentHealth();

    public static void SetStats(GameActor actor, string stats)
    {
        foreach (var pair in stats.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(text => text.Split('=')))
            actor.GetStat(pair[0]).SetBaseValue(float.Parse(pair[1]));
    }

    /// <summary>Gives it a part of its own: an attack or a launcher.</summary>
    public T Arm<T>(T part) where T : Component, IOwnerSettable
    {
        Object.AddChild(typeof(T).Name, part).SetOwner(this);
        return part;
    }

    public AttackMessage? Hit(GameActor victim, string row = "Wolf_Bite") => Arm(new Attack { SourceKey = row }).AttackHit(this, victim, default);
}
