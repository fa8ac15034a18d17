/*
 * Checks that a design event is deferred while no save is loaded to note it in, and is then sent
 * once, unless the caller calls it repeatable.
 */
using Velmoor.Game.Analytics;
using Velmoor.Game.Save;
using Velmoor.Game.Startup;

namespace Velmoor.Game.Tests.Save;

public class AnalyticsTests
{
    [Fact]
    public void A_milestone_is_told_once_in_the_life_of_an_account()
    {
        using var game = new GameHost();
        Assert.Equal(DesignEventSendResult.Deferred, GameAnalyticEventHandler.TrySendDesignEvent("First Boss"));

        SaveHandler.InitializeInMemory();
        Assert.Equal(DesignEventSendResult.Sent, GameAnalyticEventHandler.TrySendDesignEvent("First Boss"));
        Assert.Equal(DesignEventSendResult.AlreadyRecorded, GameAnalyticEventHandler.TrySendDesignEvent("First Boss"));
        Assert.Equal(DesignEventSendResult.Sent, GameAnalyticEventHandler.TrySendDesignEvent("First Boss", repeatable: true));
        Assert.Equal(2, SaveHandler.GetWithKey<GARecordSaveData>("First Boss")!.triggerTimes);
        // Of the four calls only two reach the report, where the space in the name has become an
        // underscore.
        Assert.Equal(2, HostedServices.Host.Reports.Lines.Count(line => line.Contains("\"First_Boss\"")));
    }
}
