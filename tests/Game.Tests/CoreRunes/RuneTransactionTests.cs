/*
 * Checks that orders on the rune account happen whole or not at all, whether a listener throws
 * midway or the game is killed. Place carries out an order by name, and Account writes down gold,
 * materials, the worn key and all runes as text, so that two moments can be compared. Open
 * prepares a game with three runes of one core, the first worn by Pim. The rest covers merge
 * draws, refusals, repairing who wears what after a load, and the feature switch.
 */
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.CoreRunes;
using Velmoor.Game.CoreRunes.Catalog;
using Velmoor.Game.CoreRunes.Records;
using Velmoor.Game.CoreRunes.Rolls;
using Velmoor.Game.CoreRunes.Transactions;
using Velmoor.Game.Data;
using Velmoor.Game.DevTools;
using Velmoor.Game.Gear;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Save;

namespace Velmoor.Game.Tests.CoreRunes;

public sealed class RuneTransactionTests
{
    private static CoreRuneTransactionService Runes => CoreRuneTransactionService.Default;

    /// <summary>
    /// A gain is written without a plus: CoreMemory18 means 18 more. The changes are sorted by text
    /// before they are compared.
    /// </summary>
    [Theory]
    [InlineData("craft", -150_000, 3, "CoreEmbryo-3 FamilyCoreEmbryo_Fire-1")]
    [InlineData("merge", 0, -2, "RekindlingCatalyst-1")]
    [InlineData("reroll", -10_000, 0, "RuneDust-30")]
    [InlineData("reroll all", -40_000, 0, "LockStone-1 RuneDust-100")]
    [InlineData("salvage", 30_000, -3, "CoreMemory18 RuneDust120")]
    [InlineData("exchange", 0, 0, "CoreMemory-180 FamilyCoreEmbryo_Ice2")]
    public void An_order_happens_whole_or_not_at_all(string order, int gold, int runesGained, string materials)
    {
        using var game = Open(out var runes);
        // The lock is why rerolling all costs a LockStone. It is set before the account is noted
        // down, so it doesn't count as a change made by the order.
        Runes.ToggleLock(runes[0], 4);
        var (before, goldBefore, materialsBefore) = (Account(), Runes.GetGold(), Materials());
        var (failAt, changes) = (0, 0);
        CurrencySaveData.OnAmountChanged += Fail;
        RawItemSaveData.OnSaveDataChanged += Fail;
        CoreRuneSaveData.OnSalvaged += Fail;

        // An order that raises three notices fails at 0, 1 and 2, and must leave the account
        // untouched each time. At 3 nothing throws, and the loop ends with the order done once.
        while (Record.Exception(() => Place(order, runes)) is { } failure) // at each change in turn, until there is none left to fail at
        {
            Assert.IsType<IOException>(failure);
            Assert.Equal(before, Account());
            (failAt, changes) = (failAt + 1, 0);
        }

        // If no listener had been called, the order would have passed at once and its undoing
        // would never have been tried.
        Assert.NotEqual(0, failAt);
        Assert.Equal((gold, 3 + runesGained), (Runes.GetGold() - goldBefore, Runes.GetAllRunes().Count));
        Assert.Equal(materials, string.Join(' ', Materials().Except(materialsBefore).Select(now => $"{now.Key}{now.Value - materialsBefore[now.Key]}").Order()));

        void Fail()
        {
            // The count goes on past failAt, so Fail throws once per attempt and the notices
            // raised by the undo get through.
            if (changes++ == failAt)
                throw new IOException();
        }
    }

    [Fact]
    public void A_game_killed_during_an_order_has_all_of_it_or_none()
    {
        // The spare set is for the salvage, because the merge before it uses up two of the first
        // three runes.
        CoreRuneSaveData[] runes = [], spare = [];
        var between = new List<string>();
        var found = KilledGames.During(
            missionID: 6,
            begin: CoreRuneFeature.SwitchAllOn,
            prepare: _ => (runes, spare) = (FillAccount(), FillAccount()),
            act: game =>
            {
                // The account is noted before the first order and after each one. Waiting for the
                // pending writes lets each state be saved before the next order begins.
                between.Add(string.Join('\n', Account()));
                foreach (var order in new[] { "craft", "lock", "reroll", "reroll all", "merge", "salvage", "exchange" })
                {
                    Place(order, order == "salvage" ? spare : runes);
                    between.Add(string.Join('\n', Account()));
                    game.Await(SaveHandler.FlushPendingWritesAsync());
                }
            },
            look: _ => string.Join('\n', Account()));

        // The states found after the kills must be exactly the noted ones, in the same order. A
        // half-done order would add a state that is not in the list.
        Assert.Equal(between, found.Distinct());
    }

