using Velmoor.Game.DevTools.Automation;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Items;
using Velmoor.Game.Tests.Missions;

namespace Velmoor.Game.Tests.DevTools;

public class AutomationTests
{
    [Fact]
    public void The_driver_acts_only_when_it_is_allowed_and_then_plays_a_mission()
    {
        using var game = MissionScene.Play(20);
        var gold = Deeds.Owned(CurrencyType.Gold);
        Assert.StartsWith("false", AutomationConsole.Answer("TryRunMainMissionsOrganically 1"));
        AutomationConsole.Answer("EnsureGoldReserve 999999");
        Assert.Equal(gold, Deeds.Owned(CurrencyType.Gold));

        McpGameplayDebugDriver.IsAllowed = true;
        Assert.StartsWith("true", AutomationConsole.Answer("TryRunMainMissionsOrganically 1"));
        Assert.Equal("true start batch count=1", AutomationConsole.Answer("DebugStatus"));
        game.RunUntil(() => McpGameplayDebugDriver.DebugStatus == "batch complete at mission 21");
        Assert.StartsWith("false", AutomationConsole.Answer("Fly"));
    }
}
