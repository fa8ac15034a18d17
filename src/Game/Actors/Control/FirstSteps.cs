using Velmoor.Game.Analytics;
using Velmoor.Game.Missions.Records;

namespace Velmoor.Game.Actors.Control;

/// <summary>Tells the makers that a player has found out how to walk.</summary>
internal sealed class FirstSteps
{
    private bool _hasToldOfStart;
    private bool _hasToldOfStartAfterMission0;

    public void Report()
    {
        if (!_hasToldOfStart && GameAnalyticEventHandler.EnsureInitialized())
        {
            GameAnalyticEventHandler.SendDesignEvent("StartMoving", repeatable: true);
            _hasToldOfStart = true;
        }

        if (!_hasToldOfStartAfterMission0 && MainMissionSaveData.CurrentMissionId > 0)
            _hasToldOfStartAfterMission0 = GameAnalyticEventHandler.TrySendDesignEvent("StartMovingAfterMission0") != DesignEventSendResult.Deferred;
    }
}
