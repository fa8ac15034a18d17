/*
 * Checks the keys written on props in area files and visitor settings against the shipped tables
 * and templates. FindMistakes hands each sample object to Check, which searches it by prop type
 * through All and compares keys through Expect. A mistake is thrown as an exception that names the
 * file, so Check stops at the first one in a sample.
 */
using Velmoor.Engine.Assets;
using Velmoor.Game.Data;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Levels.Props.Tasks;
using Velmoor.Game.Levels.Props.Treasure;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Levels.Spawns;
using Velmoor.Game.Missions.Npcs;

namespace Velmoor.Game.Levels.Props;

/// <summary>Finds chests, tasks, camps and passages that name a row which no table has, and counters without their screen.</summary>
internal static class PropCheck
{
    [ContentCheck]
    private static IEnumerable<string> FindMistakes() =>
    [
        .. ContentCheck.TryEach(Assets.WithLabel("Area"), static area => Check($"areas/{area.Name}.json", area.Sample)),
        .. ContentCheck.TryEach(Visitors.All(), static visitor => Check($"settings/visitors.json, \"{visitor.Name}\"", visitor.Sample)),
    ];

    private static void Check(string file, SceneObject root)
    {
        // A chest with a VictoryChest above it is passed over, even when that parent is inactive.
        foreach (var chest in All<GetItemHandler>().Where(chest => chest.FindInParents<VictoryChest>(includeInactive: true) is null))
            Expect<GetItemsData>("SourceKey", chest.SourceKey);

        foreach (var errand in All<MapProp_RawItemTurnIn>())
        {
            // Text that parses as a whole number, such as "12", counts as an ID here and is not
            // compared with row keys.
            if (!int.TryParse(errand.RawItemKey, out _))
                Expect<RawItemData>("RawItemKey", errand.RawItemKey);
            Expect<GetItemsData>("RewardGetItemsDataKey", errand.RewardGetItemsDataKey);
        }

        foreach (var fight in All<MapProp_SpawnKillReward>())
        {
            Expect<EnemyGroupData>("EnemyGroupSourceKey", fight.EnemyGroupSourceKey);
            Expect<GetItemsData>("RewardGetItemsDataKey", fight.RewardGetItemsDataKey);
        }

        foreach (var camp in All<EnemySpawnPoint_ProjectBase>())
            Expect<EnemyGroupData>("EnemySpawnPoint_ProjectBase.EnemyGroupSourceKey", camp.EnemyGroupSourceKey);

        // Only an empty KEY is refused; two homes that share one are not compared.
        foreach (var home in All<EnemySpawnPoint_Elite>().Where(home => home.KEY.Length == 0))
            throw new InvalidDataException($"{file}, EnemySpawnPoint_Elite.KEY of {home.EnemyKey}: found \"\", expected a name for the time of its fall");

        foreach (var passage in All<AreaSwitchTrigger>())
            Expect<AreaData>("AreaSwitchTrigger.AreaKey", passage.AreaKey);

        foreach (var counter in All<MapProp_PopUpUI>().Where(counter => Template.Find(counter.UIName) is null))
            throw new InvalidDataException($"{file}, MapProp_PopUpUI.UIName: found \"{counter.UIName}\", expected the name of a template");

        // Inactive objects are searched too, so a prop that begins switched off is checked like
        // the others.
        List<T> All<T>() where T : class => root.FindAllInChildren<T>(includeInactive: true);

        // The row type's own name serves as the table name, in the lookup and in the message. Keys
        // must match exactly, including upper and lower case.
        void Expect<TRow>(string value, string key) where TRow : class, IGameData, new()
        {
            var table = typeof(TRow).Name;
            if (!ShippedTables.RowsOf<TRow>(table).Any(row => row.Key == key))
                throw new InvalidDataException($"{file}, {value}: found \"{key}\", expected a key of {table}");
        }
    }
}
