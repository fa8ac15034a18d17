using Velmoor.Game.CampCombat.Records;

namespace Velmoor.Game.CampCombat.Results;

/// <summary>A read of a season's result for those who ask again in every frame. After a failure it rests a while.</summary>
internal sealed class CampCombatResultRequest
{
    private const float RetrySeconds = 3f;

    private long _season = -1;
    private Task<CampCombatTotals?>? _read;
    private float _retryAt;

    public bool IsPending => _read is { IsCompleted: false };

    /// <summary>How many reads of this season have failed.</summary>
    public int Failures { get; private set; }

    public void RetryNow() => _retryAt = 0f;

    /// <summary>A read that has failed throws, once.</summary>
    public bool TryGetResult(long season, float now, Func<long, Task<CampCombatTotals?>> load, out CampCombatTotals? totals)
    {
        totals = null;
        if (season != _season)
            (_season, _read, _retryAt, Failures) = (season, null, 0f, 0);
        if (now < _retryAt || (_read ??= load(season)) is not { IsCompleted: true } read)
            return false;

        _read = null;
        if (!read.IsCompletedSuccessfully)
            (_retryAt, Failures) = (now + RetrySeconds, Failures + 1);
        totals = read.GetAwaiter().GetResult();
        return true;
    }
}
