using Velmoor.Engine.Input;
using Velmoor.Game.Clock;
using Velmoor.Game.Save;
using Velmoor.Game.Shop.Offers;
using Velmoor.Game.Startup.Records;

namespace Velmoor.Game.Startup.Entry;

/// <summary>Notes when the account is played: whoever has had the game open for days was not away, unless nobody was there.</summary>
internal sealed class PlayClock : Component
{
    private const long MillisecondsBetweenNotes = 10 * 60_000;

    protected override void OnActivated() => GameTimerManager.OnTicked += Tick;

    protected override void OnDeactivated() => GameTimerManager.OnTicked -= Tick;

    private static void Tick()
    {
        if (!GameManager.HasCompletedSaveLoad || AccountSessionManager.AreWritesSuspended || Controls.IsPlayerAway
            || PlayerSaveData.GetPlayerSaveData() is not { } player)
        {
            return;
        }

        var now = GameTimerManager.LocalTimeTick;
        var unplayed = now - player.LastOnline;
        if (unplayed >= TimeSpan.MillisecondsPerHour) // offers count an absence in hours
        {
            GameManager.PreviousSessionOfflineDurationMilliseconds = player.StampEntry(now);
            PopupBundleManager.Instance?.OfferForAbsence();
        }
        else if (unplayed >= MillisecondsBetweenNotes)
        {
            player.StampPlay(now);
        }
    }
}