    [Fact]
    public void An_undo_that_fails_stops_no_other_and_is_reported()
    {
        using var game = Open(out _);
        var before = Account();
        // Unlike Fail above, this listener throws at each change of currency, so it also hits the
        // undo that returns the gold.
        CurrencySaveData.OnAmountChanged += static () => throw new IOException();

        var failure = Assert.Throws<InvalidOperationException>(() => Runes.CraftRandom());

        // Two exceptions are reported, the one that broke the order and the one from its undo, and
        // still the account is as it was.
        Assert.Equal(2, Assert.IsType<AggregateException>(failure.InnerException).InnerExceptions.Count);
        Assert.Equal(before, Account());
    }

    [Fact]
    public void After_a_load_a_rune_has_one_wearer_or_lies_in_the_bag()
    {
        using var game = Open(out var runes);
        // This builds a contradictory save: two heroes wear the first rune although it says it is
        // in the bag, and the second says it is worn although nobody wears it.
        var second = HeroSaveData.UnlockHero(GameDataManager.Instance.GetGameDataWithKey<CharacterData>("Ysolde")!.ID);
        second.Edit(hero => hero.EquippedCoreRuneKey = runes[0].KEY);
        (runes[0].EquipmentPosition, runes[1].EquipmentPosition) = (EquipmentPosition.Bag, EquipmentPosition.Equipped);

        CoreRuneSaveData.ReconcileEquipmentState();

        // The heroes' keys decide and the positions follow them. Which of the two heroes keeps the
        // rune is left open.
        Assert.Single(runes[0].FindWearers());
        Assert.Equal((EquipmentPosition.Equipped, EquipmentPosition.Bag), (runes[0].EquipmentPosition, runes[1].EquipmentPosition));
    }

    /// <summary>
    /// A draw of 79 raises the rarity and 80 does not. The catalyst allows one more draw after a
    /// failure, so 80 and then 79 still gives rarity 2, while 80 twice stays at 1.
    /// </summary>
    [Theory]
    [InlineData(false, 2, 79)]
    [InlineData(false, 1, 80)]
    [InlineData(true, 2, 80, 79)]
    [InlineData(true, 1, 80, 80)]
    public void A_catalyst_gives_a_merge_a_second_draw(bool catalyst, int rarity, params int[] draws)
    {
        using var game = Open(out var runes);
        var service = new CoreRuneTransactionService(CoreRuneContentCatalog.CreatePool(), new(new Draws(new(draws))), new SaveHandlerCoreRuneInventoryGateway(), true);

        var result = service.Merge(runes, catalyst);

        // AttemptCount must equal the number of draws supplied, so none is left over.
        Assert.Equal((rarity, rarity, draws.Length), (runes[0].Tier, result.ResultRarity, result.AttemptCount));
        Assert.Equal(rarity == 2 ? 39 : 35, runes[0].GetCoreAffix()!.rolledValue);
        Assert.Equal([runes[0]], service.GetAllRunes());
    }

    [Fact]
    public void Nothing_is_paid_out_for_nothing()
    {
        using var game = Open(out var runes);
        Runes.Salvage(runes[1]);
        var before = Account();

        // Assert.Throws takes only the exact type, so a shortage must be told apart from an order
        // on a rune that is gone. At a price of 22 or more, 100,000,000 embryos would cost more
        // than an int can hold, and that too must end as a shortage.
        Assert.Throws<InvalidOperationException>(() => Runes.Salvage(runes[1]));
        Assert.Throws<InvalidOperationException>(() => Runes.ToggleLock(runes[1], 0));
        Assert.Throws<CoreRuneResourceShortageException>(() => Runes.ExchangeMemory(CoreRuneMemoryExchangeType.CoreEmbryo, CoreRuneFamily.None, 100_000_000));
        Assert.Equal(before, Account());
    }

