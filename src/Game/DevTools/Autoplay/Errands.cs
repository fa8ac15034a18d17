/*
 * Picks the menu errand worth doing next and carries it out through Hands. FindDue tries the
 * errands in a fixed order through Due, which weighs the mission number, the time since the last
 * look and the errand's own condition, and returns the first that passes without starting it, or
 * null. Conditions and errands use the same finders, so what to buy or craft is looked up again
 * when the errand runs. SpareGold keeps back gold that the current mission needs.
 */
using Velmoor.Game.Data;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Heroes.Views.Upgrades;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Crafting;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Missions.Rows;

namespace Velmoor.Game.DevTools.Autoplay;

/// <summary>What the test player does in screens, and when. Each errand opens its screen by the HUD; the player closes it afterwards.</summary>
internal sealed class Errands(Hands hands)
{
    /// <summary>
    /// Holds only within one mission: when the mission number changes, Due looks again at once.
    /// </summary>
    private const float SecondsBetweenVisits = 45f;
    /// <summary>
    /// Used twice: as the first mission in which the upgrades errand is considered, and as the last
    /// in which FindUpgrade returns nothing but the stat a mission names.
    /// </summary>
    private const int UpgradesMission = 2;

    private readonly Outfitter _outfitter = new(hands);
    /// <summary>
    /// By errand name, the mission and time of the last look. The time is set back after a look
    /// that found nothing, so it isn't always when the look took place.
    /// </summary>
    private readonly Dictionary<string, (int Mission, float At)> _visits = [];

    public static long Gold => CurrencySaveData.GetCurrencySave(CurrencyType.Gold).amount;

    /// <summary>
    /// Null without a record, and also once the objective is reached. GoldToKeep then gives 0, so
    /// SpareGold becomes the full amount of gold.
    /// </summary>
    private static MissionData? Mission => MainMissionSaveData.GetSave() is { ObjectiveReached: false } record ? record.GetMissionData() : null;

    /// <summary>A mission that is done in a screen gets all the gold.</summary>
    private static long SpareGold =>
        Mission?.GetMissionObjective() is MissionObjective.UpgradeSpecificStat or MissionObjective.CraftAnyItem ? 0 : Gold - GoldToKeep(Mission);

    /// <summary>The next mission asks for chests.</summary>
    private static bool SavesKeys => Mission?.GetMissionObjective() != MissionObjective.OpenAnyChest && MainMissionSaveData.Rows!.Any(row =>
        row.ID == MainMissionSaveData.CurrentMissionId + 1 && MainMissionSequence.IsMainMission(row) && row.GetMissionObjective() == MissionObjective.OpenAnyChest);

    /// <summary>Gold that must not be spent on anything else: what the mission's gate costs.</summary>
    public static long GoldToKeep(MissionData? mission) =>
        mission?.GetMissionObjective() == MissionObjective.UnlockGate && mission.TryGetGateID(out var gate) ? GateData.GetUnlockCost(mission.AreaKey, gate) : 0;

    /// <summary>The first visit of each screen is left to its lesson.</summary>
    public Func<Task>? FindDue() =>
        Due("crafting", fromMission: 11, () => FindRecipe() is not null, CraftAsync)
        ?? Due("chests", fromMission: 7, () => Outfitter.FindChest() is not null && !SavesKeys, _outfitter.OpenChestsAsync)
        ?? Due("merging", fromMission: 7, Outfitter.CanMerge, _outfitter.MergeAsync)
        ?? Due("wearing", fromMission: 7, () => Outfitter.FindBetterPiece() is not null, _outfitter.WearAsync)
        ?? Due("new skill", fromMission: 5, () => Outfitter.FindSkillToEquip() is not null, () => _outfitter.UseSkillCardAsync(Outfitter.FindSkillToEquip(), "Equip"))
        ?? Due("skill level", fromMission: 7, () => SpareGold > 0 && Outfitter.FindSkillToLevel() is not null, () => _outfitter.UseSkillCardAsync(Outfitter.FindSkillToLevel(), "LevelUp"))
        ?? Due("piece level", fromMission: 7, () => Outfitter.FindPieceToLevel(SpareGold) is not null, () => _outfitter.LevelPieceAsync(() => SpareGold))
        ?? Due("upgrades", UpgradesMission, () => FindUpgrade() is not null, BuyUpgradesAsync);

    /// <summary>A mission of upgrades points only at the screen, and leaves the buying to the player.</summary>
    public async Task UseOpenScreenAsync()
    {
        // Goes past Due, so neither the waiting time nor the visit record plays a part here.
        if (Scene.Find<UpgradeView>() is not null)
            await BuyUpgradesAsync();
    }

