using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.Attacks.Deaths;
using Velmoor.Game.Data;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.EndlessDungeon;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Drops;
using Velmoor.Game.Items.Drops.Kinds;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Levels.Modes;
using Velmoor.Game.Levels.Props.Tasks;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Levels.Spawns;
using Velmoor.Game.Levels.Views;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Save;
using Velmoor.Game.Tests.EndlessDungeon;
using Velmoor.Game.Tests.Startup;
using static Velmoor.Game.Tests.Levels.Travel;

namespace Velmoor.Game.Tests.Levels;

/// <summary>What foes drop is the hero's, however he leaves in the frame after their fall.</summary>
public sealed class LootTests : IDisposable
{
    private const int GoldMission = 122;

    private readonly AccountFolder _folder = new();
    private readonly DirectoryInfo _copy = Directory.CreateTempSubdirectory("velmoor");

    public void Dispose()
    {
        _folder.Dispose();
        _copy.Delete(recursive: true);
    }

    [Theory]
    [InlineData("a pack", "walks over it")]
    [InlineData("a pack", "closes the window")]
    [InlineData("a pack", "goes on")]
    [InlineData("an elite", "is killed with the game")]
    [InlineData("an elite", "takes the map")]
    [InlineData("a ring's boss", "takes the map")]
    [InlineData("a ring's boss", "plays elsewhere")]
    [InlineData("a room's boss", "is killed with the game")]
    [InlineData("a room's boss", "falls")]
    [InlineData("a room's boss", "goes on")]
    [InlineData("an arena", "closes the window")]
    [InlineData("the 9th floor", "falls")]
    [InlineData("the 10th floor", "waits for the next")]
    public void What_has_fallen_is_won(string foes, string way)
    {
        var game = MissionScene.Play(GoldMission, _folder.Options with { FailsOnErrors = way != "plays elsewhere" }); // it stores nothing more then
        try
        {
            var pack = Find(game, foes);
            Assert.NotEmpty(pack);
            DropItem.ClearAllDropItems(); // the loose gold of the area
            DebugDropRate.SetDebugDropRateMultiplier(100f);
            var expected = Count();
            DeathResponse_ProjectBase.OnEnemyGoldDropped += Promise;
            pack.ForEach(static foe => foe.KillGameActor(new AttackMessage { attacker = Hero, defender = foe }));
            DeathResponse_ProjectBase.OnEnemyGoldDropped -= Promise;
            foreach (var drop in DropItem.GetDropItems())
            {
                if (drop is DropItem_RawItem { RawItemData: { } material } heap)
                    expected[material.Key] = expected.GetValueOrDefault(material.Key) + heap.Amount;
                else if (drop is DropItemCurrency_UpgradeMaterial scroll)
                    expected[$"{scroll.CurrencyType}"] = expected.GetValueOrDefault($"{scroll.CurrencyType}") + scroll.Amount;
            }

            game.Step();
            var found = Leave(ref game, way);
            Assert.Equal(Write(expected), Write(found));

            void Promise(Enemy foe, int gold)
            {
                expected["Gold"] += gold;
                expected["Mission"] += gold;
            }
        }
        finally
        {
            game.Dispose();
        }
    }

    [Theory]
    [InlineData("closes the window")]
    [InlineData("goes on in Normal")]
    public void What_was_left_counts_for_the_quest_that_asked_for_it(string way)
    {
        var game = MissionScene.Play(204, _folder.Options); // it wants materials of Nightmare
        try
        {
            DropItemManager.DropRawItem(Hero.Transform.Position, RawItemData.Find("MeadowWool")!, amount: 2).FallForHero();
            game.Step();
            var found = Leave(ref game, way);
            Assert.Equal((2, 2), (found["MeadowWool"], found["Mission"]));
        }
        finally
        {
            game.Dispose();
        }
    }