    [Fact]
    public void Switched_off_runes_are_neither_seen_nor_touched()
    {
        // The account is noted while runes are still on, and the last check reads it again while
        // they are off.
        using var game = Open(out var runes);
        var before = Account();
        CoreRuneFeature.IsEnabled = false;

        var hero = Arena.AddHero(isUnlocked: true);
        CoreRuneSaveData.ReconcileEquipmentState();
        runes[1].SetToEquip(hero.CharacterData!.ID);

        Assert.Null(hero.CoreRune);
        Assert.Empty(Runes.GetAllRunes());
        Assert.Equal(0, Runes.GetRawItemAmount("RuneDust"));
        Assert.Throws<InvalidOperationException>(() => Runes.CraftRandom());
        Assert.Equal(before, Account());
    }

    /// <summary>
    /// The hero is unlocked before the account is filled, because FillAccount puts the first rune
    /// on that hero. The caller disposes of the game.
    /// </summary>
    private static GameHost Open(out CoreRuneSaveData[] runes)
    {
        var game = new GameHost();
        Arena.Open();
        HeroSaveData.UnlockHero(ShippedPim());
        runes = FillAccount();
        return game;
    }

    /// <summary>Three runes that can be merged; the first is worn.</summary>
    private static CoreRuneSaveData[] FillAccount()
    {
        RuneChest.Open();
        CoreRuneSaveData[] runes = [.. Enumerable.Repeat(CoreKeys.FireCombustion, 3).Select(core => RuneChest.Give(core))];
        runes[0].SetToEquip(ShippedPim());
        return runes;
    }

    /// <summary>
    /// The lock goes on support 4 and the single reroll on support 0, so they don't get in each
    /// other's way. The last arm takes any other name, so a misspelt order would become an
    /// exchange.
    /// </summary>
    private static object Place(string order, CoreRuneSaveData[] runes) => order switch
    {
        "craft" => Runes.CraftMixed(CoreRuneFamily.Fire, 3, 1),
        "merge" => Runes.Merge(runes, useRekindlingCatalyst: true),
        "lock" => Runes.ToggleLock(runes[0], 4),
        "reroll" => Runes.RerollSingle(runes[0], 0),
        "reroll all" => Runes.RerollAllUnlocked(runes[0]),
        "salvage" => Runes.SalvageMany(runes),
        _ => Runes.ExchangeMemory(CoreRuneMemoryExchangeType.FamilyCoreEmbryo, CoreRuneFamily.Ice, 2),
    };

    private static int ShippedPim() => GameDataManager.Instance.GetGameDataWithKey<CharacterData>("Pim")!.ID;

    private static Dictionary<string, int> Materials() =>
        new[] { "CoreEmbryo", "CoreMemory", "RuneDust", "LockStone", "RekindlingCatalyst", "FamilyCoreEmbryo_Fire", "FamilyCoreEmbryo_Ice" }
            .ToDictionary(key => key, RawItemSaveData.GetAmount);

    /// <summary>
    /// Materials and runes are read from the save and not through the service, which shows none of
    /// them while runes are off. The runes are sorted, so their order in the save doesn't matter. A
    /// property missing from this text can change without these tests noticing.
    /// </summary>
    private static string[] Account() =>
    [
        $"{Runes.GetGold()} {string.Join(' ', Materials())} {HeroSaveData.Find(ShippedPim())!.EquippedCoreRuneKey}",
        .. SaveHandler.GetAll<CoreRuneSaveData>().Select(rune => $"{rune.KEY} {rune.Tier} {rune.EquipmentPosition} "
            + string.Join(' ', rune.SavedAffixes.Select(affix => (affix.Key, affix.rolledValue, affix.isLocked)))).Order(),
    ];

    /// <summary>
    /// Hands out the given numbers in turn, whatever range is asked for. Once they run out Dequeue
    /// throws, so a draw too many fails the test.
    /// </summary>
    private sealed class Draws(Queue<int> draws) : ICoreRuneRandom
    {
        public int NextInt(int minInclusive, int maxExclusive) => draws.Dequeue();
    }
}
