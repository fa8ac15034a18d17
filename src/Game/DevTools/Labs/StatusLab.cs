/*
 * Keeps a grid of foes under one status each, so that all can be seen side by side. A single
 * coroutine opens the area, adds the hero and the foes, then renews health, statuses and some hero
 * buffs every second.
 */
using Velmoor.Game.Abilities.Tables;
using Velmoor.Game.Actors;

namespace Velmoor.Game.DevTools.Labs;

/// <summary>Nine foes with a status each, in rows of three from the top left, and a hero with his cards: <c>./play --scene statuses</c>.</summary>
internal sealed class StatusLab : Component
{
    private static readonly string[] HeroBuffs = ["Grudge", "Glint", "MomentumHands", "Express", "Barkskin", "MissedMeCrit"];

    protected override void OnStarted() => Start(KeepAfflicting());

    private static IEnumerator<Wait> KeepAfflicting()
    {
        Arena.Open("MillHill");
        var middle = Scene.Get<Velmoor.Game.Levels.Area>().Transform.Position;
        var hero = Arena.AddHero(at: middle - Vector3.UnitZ * 3f);
        // The first foe stands at (-3, 0, 6) from the middle, the fifth at (0, 0, 3), the ninth at
        // (3, 0, 0). ToList matters: a lazy query would add new foes on every pass of the loop.
        var victims = BuffTable.Statuses.Select((status, i) => (status, AddVictim(middle + new Vector3(i % 3 - 1f, 0f, 2f - i / 3) * 3f))).ToList();
        hero.AddAbility("HappyStomach", hero, hero);
        while (true)
        {
            foreach (var (status, foe) in victims)
            {
                // Healed each round, so the statuses do not wear the foes down.
                foe.SetHealthByRatio(100);
                foe.ApplyStatusEffect(status, hero, foe);
            }

            // The dice are thrown for each key, so about half the buffs are granted each second.
            foreach (var key in HeroBuffs.Where(_ => Dice.Value < 0.5f))
                hero.GrantBuff(key);
            yield return Wait.Seconds(1f);
        }
    }

    private static Enemy AddVictim(Vector3 at) => Arena.AddFoe("TrainingScarecrow", at);

    [Template("statuses", Labels = "Scene")]
    private static void Build(SceneObject root) => root.Add<StatusLab>();
}
