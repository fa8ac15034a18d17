using Velmoor.Game.Save;

namespace Velmoor.Game.EndlessDungeon.Leaderboards;

/// <summary>Has the prizes go out when a season ends while the player plays on, and sends the runs that a broken line has kept back.</summary>
internal sealed class SeasonKeeper : Component
{
    private const float RoundSeconds = 30f; // games begin at different moments, so they don't all settle a season at once

    protected override void OnActivated() => Start(MakeRounds());

    private static IEnumerator<Wait> MakeRounds()
    {
        while (true)
        {
            if (!AccountSessionManager.AreWritesSuspended && !EndlessDungeonFeature.Tracker.IsFighting)
                EndlessDungeonFeature.Leaderboard.CatchUpAsync().Forget();
            yield return Wait.RealSeconds(RoundSeconds);
        }
    }
}
