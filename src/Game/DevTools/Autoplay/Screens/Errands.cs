using Velmoor.Game.EndlessDungeon.Views;
using Velmoor.Game.Heroes.Views.Upgrades;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Trade.Views;
using Velmoor.Game.Levels.Props.Treasure;
using Velmoor.Game.Missions;
using static Velmoor.Game.DevTools.Autoplay.Glance;

namespace Velmoor.Game.DevTools.Autoplay.Screens;

/// <summary>What the test player does in screens, and when. An errand opens its screen; the player closes it.</summary>
internal sealed class Errands
{
    private const float SecondsBetweenVisits = 120f;
    private const float SecondsBetweenLooks = 10f;

    private readonly Trainer _trainer;
    private readonly Collector _collector;
    private readonly Trader _trader;
    private readonly Errand[] _errands;

    /// <param name="hasLost">Whether the player has been beaten during this mission.</param>
    public Errands(Hands hands, Budget budget, Func<bool> hasLost)
    {
        (_trainer, _collector, _trader) = (new Trainer(hands, budget), new Collector(hands), new Trader(hands));
        var (outfitter, shopper, crafter) = (new Outfitter(hands, budget), new Shopper(hands, budget), new Crafter(hands, budget));
        _errands = // the first visit of each screen is left to its lesson
        [
            new(fromMission: 10, () => DailyMissionSystem.HasSomethingToClaim, _collector.ClaimDailiesAsync),
            new(fromMission: 15, Collector.HasPassRewards, _collector.ClaimPassesAsync),
            new(fromMission: 7, shopper.HasBusiness, shopper.ShopAsync),
            new(fromMission: 7, Outfitter.CanMerge, outfitter.MergeAsync),
            new(fromMission: 11, () => crafter.FindRecipe() is not null, crafter.CraftAsync),
            new(fromMission: 7, () => GearChoice.FindBetterPiece() is not null, outfitter.WearAsync, secondsBetween: SecondsBetweenLooks),
            new(fromMission: 5, () => Trainer.FindSkillToEquip() is not null, _trainer.EquipSkillAsync),
            new(fromMission: 7, () => budget.FindPieceToLevel() is not null, outfitter.LevelPiecesAsync),
            new(fromMission: 7, () => budget.FindSkillToLevel() is not null, _trainer.LevelSkillAsync),
            new(fromMission: 2, () => budget.FindUpgrade() is not null, _trainer.BuyUpgradesAsync),
            new(fromMission: 8, () => hasLost() && Collector.HasBlessings(), _collector.TakeBlessingsAsync),
        ];
    }

    /// <summary>The button over a chest at which the hero stands, if it can be paid.</summary>
    public static InteractiveButton? FindChestButton() => Scene.InPlay<InteractiveButton>().FirstOrDefault(button =>
        button is not InteractiveButton_UseCurrency price || Wallet.Amount(price.CurrencyType) >= price.AmountNeed);

    public Func<Task>? FindDue() => Array.Find(_errands, errand => errand.TryBegin())?.Run;

    /// <summary>A screen that a lesson or a place in the world has opened.</summary>
    public async Task UseOpenScreenAsync(bool wantsRun)
    {
        if (See<UpgradeView>() is not null)
            await _trainer.BuyUpgradesAsync();
        else if (See<AuctionHouseView>() is { } board)
            await _trader.TradeAsync(board);
        else if (See<EndlessDungeonEntranceView>() is not null)
            await _collector.VisitDungeonAsync(wantsRun);
    }

    /// <summary>Is thought of now and then, and anew with each mission.</summary>
    private sealed class Errand(int fromMission, Func<bool> isWorthwhile, Func<Task> run, float secondsBetween = SecondsBetweenVisits)
    {
        private (int Mission, float Until) _rest;

        public Func<Task> Run => run;

        public bool TryBegin()
        {
            if (MissionID < fromMission || (MissionID == _rest.Mission && Time.UnscaledNow < _rest.Until))
                return false;

            var isDue = isWorthwhile();
            _rest = (MissionID, Time.UnscaledNow + (isDue ? secondsBetween : SecondsBetweenLooks));
            return isDue;
        }
    }
}
