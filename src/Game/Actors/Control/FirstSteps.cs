using Velmoor.Game.Analytics;
using Velmoor.Game.Missions.Records;

namespace Velmoor.Game.Actors.Control;

/// <summary>Sends the analytics events that say a player has found out how to walk.</summary>
internal sealed class FirstSteps
{
    private bool _hasSentStartMoving;
    private bool _hasSentAfterMission0;

    public void Report()
    {
        if (!_hasSentStartMoving && GameAnalyticEventHandler.EnsureInitialized())
        {
            GameAnalyticEventHandler.SendDesignEvent("StartMoving", repeatable: true);
            _hasSentStartMoving = true;
        }

        if (!_hasSentAfterMission0 && MainMissionSaveData.CurrentMissionId > 0)
            _hasSentAfterMission0 = GameAnalyticEventHandler.TrySendDesignEvent("StartMovingAfterMission0") != DesignEventSendResult.Deferred;
    }
}