    private static List<Enemy> Find(GameHost game, string foes)
    {
        switch (foes)
        {
            case "a pack":
                game.GoTo("Capstead"); // nobody else is there whom the hero could beat
                return [.. Enumerable.Range(0, 3).Select(static _ => EnemySpawnPoint.DynamicSpawnEnemy("OrcKettler", 30, Hero.Transform.Position)!)];
            case "an elite":
                game.GoTo("Furnaces");
                game.StandAt(Place("chef's pass").Transform.Position, seconds: 0f);
                game.RunUntil(() => game.Get<EnemySpawnPoint_Elite>().SpawnedEnemy is not null);
                return [game.Get<EnemySpawnPoint_Elite>().SpawnedEnemy!];
            case "a ring's boss":
                game.GoTo("Capstead");
                var ring = Place("the great cauldron").FindInChildren<MapProp_SpawnKillReward>()!;
                ring.RewardGetItemsDataKey = "Single_Gems_15"; // its own is scrolls, as foes drop them
                game.StandAt(ring.Transform.Position);
                return [.. ring.Enemies];
            case "a room's boss":
                game.GoTo("Cave_BossRoom");
                return [game.Get<GameMode_TimedBoss>().ClonedBoss!];
            case "an arena":
                game.GoTo("PanArena");
                game.RunUntil(() => game.Get<GameMode_ClearWaves>().SpawnedEnemies.Count > 0);
                return [.. game.Get<GameMode_ClearWaves>().SpawnedEnemies];
            default:
                game.GoTo(EndlessDungeonFeature.AreaKey);
                EndlessDungeonFeature.AdvanceRunLevel(foes == "the 9th floor" ? 9 : 10);
                game.RunUntil(() => EndlessDungeonFeature.GetActiveEnemyCount() > 0);
                return [.. GameMode_EndlessDungeon.Instance!.SpawnedEnemies];
        }
    }

    private SortedDictionary<string, long> Leave(ref GameHost game, string way)
    {
        switch (way)
        {
            case "walks over it":
                game.Run(1f);
                while (DropItem.GetDropItems().FirstOrDefault(static drop => drop is not DropItem_Potion) is { } drop)
                    game.StandAt(drop.Transform.Position, seconds: 0.5f);
                break;
            case "closes the window":
                game.Dispose();
                game = MissionScene.Play(GoldMission, _folder.Options);
                break;
            case "is killed with the game":
                KilledGames.Copy(_folder.Options.DataFolder!, _copy);
                game.Dispose();
                game = MissionScene.Play(GoldMission, new GameOptions { DataFolder = _copy.FullName });
                break;
            case "plays elsewhere":
                SortedDictionary<string, long> found = [];
                Devices.PlayOnAnother(() =>
                {
                    using var other = Starting.Playing(_folder.Options);
                    other.Run(1f);
                    found = Count();
                });
                return found;
            case "takes the map":
                Level.TeleportToWaystone(AreaData.Find("Area0"));
                break;
            case "goes on in Normal":
                Level.TeleportToWaystone(AreaData.Find("Area0"), tier: 0);
                break;
            case "waits for the next":
                game.RunUntil(static () => EndlessDungeonFeature.GetActiveEnemyCount() > 0); // who would soon pay too
                return Count();
            case "goes on":
                Level.BuildArea(AreaData.Find("MillHill"));
                break;
            case "falls":
                Hero.KillGameActor(new AttackMessage { attacker = Hero, defender = Hero });
                if (EndlessDungeonFeature.IsInEndlessDungeon)
                {
                    game.GoBackUp();
                    break;
                }

                game.RunUntil(() => Scene.Find<GameOverView>() is not null);
                game.Get<GameOverView>().Respawn();
                break;
        }

        game.Run(3f);
        game.Arrive();
        return Count();
    }

    /// <summary>All that a fall may bring, and the mission that counts it.</summary>
    private static SortedDictionary<string, long> Count()
    {
        var found = new SortedDictionary<string, long> { ["Gold"] = Wallet.Amount(CurrencyType.Gold), ["Mission"] = MainMissionSaveData.GetSave()!.CurrentValue };
        foreach (var scroll in Enum.GetValues<CurrencyType>().Where(CurrencyItem.IsUpgradeMaterialCurrencyType))
            found[$"{scroll}"] = Wallet.Amount(scroll);
        foreach (var material in SaveHandler.GetAll<RawItemSaveData>())
            found[GameDataManager.Instance.GetGameDataWithID<RawItemData>(material.ID)!.Key] = material.amount;
        return found;
    }

    private static string Write(SortedDictionary<string, long> owned) =>
        string.Join('\n', owned.Where(static entry => entry.Value > 0).Select(static entry => $"{entry.Key} {entry.Value}"));
}
