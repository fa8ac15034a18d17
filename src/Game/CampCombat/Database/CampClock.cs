using Velmoor.Game.Clock;
using Velmoor.Services.Database;

namespace Velmoor.Game.CampCombat.Database;

/// <summary>
/// The contest's two clocks, in Unix seconds. The game's own says which season is played; the database's says what may
/// still be written, and what may be settled.
/// </summary>
internal sealed class CampClock
{
    private const float ResyncSeconds = 300f;

    private TimeSpan _offset;
    private float _syncedAt;

    public long Now => GameTimerManager.LocalTimeTick > 0 ? GameTimerManager.LocalTimeTick / 1000 : ServerNow;

    public long ServerNow => GameTimeUtlity.ToUnixSeconds(Time.UtcNow + _offset);

    public bool IsResyncDue => Time.RealNow - _syncedAt >= ResyncSeconds;

    public async Task SyncClockAsync()
    {
        try
        {
            _offset = await FirebaseCampCombatRepository.Root.ReadServerTimeOffsetAsync().WithTimeout();
            _syncedAt = Time.RealNow;
        }
        catch (DatabaseException failure) // no answer has told the time yet
        {
            throw new InvalidOperationException("Waiting for Firebase server time. Please retry online.", failure);
        }
    }

    public async Task ResyncClockAsync()
    {
        _syncedAt = Time.RealNow; // one that fails waits a whole period too
        try
        {
            await SyncClockAsync();
        }
        catch (Exception failure)
        {
            Log.Warning("[CampCombat] Clock refresh: " + failure.Message);
        }
    }
}
