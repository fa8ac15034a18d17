/*
 * Steers the game through the debug driver's text commands and watches what comes of them. A test
 * starts a mission, sets IsAllowed, sends a command and then runs the game until DebugStatus
 * reports the result. The answer to a command only tells whether it was taken up; the work itself
 * goes on over later frames.
 */
using Velmoor.Engine.Input;
using Velmoor.Game.DevTools;
using Velmoor.Game.DevTools.Automation;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Items;

namespace Velmoor.Game.Tests.DevTools;

public class AutomationTests
{
    [Fact]
    public void The_driver_acts_only_when_it_is_allowed_and_then_plays_a_mission()
    {
        using var game = MissionScene.Play(20);
        var gold = Wallet.Amount(CurrencyType.Gold);
        Assert.StartsWith("false", AutomationConsole.Answer("TryRunMainMissionsOrganically 1"));
        AutomationConsole.Answer("EnsureGoldReserve 999999");
        // The reserve was asked for before the driver was allowed, so the gold must not have
        // changed.
        Assert.Equal(gold, Wallet.Amount(CurrencyType.Gold));

        McpGameplayDebugDriver.IsAllowed = true;
        Assert.StartsWith("true", AutomationConsole.Answer("TryRunMainMissionsOrganically 1"));
        Assert.Equal("true start batch count=1", AutomationConsole.Answer("DebugStatus"));
        game.RunUntil(() => McpGameplayDebugDriver.DebugStatus == "batch complete at mission 21");
        Assert.StartsWith("false", AutomationConsole.Answer("Fly"));
    }

    /// <summary>
    /// The batch ends at the starting mission plus the count: from 4 with a count of 1, the status
    /// names mission 5.
    /// </summary>
    [Theory]
    [InlineData(0, 4)] // foes in the yard and outside, an upgrade and a gate
    [InlineData(4, 1)] // the shop's lesson and an offer
    [InlineData(13, 1)] // others stand about the wanted foes
    public void A_batch_goes_on_through_whatever_comes_between(int mission, int count)
    {
        using var game = MissionScene.Play(mission);
        Wardrobe.Wear("WoodenSword", tier: 4).SetLevel(9, invoke: true); // or a detour could lose a fight, and its time
        McpGameplayDebugDriver.IsAllowed = true;
        AutomationConsole.Answer($"TryRunMainMissionsOrganically {count}");
        game.RunUntil(() => McpGameplayDebugDriver.DebugStatus == $"batch complete at mission {mission + count}", withinSeconds: 240f);
    }

    [Theory]
    [InlineData(0.1f)] // it still waits for the scene
    [InlineData(0.6f)] // the hero runs
    public void A_stopped_driver_stays_stopped_and_lets_go_of_the_stick(float afterSeconds)
    {
        using var game = MissionScene.Play(3);
        McpGameplayDebugDriver.IsAllowed = true;
        AutomationConsole.Answer("TryMoveHeroToNearestGate");
        game.Run(afterSeconds);

        AutomationConsole.Answer("StopActiveRoutine");
        // The extra second would expose a routine that still ran, as it would change the status or
        // push the stick again.
        game.Run(1f);

        Assert.Equal(("stopped", Vector2.Zero), (McpGameplayDebugDriver.DebugStatus, Controls.Stick));
    }
}
