/*
 * Lets a test compare what the running game shows of the camp contest with what the database
 * holds. Kill earns gold through a real death in the scene, while the two stored reads ask the
 * repository directly under the current season and user. A game must be running first, since Camp
 * takes the feature's instance as present.
 */
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.Attacks.Deaths;
using Velmoor.Game.CampCombat;
using Velmoor.Game.CampCombat.Records;
using Velmoor.Game.DevTools;
using Velmoor.Game.Save;
using Velmoor.Game.Tests.Levels;

namespace Velmoor.Game.Tests.CampCombat;

/// <summary>The contest of the running game, and what the database holds of it.</summary>
internal static class Contest
{
    /// <summary>A Monday after the rewards have begun.</summary>
    public static readonly DateTime Monday = new(2026, 11, 2, 0, 0, 0, DateTimeKind.Utc);

    public static CampCombatFeature Camp => CampCombatFeature.Instance!;

    /// <returns>The gold that the foe has dropped.</returns>
    public static long Kill(string foe)
    {
        var (hero, gold) = (Travel.Hero, 0);
        var enemy = Arena.AddFoe(foe, hero.Transform.Position + Vector3.UnitZ * 20f);
        // Count listens only during this kill and assigns instead of adding, so the last drop
        // reported is returned.
        DeathResponse_ProjectBase.OnEnemyGoldDropped += Count;
        enemy.KillGameActor(new AttackMessage { attacker = hero, defender = enemy });
        DeathResponse_ProjectBase.OnEnemyGoldDropped -= Count;
        Assert.True(gold > 0);
        return gold;

        void Count(Enemy _, int dropped) => gold = dropped;
    }

    public static CampCombatMember? StoredMember(this GameHost game) =>
        game.Await(Camp.Repository.GetMemberAsync(Camp.SeasonKey, SaveHandler.UserGuid));

    public static CampCombatTotals StoredTotals(this GameHost game) => game.Await(Camp.Repository.GetTotalsAsync(Camp.SeasonKey));
}
