using Velmoor.Engine.Input;
using Velmoor.Game.Clock;
using Velmoor.Game.Save;
using Velmoor.Game.Startup.Records;

namespace Velmoor.Game.Startup.Entry;

/// <summary>Notes when the account is played: whoever has had the game open for days was not away.</summary>
internal sealed class PlayClock : Component
{
    private const long MillisecondsBetweenNotes = 10 * 60_000;

    protected override void OnActivated() => GameTimerManager.OnTicked += Tick;

    protected override void OnDeactivated() => GameTimerManager.OnTicked -= Tick;

    private static void Tick()
    {
        if (!GameManager.HasCompletedSaveLoad || AccountSessionManager.AreWritesSuspended || Controls.IsPlayerAway)
            return;
        if (PlayerSaveData.GetPlayerSaveData() is { } player && GameTimerManager.LocalTimeTick - player.LastOnline >= MillisecondsBetweenNotes)
            player.StampPlay(GameTimerManager.LocalTimeTick);
    }
}
