using Velmoor.Engine.Pathfinding;
using Velmoor.Game.Abilities;
using Velmoor.Game.Actors;
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Attacks;
using Velmoor.Game.Data;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Levels;
using Velmoor.Game.Save;
using Velmoor.Game.Ui;

namespace Velmoor.Game.DevTools;

/// <summary>The one way for tests, test scenes and measurements to get ground, managers, a real hero and real foes.</summary>
/// <example>
/// <code>
/// using var game = new GameHost();
/// Arena.Open();
/// var hero = Arena.AddHero();
/// var wolf = Arena.AddFoe("Wolf", new Vector3(0f, 0f, 3f));
/// </code>
/// </example>
public static class Arena
{
    /// <summary>Metres from the middle to the edge of the bare ground.</summary>
    public const float Reach = 60f;

    /// <summary>Loads the tables, starts an account in memory unless there is one, and adds the managers of a fight, the UI and the camera.</summary>
    /// <param name="area">The template of an area. Left out, the ground is flat, bare and unseen.</param>
    /// <returns>The ground.</returns>
    public static SceneObject Open(string? area = null)
    {
        var managers = new SceneObject("Managers");
        if (!GameDataManager.IsInitialized)
        {
            var tables = managers.Add<GameDataManager>();
            tables.Initialize();
            tables.LoadAll();
        }

        if (!SaveHandler.IsInitialized)
            SaveHandler.InitializeInMemory();

        if (!UIController.IsInitialized) // it outlasts scenes
            Template.Named("GameUi").Instantiate();
        Template.Named("GameCamera").Instantiate();
        Template.Named("BuffVisualPool").Instantiate(managers);
        managers.Add<AttackManager>();
        managers.Add<AbilityManager>().Init();
        managers.Add<PartyManager>();
        return area is null ? AddBareGround() : Template.Named(area).Instantiate();
    }

    /// <summary>Skills wait for an area that is ready. With this, the hero's fall also ends the game.</summary>
    public static void LetSkillsCast()
    {
        var levels = new SceneObject("Levels");
        var manager = levels.Add(new LevelManager { LevelContainer = levels });
        manager.Initialize();
        manager.BecomeReady();
    }

    /// <summary>Makes a hero the leader, as the game does: he wears what the account says and follows the stick.</summary>
    /// <param name="isUnlocked">Gives him his record and with it his first weapon, with which he attacks whoever comes near.</param>
    public static HeroPlayer AddHero(string key = "Pim", Vector3 at = default, bool isUnlocked = false)
    {
        var (id, party) = (RowOf(key).ID, PartyManager.Instance!);
        if (isUnlocked && HeroSaveData.Find(id) is null)
            HeroSaveData.UnlockHero(id);
        party.ChangeHero(id);
        party.WarpPartyToPosition(at);
        return party.LeaderHeroPlayer!;
    }

    /// <summary>Takes a foe from the pool and turns it toward the middle. "TrainingScarecrow" is the dummy.</summary>
    public static Enemy AddFoe(string key = "Wolf", Vector3 at = default, int level = 1)
    {
        var foe = GameActorContainer.SpawnEnemy(RowOf(key).ID, level, at, 0f, 0f, parent: null);
        foe.Transform.Rotation = Quaternion.Identity;
        foe.LookMovementDirection(-at, 1f);
        return foe;
    }

    /// <summary>For the template of a test scene: sets it up once it is in play, where it can open the arena.</summary>
    public static void Stage(SceneObject root, Action setUp) => root.Add(new SetUp(setUp));

    private static CharacterData RowOf(string key) =>
        GameDataManager.Instance.GetGameDataWithKey<CharacterData>(key)
        ?? throw new ArgumentException($"No character has the key \"{key}\"", nameof(key));

    private static SceneObject AddBareGround() => new SceneObject("Ground")
        .Add(new NavSurface { Ground = [[new(-Reach, -Reach), new(Reach, -Reach), new(Reach, Reach), new(-Reach, Reach)]] }).Object;

    private sealed class SetUp(Action setUp) : Component
    {
        protected override void OnCreated() => setUp();
    }
}
