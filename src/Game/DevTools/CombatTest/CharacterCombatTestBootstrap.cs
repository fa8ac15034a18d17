using Velmoor.Engine.Pathfinding;
using Velmoor.Game.Actors;
using Velmoor.Game.DevTools.Buttons;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Save;
using Velmoor.Game.Startup.Records;

namespace Velmoor.Game.DevTools.CombatTest;

/// <summary>
/// Sets a hero with a loadout against foes that drop nothing, in the <see cref="Arena"/> and without the game's start-up:
/// <c>./play --scene combat</c>. The scenes <c>fight:KEY</c> and <c>skill:KEY</c> stand on it.
/// </summary>
public sealed class CharacterCombatTestBootstrap : Component
{
    private const int BigBootsId = 102;
    private const float GroundReach = 4f;

    /// <summary>The template of the ground; null is a bare plain.</summary>
    public string? Area { get; set; }

    public int HeroId { get; set; }

    /// <summary>Cast beside Big Boots when the loadout has no skills.</summary>
    public int StarterSkillId { get; set; } = 200;

    public TestLoadout Loadout { get; set; } = new();

    /// <summary>Writes what a loadout can't say, such as the hero's level and upgrades, before he is built.</summary>
    public Action? SeedMore { get; init; }

    public Vector3 HeroSpawnPosition { get; set; }

    /// <summary>Holds foes that were placed by hand. It is inactive until they are prepared.</summary>
    public SceneObject? EnemyContainer { get; set; }

    public int EnemyLevel { get; set; }
    public bool InitializeEnemiesFromContainer { get; set; } = true;
    public bool AlertInitializedEnemies { get; set; } = true;
    public bool DisableDropsOnInitializedEnemies { get; set; } = true;

    /// <summary>Spawned when the container gave none.</summary>
    public Template? EnemyTemplate { get; set; }

    public bool SpawnEnemyOnStart { get; set; } = true;
    public Vector3 EnemySpawnPosition { get; set; } = new(0f, 0f, 6f);

    protected override void OnCreated()
    {
        Arena.Open(Area);
        Arena.LetSkillsCast();
    }

    protected override void OnStarted()
    {
        if (SaveHandler.UserGuid.Length == 0)
        {
            SeedMinimalSaveData();
        }
        else
        {
            AccountSessionManager.SuspendWrites();
            Log.Warning("CharacterCombatTestBootstrap: a real account is open, so it gets no test hero and no loadout, "
                + "and nothing more is stored in it until the next start.");
        }

        PartyManager.Instance!.Initialize();
        PartyManager.Instance.WarpPartyToPosition(HeroSpawnPosition);
        if (InitializeEnemiesInContainer() == 0 && SpawnEnemyOnStart)
            SpawnEnemy();
    }

    [Button("Another foe")]
    public void SpawnEnemy()
    {
        if (EnemyTemplate is null)
        {
            Log.Warning("CharacterCombatTestBootstrap: no enemy template is assigned.");
            return;
        }

        var enemy = EnemyTemplate.Instantiate(EnemySpawnPosition, parent: Object).Get<Enemy>();
        enemy.Object.Name = EnemyTemplate.Name + "_TestEnemy";
        Prepare(enemy, dropsNothing: true, isAlert: true);
    }

    private void SeedMinimalSaveData()
    {
        if (PlayerSaveData.GetPlayerSaveData() is null)
            SaveHandler.Set(PlayerSaveData.NewSave());

        var hero = HeroSaveData.UnlockHero(HeroId);
        var party = PartySaveData.GetPartySaveData();
        (party.currentAct, party.currentTier, party.HeroHealth) = (0, 0, 100);
        party.ChangeHero(HeroId);
        Loadout.ApplyConfiguredEquipmentLoadout(HeroId);
        Loadout.ApplyConfiguredSkillLoadout(HeroId);
        SeedMore?.Invoke();
        if (hero.EquippedSkills.Count == 0 && StarterSkillId > 0)
            HeroSaveData.EquipStarterSkills(HeroId, [StarterSkillId, BigBootsId]);
    }

    private int InitializeEnemiesInContainer()
    {
        if (!InitializeEnemiesFromContainer || (EnemyContainer ??= Object.FindChild("EnemyContainer")) is not { } container)
            return 0;

        container.Active = true;
        var enemies = container.FindAllInChildren<Enemy>(includeInactive: true);
        foreach (var enemy in enemies)
        {
            enemy.Object.Active = true;
            Prepare(enemy, DisableDropsOnInitializedEnemies, AlertInitializedEnemies);
        }

        return enemies.Count;
    }

    private void Prepare(Enemy enemy, bool dropsNothing, bool isAlert)
    {
        enemy.Initialize(EnemyLevel);
        enemy.SetDropGold(!dropsNothing);
        enemy.SetDropItems(!dropsNothing);
        var place = Navigation.Sample(enemy.Transform.Position, GroundReach, out var ground) ? ground.Position : enemy.Transform.Position;
        enemy.WarpTo(place);
        enemy.SetSpawnOrigin(place);
        if (isAlert)
            enemy.SetToAlert(invokeOthers: false);
    }

    [Template("combat", Labels = "Scene")]
    private static void Build(SceneObject root)
    {
        root.AddChild("EnemyContainer").Active = false;
        root.Add(new CharacterCombatTestBootstrap { Area = "CombatLab", EnemyTemplate = Template.Named("Foe_Wolf") });
        root.Add<Buttons>();
    }

    /// <summary>Comes after the bootstrap, so that the foe is there.</summary>
    [HookOrder(1)]
    private sealed class Buttons : Component
    {
        protected override void OnStarted() => ButtonPanel.Show(Object);
    }
}
