/*
 * Collects free rewards by tapping through their screens with Hands. HasPassRewards and
 * HasBlessings tell beforehand whether a visit pays; the async methods open their screen and give
 * up if it doesn't open, except VisitDungeonAsync, which expects its window to be open already.
 * Rewards are found by the state of the objects in play, so each lookup has to follow the tap
 * before it.
 */
using Velmoor.Game.EndlessDungeon.Runs;
using Velmoor.Game.EndlessDungeon.Views;
using Velmoor.Game.Missions.Dailies;
using Velmoor.Game.Shop;
using Velmoor.Game.Shop.Buffs;
using Velmoor.Game.Shop.Passes;
using Velmoor.Game.Shop.Passes.Views;
using static Velmoor.Game.DevTools.Autoplay.Glance;

namespace Velmoor.Game.DevTools.Autoplay.Screens;

/// <summary>The test player takes what costs nothing: daily rewards, tiers of passes, blessings, the dungeon's chests and free runs.</summary>
internal sealed class Collector(Hands hands)
{
    /// <summary>
    /// Both the check and the claiming go by this list, so other blessings are neither looked for
    /// nor taken.
    /// </summary>
    private static readonly TimeLimitedBuffEffect[] FightingBuffs =
        [TimeLimitedBuffEffect.AttackAndMagicAttackBonus, TimeLimitedBuffEffect.AttackSpeedBonus];

    /// <summary>
    /// Without the button in play the answer is no, since ClaimPassesAsync has to start by tapping
    /// it.
    /// </summary>
    public static bool HasPassRewards() => See<BattlePassButton>() is not null
        && BattlePassManager.GetAvailablePasses().Exists(pass => BattlePassManager.HasClaimableReward(pass.Key));

    public static bool HasBlessings() => FightingBuffs.Any(TimeLimitedBuffManager.Instance!.CanRequest);

    public async Task ClaimDailiesAsync()
    {
        if (!await hands.OpenAsync("Features/Dailies"))
            return;

        // Takes one card at most on each visit.
        if (Scene.InPlay<DailyMissionCard>().FirstOrDefault(card => card.DailyMissionSave.IsClaimable) is { } reached)
            await hands.TapAsync(() => reached.CheckIcon);
        // Looked up after the card was tapped, so it sees a chest as that tap left it.
        if (Scene.InPlay<DailyMissionChest>().FirstOrDefault(chest => chest.Card.New.Active) is { } earned)
            await hands.TapAsync(() => earned.Card.Object);
    }

    public async Task ClaimPassesAsync()
    {
        if (!await hands.TapAsync(() => See<BattlePassButton>()?.Object) || See<BattlePassView>() is not { } view)
            return;

        // Zip pairs by position, so the tab buttons must stand in the same order as the panels.
        foreach (var (page, tab) in view.PassPanels.Zip(view.PassPageButtons.Object.Children))
        {
            // The reward check comes first, so a tab with nothing to claim isn't opened.
            var isOpen = BattlePassManager.HasClaimableReward(page.PassKey) && await hands.TapAsync(() => tab);
            await Hands.Pause(isOpen ? 1f : 0f); // the list fills
            // Goes on only while a tap puts out the reward's mark; if the mark stayed lit, the
            // same reward would be found again without end.
            while (isOpen && Scene.InPlay<BattlepassItemContainer>().FirstOrDefault(reward => reward.ClaimNoti.Active) is { } waiting)
                isOpen = await hands.TapAsync(() => waiting.ClaimNoti) && !waiting.ClaimNoti.Active;
        }
    }

    public async Task TakeBlessingsAsync()
    {
        if (!await hands.OpenAsync("Buffs/Blessings"))
            return;

        // The filter runs as the loop advances, so the second buff is checked after the first was
        // requested.
        foreach (var buff in FightingBuffs.Where(TimeLimitedBuffManager.Instance!.CanRequest))
        {
            await hands.TapAsync($"{buff}/Watch");
            await hands.AnswerAllAsync();
        }
    }

    public async Task VisitDungeonAsync(bool wantsRun)
    {
        await Hands.Pause(1f); // in its first frames the window is still springing open, and a button slips from under the finger
        var isOpen = true;
        // The chest is looked up anew each round, until none is chosen or a tap fails.
        while (isOpen && Scene.InPlay<EndlessDungeonPriceChest>().FirstOrDefault(chest => chest.Card.IsChosen) is { } earned)
            isOpen = await hands.TapAsync(() => earned.Card.Object);
        // Comes after the chests, and is tried even if a tap on one of them failed.
        if (wantsRun)
            await hands.TapAsync("EnterButton");
    }
}
