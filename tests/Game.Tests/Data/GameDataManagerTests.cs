/*
 * Checks how GameDataManager loads tables, finds their rows and behaves when a load fails. Most
 * tests make their own store and give it a small Source of named JSON texts, so they don't depend
 * on the shipped tables; the others read those tables, wholly or in part. A table belongs to its
 * row type, not to the name it was loaded from, which is why a second name can replace or fail to
 * replace the first. Loading must come before any lookup.
 */
using System.Text.Json;
using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Attacks.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Shop.Rows;

namespace Velmoor.Game.Tests.Data;

public class GameDataManagerTests
{
    [Fact]
    public void Rows_are_found_by_exact_key_and_ID_and_the_first_one_wins()
    {
        // The rows hold a null, a repeated ID, a repeated key, a column name with blanks around it
        // and a number written as text. The null is dropped and the repeats stay in the full list,
        // but a lookup gives the first: key "a" costs 5 and ID 1 is "a".
        using var game = new GameHost();
        var store = new GameDataManager
        {
            Source = new Texts(("GateData", """[{"ID":1,"Key":"a","UnlockCost":5}, null, {"ID":1," Key ":"b","UnlockCost":"7"}, {"ID":3,"Key":"a"}]""")),
        };

        // The message is announced first, as asking for a table before it is loaded logs it and
        // returns null.
        game.Expect("GateData can't be found, use LoadGameData first");
        Assert.Null(store.GetGameDataWithKey<GateData>("a"));
        Assert.Null(store.GetAllGameData<GateData>());

        store.LoadGameData<GateData>("GateData");
        Assert.Equal(5, store.GetGameDataWithKey<GateData>("a")!.UnlockCost);
        Assert.Equal("a", store.GetGameDataWithID<GateData>(1)!.Key);
        Assert.Equal(7, store.GetGameDataWithKey<GateData>("b")!.UnlockCost);
        Assert.Null(store.GetGameDataWithKey<GateData>("A"));
        Assert.Null(store.GetGameDataWithID<GateData>(2));
        Assert.Equal([1, 1, 3], store.GetAllGameData<GateData>()!.Select(row => row.ID));
    }

    [Fact]
    public void A_load_that_fails_keeps_the_table()
    {
        using var game = new GameHost();
        var store = new GameDataManager { Source = new Texts(("GateData", """[{"ID":1,"Key":"a"}]"""), ("Broken", """{"ID":1}"""), ("Null", "null")) };
        var first = store.LoadGameData<GateData>("GateData");

        // Without force, the name "Broken" doesn't matter, because GateData already has its table.
        // The forced loads do read their text and throw, and so does the optional load whose check
        // rejects the rows. After all of them the first table must be the very same object.
        Assert.Same(first, store.LoadGameData<GateData>("Broken")); // loaded already, so not even looked at
        Assert.Throws<JsonException>(() => store.LoadGameData<GateData>("Broken", force: true));
        Assert.Throws<JsonException>(() => store.LoadGameData<GateData>("Null", force: true));
        Assert.Throws<ArgumentException>(() => store.LoadOptionalGameData<GateData>("GateData", _ => throw new ArgumentException("wrong rows")));
        game.Expect("Can't find NewGameData TXT export for Missing in Resources.");
        Assert.Throws<InvalidOperationException>(() => store.LoadGameData<GateData>("Missing", force: true));
        Assert.Same(first, store.GetAllGameData<GateData>());

        // A missing optional table is no failure: it replaces the loaded rows with none.
        Assert.Empty(store.LoadOptionalGameData<GateData>("Missing"));
        Assert.Empty(store.GetAllGameData<GateData>()!);
    }

    [Fact]
    public void Buffs_may_be_missing_and_an_old_column_name_may_have_blanks()
    {
        using var game = new GameHost();
        var store = new GameDataManager { Source = new Texts(("IAPData", """[{"ID":1,"Key":"a","ProductType ":"Free"}]""")) };

        // BuffData has no text here and loads as an empty table. The old column "ProductType ",
        // blank included, fills StoreProductType.
        Assert.Empty(store.LoadGameData<KivBuffData>("BuffData"));
        Assert.Equal("Free", store.LoadGameData<IAPData>("IAPData")[0].StoreProductType);
    }

    [Fact]
    public void The_rules_of_buffs_follow_the_table_of_abilities()
    {
        using var game = new GameHost();
        // No buff table is loaded. The rule comes from an ability that ends its buff on a kill, so
        // replacing the abilities must also drop the rule for Glow.
        var store = new GameDataManager { Source = new Texts(("Old", RuleOf("Glow")), ("New", RuleOf("Gloom"))) };
        store.LoadGameData<KivAbilityData>("Old");
        Assert.NotNull(store.FindBuffLifetimeRule("Glow"));

        store.LoadGameData<KivAbilityData>("New", force: true);
        Assert.Null(store.FindBuffLifetimeRule("Glow"));
        Assert.NotNull(store.FindBuffLifetimeRule("Gloom"));

        static string RuleOf(string buff) => $$"""[{"ID":1,"Key":"a","Triggers":"OnKill","Conditions":"WhileBuffActive({{buff}})","Effects":"EndBuff"}]""";
    }

    [Fact]
    public void A_table_that_the_start_leaves_out_is_found()
    {
        using var game = new GameHost();
        var store = new GameDataManager();
        store.LoadGameData<GateData>("GateData");
        // Intersect narrows the answer to two names, so a new table elsewhere doesn't break the
        // test. AreaData is reported because only GateData is loaded.
        Assert.Equal(["AreaData"], store.FindUnloadedTables().Intersect(["AreaData", "GateData"]));
        store.LoadAll();
        Assert.Empty(store.FindUnloadedTables());
    }

    [Fact]
    public void Abilities_without_their_buffs_load_only_by_themselves()
    {
        using var game = new GameHost();
        // The shipped tables are used except for BuffData, which is emptied, so the abilities
        // refer to buffs that don't exist.
        var store = new GameDataManager { Source = new OverShipped(("BuffData", "[]")) };
        store.LoadGameData<AttackData>("AttackData");

        // The combined load fails and must not leave the abilities behind. Loading them alone goes
        // through with the same empty buff table.
        Assert.Throws<InvalidOperationException>(store.LoadCombatDefinitions);
        Assert.Null(store.GetAllGameData<KivAbilityData>());

        store.LoadCombatAbilities();
        Assert.NotEmpty(store.GetAllGameData<KivAbilityData>()!);
    }

    [Fact]
    public void Lookups_allocate_nothing()
    {
        using var game = new GameHost();
        var store = new GameDataManager();
        store.LoadGameData<AreaData>("AreaData");
        // One round before measuring keeps one-time costs, such as compiling the methods, out of
        // the count.
        LookUp();

        // The counter covers this thread alone, so work on other threads can't disturb it. Even
        // one object or copied list in a hundred rounds would make the numbers differ.
        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < 100; i++)
            LookUp();
        Assert.Equal(before, GC.GetAllocatedBytesForCurrentThread());

        // As a local function that is only called directly, this captures the store without
        // allocating a closure, which would spoil the count.
        void LookUp()
        {
            store.GetGameDataWithKey<AreaData>("Area0");
            store.GetGameDataWithID<AreaData>(0);
            store.GetAllGameData<AreaData>();
        }
    }
}
