/*
 * Measures gold prices and gold rewards in minutes of play and fails when the same thing is worth
 * far more minutes at one point of the road than at another. The test sets the party's level for a
 * mission, and the collecting methods read tables and screens at that level and hand each amount
 * to Note, which divides it by the gold of a minute and files it in _minutes. Gates and upgrades
 * are gathered afterwards, since they set levels of their own. The spread of each list is judged
 * at the end, so the level must be right before anything is noted.
 */
using System.Text.RegularExpressions;
using Velmoor.Engine.Ui;
using Velmoor.Game.Data;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.EndlessDungeon.Rows;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Heroes.Views.Party;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Purchases;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Rows;
using Velmoor.Game.Save;
using Velmoor.Game.Shop.Products;
using Velmoor.Game.Shop.Rows;
using Velmoor.Game.Shop.Views;
using Velmoor.Game.Tests.Missions;
using Velmoor.Game.Ui;
using static Velmoor.Game.Tests.Hud.Menus;

namespace Velmoor.Game.Tests.Shop;

/// <summary>A minute of play brings forty times as much gold at the end as where heroes are first for sale: no price and no present may stand still.</summary>
public partial class PricesOnTheRoadTests
{
    /// <summary>
    /// Numbers of missions on the road, turned into a hero level by Purse.At.
    /// </summary>
    private const int HeroesAreForSale = 15, End = 328;

    /// <summary>
    /// Minutes noted under a thing's name. Notes with the same name are compared with each other,
    /// so a name must stand for things that ought to cost alike.
    /// </summary>
    private readonly Dictionary<string, List<float>> _minutes = [];

    private static GameDataManager Tables => GameDataManager.Instance;

