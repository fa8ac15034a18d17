/*
 * Sets up a hero to try core runes on. Starting opens the arena and the rune chest, gives a rune
 * for every core in the pool, equips one and places the stations. A repeating timer then refills
 * the spots whose foes are gone.
 */
using Velmoor.Game.Actors;
using Velmoor.Game.CoreRunes.Catalog;

namespace Velmoor.Game.DevTools.Labs;

/// <summary>
/// Core runes, switched on: <c>./play --scene runes</c>. The hero has runes, materials and gold, the three stations, and foes that
/// come back.
/// </summary>
internal sealed class RuneLab : Component
{
    private const float FoesReturnAfter = 4f;

    private static readonly string[] Stations = ["CoreRuneExtractor", "CoreRuneReforger", "CoreRuneMerger"];
    private static readonly Vector3[] Spots = [new(-1.8f, 0f, 0f), new(-2f, 0f, -2.4f), new(-4f, 0f, -1f), new(-4f, 0f, 1.5f)];

    /// <summary>
    /// One slot for each spot, null until its first foe arrives.
    /// </summary>
    private readonly Lease<Enemy>?[] _foes = new Lease<Enemy>?[Spots.Length];

    protected override void OnStarted()
    {
        Arena.Open("CombatLab");
        RuneChest.Open();
        var hero = Arena.AddHero(isUnlocked: true);
        foreach (var core in CoreRuneContentCatalog.CreatePool().CoreAffixes)
            RuneChest.Give(core.Key);
        // Comes after the hero is added, since equipping needs his character's ID.
        RuneChest.Give(CoreKeys.PhysicalBloodrush).SetToEquip(hero.CharacterData!.ID);
        // Spaced 5.5 apart along Z: at 5, -0.5 and -6.
        foreach (var (index, station) in Stations.Index())
            Template.Named(station).Instantiate(new Vector3(3.4f, 0f, 5f - index * 5.5f));
        // The first call has no delay, so the same method also brings the first foes.
        CallEvery(0f, FoesReturnAfter, BringFoesBack);
    }

    private void BringFoesBack()
    {
        for (var i = 0; i < Spots.Length; i++)
        {
            // A lease that still yields its foe keeps the spot taken; an empty one is refilled
            // within four seconds.
            if (_foes[i]?.TryGet(out _) == true)
                continue;

            var foe = Arena.AddFoe("OrcRecruit", Spots[i]);
            SkillBook.MakeTarget(foe, health: 30);
            _foes[i] = foe.Lease();
        }
    }

    [Template("runes", Labels = "Scene")]
    private static void Build(SceneObject root) => root.Add<RuneLab>();
}