    /// <summary>
    /// The cheap tests come first, so isWorthwhile, which may search the whole save, runs only when
    /// a look is allowed. FindDue stops at the first errand returned, so those after it get no new
    /// record and keep their turn.
    /// </summary>
    private Func<Task>? Due(string name, int fromMission, Func<bool> isWorthwhile, Func<Task> errand)
    {
        var mission = MainMissionSaveData.CurrentMissionId;
        if (mission < fromMission)
            return null;
        // Both must match to hold the errand back: the same mission, and less than 45 seconds
        // since the recorded time.
        if (_visits.TryGetValue(name, out var last) && last.Mission == mission && Time.UnscaledNow < last.At + SecondsBetweenVisits)
            return null;

        var isDue = isWorthwhile();
        // At time 100 an errand that is due is recorded as 100 and held back until 145. One that
        // isn't due is recorded as 100 - 45 + 3 = 58, and is looked at again from 103.
        _visits[name] = (mission, isDue ? Time.UnscaledNow : Time.UnscaledNow - SecondsBetweenVisits + 3f); // looks again in a moment
        return isDue ? errand : null;
    }

    /// <summary>What the mission asks for, else the cheapest.</summary>
    private static UpgradeData? FindUpgrade()
    {
        var affordable = GameDataManager.Instance.GetAllGameData<UpgradeData>()!.Where(row => row.Available && UpgradeRules.FindRefusal(row) == UpgradeRefusal.None);
        // The order of the cases matters. A named stat is matched first and without SpareGold,
        // which is 0 during such a mission; the early missions then buy nothing else. In the last
        // case MinBy gives null when no row fits the spare gold.
        return Mission?.GetMissionObjective() switch
        {
            MissionObjective.UpgradeSpecificStat => affordable.FirstOrDefault(row => row.Key == Mission.DataID),
            _ when MainMissionSaveData.CurrentMissionId <= UpgradesMission => null,
            _ => affordable.Where(row => CostOf(row) <= SpareGold).MinBy(CostOf),
        };

        // The price of the next step, taken from the level saved now, so it has to be asked again
        // after a purchase.
        static long CostOf(UpgradeData row) => row.GetUpgradeCost(UpgradeSaveData.GetLevel(row.ID));
    }

    /// <summary>
    /// The row is chosen anew after each purchase, since prices, gold and the mission may have
    /// changed. A purchase that doesn't raise the level ends the loop, which would otherwise pick
    /// the same row for ever.
    /// </summary>
    private async Task BuyUpgradesAsync()
    {
        // With the screen already open the button in the bar is left alone, which is how
        // UseOpenScreenAsync gets here.
        var isOpen = Scene.Find<UpgradeView>() is not null || await hands.TapAsync("Bar/Upgrades");
        while (isOpen && FindUpgrade() is { } row)
        {
            // Has to be read before the tap, as the comparison below is the only sign that the
            // purchase went through.
            var level = UpgradeSaveData.GetLevel(row.ID);
            await hands.TapAsync(() => Scene.FindAll<UpgradeCard_Currency>().Find(card => card.SourceID == row.ID)?.PurchaseButton.Object);
            isOpen = UpgradeSaveData.GetLevel(row.ID) > level;
        }
    }

    /// <summary>
    /// Null unless the mission asks for crafting. Among the recipes that are shown and can be made
    /// at least once, it takes the one that needs the least universal material for a single item.
    /// </summary>
    private static CraftingData? FindRecipe() => Mission?.GetMissionObjective() != MissionObjective.CraftAnyItem ? null
        : GameDataManager.Instance.GetAllGameData<CraftingData>()!
            .Where(recipe => KnownRecipes.ShouldDisplayRecipe(recipe) && CraftOrder.GetMaximumCraftableQuantity(recipe) > 0)
            .MinBy(recipe => new CraftOrder(recipe, 1).UniversalAmount);

    private async Task CraftAsync()
    {
        // Never null when FindDue has just found a recipe; started at another time, this would
        // fail on recipe.Key.
        var recipe = FindRecipe()!;
        // The panel is found by its object's name, which must equal the recipe's key.
        if (!await hands.TapAsync("Bar/Crafting") || !await hands.TapAsync(() => Scene.FindAll<CraftingPanel>().Find(panel => panel.Object.Name == recipe.Key)?.PurchaseButton.Object))
            return;
        // Ends when TapAsync has searched about two seconds in vain, so one confirmation works as
        // well as two.
        while (await hands.TapAsync("Confirm")) // the quantity, then the universal material
            await Hands.Pause(0.2f);
    }
}
