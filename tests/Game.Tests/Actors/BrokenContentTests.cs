using Velmoor.Engine.Assets;
using Velmoor.Game.Actors;
using Velmoor.Game.Actors.Behaviours;
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.DevTools;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Levels.Spawns;
using Velmoor.Game.Tests.Data;
using static Velmoor.Game.Tests.Actors.EnemyTests;

namespace Velmoor.Game.Tests.Actors;

/// <summary>A mistake in content costs the one foe, piece or set that it is in, and is told in the log.</summary>
public sealed class BrokenContentTests : IDisposable
{
    [ThreadStatic] private static bool _isTemplateBroken; // other tests build every template

    private readonly GameHost _game = new();
    private readonly HeroPlayer _hero;

    public BrokenContentTests()
    {
        Arena.Open();
        _hero = Arena.AddHero("Aldren", isUnlocked: true);
    }

    public void Dispose()
    {
        _isTemplateBroken = false;
        _game.Dispose();
    }

    [Fact]
    public void A_foe_with_a_broken_script_stands_idle_and_can_be_killed()
    {
        var pooled = Arena.AddFoe("Wolf");
        pooled.Get<EnemyTreeBehavior>().Script = new TextAsset("Wolf", "tree(\"Root\")\n sequence\n  CombatRules(0, 0, 10)\n  HealthBelow(2)");
        pooled.ForceDestroy();
        _game.Expect("The foe Wolf stands idle: Wolf.txt line 4: HealthBelow needs one health ratio");

        var (broken, sound) = (Spawn(5f), Spawn(-5f));
        _game.RunUntil(() => sound.IsDead, withinSeconds: 15f);
        Assert.Equal(5f, broken.Transform.Position.X, 0.01f);

        _hero.WarpTo(Vector3.UnitX * 4f);
        _game.RunUntil(() => broken.IsDead, withinSeconds: 15f);

        static Enemy Spawn(float x)
        {
            var wolf = EnemySpawnPoint.DynamicSpawnEnemy("Wolf", 1, Vector3.UnitX * x)!;
            wolf.SetToAlert(invokeOthers: false);
            return wolf;
        }
    }

    [Theory]
    [InlineData("TestBrokenFoe", "The foe Wolf is left out: foes/Wolf.json is broken")]
    [InlineData("Foe_Nobody", null)]
    public void A_pack_comes_without_the_foe_whose_template_is_broken(string template, string? error)
    {
        Replace<CharacterData>("CharacterData", "\"Foe_Wolf\"", $"\"{template}\"");
        _isTemplateBroken = true;
        if (error is not null)
            _game.Expect(error);

        Assert.Equal(["Foe_Grubbin"], EnemyGroupData.GetSpawnDatas("Wolf(1);Grubbin(1)").Select(entry => entry.Enemy.Name));
    }

    [Fact]
    public void A_broken_piece_or_set_is_left_off_and_the_rest_of_the_refresh_happens()
    {
        Replace<EquipmentAffixData>("EquipmentAffixData", "\"Thunderclap\"", "\"NoSuchSkill\"");
        Replace<EquipmentSetAffixData>("EquipmentSetAffixData", "\"Set_Swarm\"", "\"NoSuchAbility\"");
        for (var refresh = 0; refresh < 3; refresh++)
            _game.Expect("Unique_BorrowedBell was left off: EquipmentAffixData 'BorrowedBell_2': missing or unavailable skill NoSuchSkill");
        for (var refresh = 0; refresh < 2; refresh++)
            _game.Expect("The bonus of the set 'Beekeeper' was left out");
        Hit(_hero, _hero.GetMaxHealth() / 2);
        var refreshes = 0;
        HeroPlayer.OnEquipmentRefreshed += () => refreshes++;

        Wardrobe.Wear("BorrowedBell", tier: 10);
        Wardrobe.Wear("BeeVeil");
        Wardrobe.Wear("BeeCoat");

        var worn = _hero.UniqueEquipments.Where(piece => piece != _hero.uniqueWeapon).Select(piece => piece.Object.Name);
        Assert.Equal(["Unique_BeeCoat", "Unique_BeeVeil"], worn.Order());
        Assert.Equal((0f, 0f), (_hero.OwnStat("SkillDamage"), _hero.OwnStat("PoisonDamage")));
        Assert.Equal(0.5f, _hero.GetHealthRatio(), 0.02f);
        Assert.True(refreshes >= 3);
    }

    private static void Replace<T>(string table, string cell, string broken) where T : class, IGameData
    {
        GameDataManager.Instance.Source = new OverShipped((table, Content.Text($"tables/{table}.json")!.Replace(cell, broken)));
        GameDataManager.Instance.LoadOptionalGameData<T>(table);
    }

    [Template("TestBrokenFoe")]
    private static void BuildBrokenFoe(SceneObject root)
    {
        if (_isTemplateBroken)
            throw new InvalidDataException("foes/Wolf.json is broken");
    }
}
