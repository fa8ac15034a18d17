/*
 * Reads the season's camp totals into the feature, then brings this player's ranking entry up to
 * date. Callers that arrive during a read share its task. RefreshTotalsAsync steps back while the
 * camp is busy or a flush runs, whereas a flush calls ReadTotalsAsync itself once its submissions
 * are through. Each read ends by setting the time of the next.
 */
using Velmoor.Game.CampCombat.Database;
using Velmoor.Game.CampCombat.Records;

namespace Velmoor.Game.CampCombat.Scores;

/// <summary>Fetches the gold of all other players, and keeps this player's name and hero right in the ranking.</summary>
internal sealed class TotalsReader(CampCombatFeature camp)
{
    private const float ReadInterval = 10f;
    private const string Unavailable = "Camp totals are temporarily unavailable: ";

    private float _nextReadAt;
    private (string Player, string Name, int Hero)? _written;

    /// <summary>The read that runs, or the last one. It never fails.</summary>
    public Task Read { get; private set; } = Task.CompletedTask;

    public bool IsDue => Read.IsCompleted && Time.RealNow >= _nextReadAt;

    public void MakeDue() => _nextReadAt = 0f;

    public void Postpone() => _nextReadAt = Time.RealNow + ReadInterval;

    /// <summary>Does nothing beside a write, whose gold the totals might or might not hold.</summary>
    public Task RefreshTotalsAsync() => camp.Busy || camp.Upload.IsFlushing ? Task.CompletedTask : ReadTotalsAsync();

    public Task ReadTotalsAsync() => Read.IsCompleted ? Read = ReadTotalsCoreAsync(camp.SeasonKey) : Read;

    public void NoteWritten(CampCombatEntry own) => _written = (own.PlayerGuid, own.PlayerName, own.HeroId);

    public void ForgetWritten() => _written = null;

    /// <summary>
    /// Takes the season as an argument because camp.SeasonKey can change during the await; totals
    /// of a week that is over are then dropped.
    /// </summary>
    private async Task ReadTotalsCoreAsync(long season)
    {
        try
        {
            var totals = await camp.Repository.GetTotalsAsync(season).WithTimeout();
            if (!camp.Exists() || season != camp.SeasonKey)
                return;

            camp.ConfirmedTotals = totals;
            // Clears only a message with this prefix, so an error set by the upload stays visible.
            if (camp.Error?.StartsWith(Unavailable, StringComparison.Ordinal) == true)
                camp.Error = null;
            camp.NotifyChanged();
            await RefreshEntryAsync(season);
        }
        catch (Exception failure)
        {
            camp.Report(Unavailable + failure.Message);
        }
        finally
        {
            Postpone();
        }
    }

    private async Task RefreshEntryAsync(long season)
    {
        var own = camp.OwnEntry();
        // Players without gold are skipped, as is an entry whose id, name and hero equal those
        // last noted.
        if (camp.Member is not { Score: > 0 } member || _written == (own.PlayerGuid, own.PlayerName, own.HeroId))
            return;

        await camp.Repository.RefreshEntryAsync(season, own.PlayerGuid, member, own.PlayerName, own.HeroId).WithTimeout();
        // Noted only after the write succeeded, so a failed one is tried again after the next
        // read.
        NoteWritten(own);
    }
}