    [Fact]
    public void Gold_is_worth_the_same_minutes_of_play_wherever_it_is_spent_or_given()
    {
        using var game = MissionScene.Play(20);
        DifficultySystem.RecordWaystone(tier: 0, act: 1, "Capstead");
        Own(CurrencyType.Gold, int.MaxValue); // prices out of reach are written in colour
        foreach (var mission in (int[])[HeroesAreForSale, 134, End])
        {
            SetLevel(Purse.At(mission).HeroLevel);
            NoteRows();
            NoteRewards();
            foreach (var page in Enum.GetValues<ShopView.ShopPageId>())
                game.Enter(page); // each wakes when it is first chosen
            NoteButtons(game.Get<ShopView>());
            // Both screens are destroyed within the round, so that the next one does not read
            // buttons made for an earlier level.
            game.Get<ShopView>().Object.DestroyNow();
            var heroes = PartyView.Open()!;
            game.Step();
            NoteButtons(heroes);
            heroes.Object.DestroyNow();
        }

        NoteGates();
        NoteUpgrades();
        // Guards the check below, which passes on an empty collection. At least these names must
        // have been noted, so a collector that silently finds nothing is noticed.
        Assert.Empty(((string[])["BackRoom_Purple", "Unlock3", "SundayCart", "Make_Wink", "SealedChest_Act0", "FirstClear_5", "a gate in the way"]).Except(_minutes.Keys));
        // The largest value may be up to five times the smallest: 2 and 10 minutes pass, 2 and 11
        // fail. A thing noted once has nothing to differ from and passes.
        Assert.Empty(_minutes.Where(thing => thing.Value.Max() > 5f * thing.Value.Min())
            .Select(thing => $"{thing.Key}: {string.Join(", ", thing.Value.Select(minutes => $"{minutes:0.##}"))} minutes"));
    }

    private static void SetLevel(int level)
    {
        var party = PartySaveData.GetPartySaveData();
        party.currentLevel = level;
        SaveHandler.Set(party);
    }

    /// <summary>
    /// Gold() is given no level, so the caller must have called SetLevel first. The cast keeps
    /// fractions: 500 gold at 200 a minute is 2.5 minutes.
    /// </summary>
    private void Note(string thing, long gold)
    {
        if (!_minutes.TryGetValue(thing, out var minutes))
            _minutes[thing] = minutes = [];
        minutes.Add((float)gold / MinuteOfPlay.Gold());
    }

    /// <summary>What can be bought again and again.</summary>
    private void NoteRows()
    {
        foreach (var offer in Tables.GetAllGameData<IAPData>()!.Where(offer => !offer.GetOneTimeOnlyResolved()))
        {
            if (offer.TryGetPrice(out var currency, out var price) && currency == CurrencyType.Gold && price > 0)
                Note(offer.Key, price);
        }

        foreach (var recipe in Tables.GetAllGameData<CraftingData>()!)
            Note(recipe.Key, recipe.GoldNeed);
        foreach (var request in Tables.GetAllGameData<RandomAuctionData>()!.Where(request => request.HasGoldCost))
            Note(request.Key, request.GoldCost);
    }

    /// <summary>But for the main missions', which are paid at one place of the road.</summary>
    private void NoteRewards()
    {
        // Holds the keys of the reward lists that main missions point to, so that the next
        // statement can leave those rows out.
        var missions = Tables.GetAllGameData<MissionData>()!.Where(MainMissionSequence.IsMainMission).Select(mission => mission.GetItemsData).ToHashSet();
        var rewards = Tables.GetAllGameData<GetItemsData>()!.Where(row => !missions.Contains(row.Key)).Select(row => (row.Key, row.GetItems))
            .Concat(Tables.GetAllGameData<EndlessDungeonFirstClearRewardSheetData>()!.Select(row => (row.Key, row.RewardItems)));
        foreach (var (key, items) in rewards)
        {
            // Takes the first gold entry of a list; rewards without gold are passed over.
            if (GetItemsData.FetchGetItemList(items).Find(item => item.itemType == ItemType.Gold) is { } gold)
                Note(key, gold.value);
        }
    }

    /// <summary>What a screen itself asks for.</summary>
    private void NoteButtons(PopUpView screen)
    {
        // Inactive buttons are included because pages that are not on show still hold prices.
        foreach (var button in screen.Object.FindAllInChildren<PurchaseButton>(includeInactive: true))
        {
            // A button without a handler or an offer gives null here, which does not equal true,
            // so its price is still noted.
            var isOnce = button.Find<IAPHandler>()?.GetIAPData()?.GetOneTimeOnlyResolved() == true;
            // Buttons named "Pay" take their parent's name; otherwise unrelated prices would share
            // one list.
            if (!isOnce && GoldPrice().Match(button.CostText.Text) is { Success: true } price)
                Note(button.Object.Name == "Pay" ? button.Object.Parent!.Name : button.Object.Name, long.Parse(price.Groups[1].Value));
        }
    }

    /// <summary>Each is bought once in each tier, where the road passes it.</summary>
    private void NoteGates()
    {
        var missions = Tables.GetAllGameData<MissionData>()!.Where(MainMissionSequence.IsMainMission).ToList();
        var asked = missions.Where(mission => mission.GetMissionObjective() == MissionObjective.UnlockGate).ToList();
        // Joins the missions that ask for a gate with the first main mission of each area in each
        // tier above 0, where the area's gates are met again at a higher cost.
        foreach (var mission in asked.Concat(missions.Where(mission => mission.GetTier() > 0).DistinctBy(mission => (mission.AreaKey, mission.GetTier()))))
        {
            SetLevel(Purse.At(mission.ID).HeroLevel);
            foreach (var gate in Tables.GetAllGameData<GateData>()!.Where(gate => gate.AreaKey == mission.AreaKey))
            {
                // A mission that names a gate notes that one alone. Any other notes all the gates
                // of its area, under the second name, so the two kinds are judged apart.
                if (!mission.TryGetGateID(out var id))
                    Note("a gate beside the way", GateData.GetUnlockCost(gate.AreaKey, gate.GateID, mission.GetTier()));
                else if (gate.GateID == id)
                    Note("a gate in the way", GateData.GetUnlockCost(gate.AreaKey, id, mission.GetTier()));
            }
        }
    }

    /// <summary>Each level is bought once, from the first moment that the hero's own level allows.</summary>
    private void NoteUpgrades()
    {
        foreach (var upgrade in Tables.GetAllGameData<UpgradeData>()!)
        {
            var (rank, last) = (0, Purse.At(End).HeroLevel);
            for (var level = 1; level <= last; level++)
            {
                SetLevel(level);
                // The rank carries over between levels, and unlimited gold leaves the other rules
                // to refuse. If level 3 admits ranks 0 and 1, both are noted at level 3's income,
                // and level 4 goes on from rank 2.
                for (; UpgradeRules.FindRefusal(upgrade, rank, level, long.MaxValue) == UpgradeRefusal.None; rank++)
                    Note("a level of " + upgrade.Key, upgrade.GetUpgradeCost(rank));
            }
        }
    }

    /// <summary>
    /// Digits must follow the Gold tag directly. This is why the test owns so much gold: colour
    /// marks on a price could come between them and hide it.
    /// </summary>
    [GeneratedRegex("Gold\">(\\d+)")]
    private static partial Regex GoldPrice();
}
