/*
 * Casts one skill over and over at fresh foes, with a scene template for each skill row. Build
 * adds a bootstrap that brings a hero with a fitting weapon, then the lab itself. Each round puts
 * the hero in place, replaces the foes and readies the skill. An available skill is taught to the
 * hero; any other is lent to him, or to the first foe if its key marks it as a foe's.
 */
using Velmoor.Game.Actors;
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.DevTools.CombatTest;
using Velmoor.Game.Gear;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Rows;

namespace Velmoor.Game.DevTools.Labs;

/// <summary>A skill at work: <c>./play --scene skill:Stomp</c>. A hero with a fitting weapon casts it at foes that come back.</summary>
internal sealed class SkillLab : Component
{
    /// <summary>
    /// Leaves the bootstrap time to bring in the hero, since a round relies on the party having a
    /// leader with a weapon.
    /// </summary>
    private const float BeginsAfter = 0.5f;
    private const float AgainAfter = 3.5f;

    private static readonly Vector3[] Spots = [new(-1.6f, 0f, 0f), new(-1.6f, 0f, 2.6f), new(-2.6f, 0f, -2.4f), new(-5.5f, 0f, 0.2f)];

    private readonly Enemy?[] _foes = new Enemy?[Spots.Length];
    /// <summary>
    /// Holds a lent skill only; a taught one is not tracked here.
    /// </summary>
    private SkillControllerBase? _skill;

    public required SkillData Row { get; init; }

    private bool IsOfFoes => Row.Key.StartsWith("Foe", StringComparison.Ordinal);

    protected override void OnStarted() => CallEvery(BeginsAfter, AgainAfter, BeginRound);

    private void BeginRound()
    {
        var hero = PartyManager.Instance!.LeaderHeroPlayer!;
        var isRanged = hero.uniqueWeapon!.Kind is EquipmentType.Bow or EquipmentType.Staff && Row.Key != "NettlePatch";
        // Ranged skills and the named ones start 3.5 along X, about 5.1 from the nearest foe
        // instead of 1.6. NettlePatch is cast from close by even with a ranged weapon.
        hero.WarpTo(Vector3.UnitX * (isRanged || Row.Key is "Gatecrash" or "BladeTempest" or "FoeShot" ? 3.5f : 0f));
        hero.SetHealthByRatio(50);
        for (var i = 0; i < Spots.Length; i++)
        {
            // Last round's foes go first, living or not, so the four spots do not fill up with
            // survivors.
            _foes[i]?.ForceDestroy();
            var foe = _foes[i] = Arena.AddFoe("OrcRecruit", Spots[i]);
            SkillBook.MakeTarget(foe);
            // For LastPage the first foe starts at 5 percent health and the others at full.
            foe.SetHealthByRatio(Row.Key == "LastPage" && i == 0 ? 5 : 100);
        }

        // The skill lent last round has to go, or a new one would pile up beside it every round.
        _skill.OrNull()?.Object.Destroy();
        if (Row.Available)
        {
            // Clears the cooldown, so the skill is ready however long its own cooldown lasts.
            SkillBook.Teach(hero, Row).RestoreCooldownState(0f);
            return;
        }

        // Set before lending, so that a foe who casts already has the hero as his target.
        _foes[0]!.SetTarget(hero);
        _skill = SkillBook.Lend(IsOfFoes ? _foes[0]! : hero, Row);
        CallAfter(0.05f, _skill.InitSkill);
    }

    private static void Build(SceneObject root, SkillData row)
    {
        var weapon = row.GetRequiredEquipmentType();
        var hasStaff = weapon == EquipmentType.Staff || row.Key == "GearShot"; // beside a sword that one would hit before it is seen
        root.Add(new CharacterCombatTestBootstrap
        {
            Area = "CombatLab",
            HeroId = ShippedTables.RowsOf<CharacterData>("CharacterData").First(hero => hero.Key == Wardrobe.HeroFor(weapon)).ID,
            StarterSkillId = 0,
            SeedMore = hasStaff ? () => Wardrobe.Wear("HazelStaff") : null,
            SpawnEnemyOnStart = false,
        });
        root.Add(new SkillLab { Row = row });
    }

    [TemplateFamily]
    private static IEnumerable<Template> All() =>
        ShippedTables.RowsOf<SkillData>("SkillData").Select(row => new Template("skill:" + row.Key, root => Build(root, row)));
}
