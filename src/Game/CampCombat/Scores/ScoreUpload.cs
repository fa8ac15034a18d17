using Velmoor.Game.Analytics;
using Velmoor.Game.CampCombat.Database;
using Velmoor.Game.CampCombat.Records;
using Velmoor.Game.Save;

namespace Velmoor.Game.CampCombat.Scores;

/// <summary>Takes the journal's gold to the database, one entry after another, and each exactly once.</summary>
internal sealed class ScoreUpload(CampCombatFeature camp)
{
    private const float ScoreUploadInterval = 3f;
    private const float LastUploadInterval = 0.2f;
    private const int LastSeconds = 10;

    private Task _flush = Task.CompletedTask;
    private Task? _immediateSync;
    private (CampCombatPendingScore Score, Task Write)? _lastSubmission;
    private float _nextRetryAt;

    /// <summary>The flush that runs, or the last one.</summary>
    public Task Flush => _flush;

    public bool IsFlushing => !_flush.IsCompleted;
    public bool IsDue => !IsFlushing && HasPending && Time.RealNow >= _nextRetryAt;

    /// <summary>Gold of a week that is still to come, earned while the clock was ahead, keeps nobody waiting.</summary>
    public bool HasPending
    {
        get
        {
            foreach (var score in Scores)
            {
                if (score.SeasonKey <= ScoreSubmissionNow)
                    return true;
            }

            return false;
        }
    }

    /// <summary>Gold that waits beyond the end of its week is lost, so the last of it leaves at once.</summary>
    private float Interval => camp.SeasonKey + CampCombatSeason.WeekSeconds - ScoreSubmissionNow > LastSeconds ? ScoreUploadInterval : LastUploadInterval;

    private List<CampCombatPendingScore> Scores => camp.Journal.Scores;

    /// <summary>The database's clock decides which season still takes gold, whichever the game is playing.</summary>
    private long ScoreSubmissionNow => camp.ServerNow;

    public void MakeDue() => _nextRetryAt = 0f;

    public void QueueGold(CampCombatMember member, int gold)
    {
        if (!HasPending)
            _nextRetryAt = Time.RealNow + Interval;
        CampCombatScoreProjection.QueueGold(Scores, camp.SeasonKey, member, gold);
        Persist();
    }

    public Task FlushAsync() => IsFlushing || !camp.Ready ? _flush : _flush = FlushCoreAsync();

    public Task UploadAndRefreshAsync() => _immediateSync is { IsCompleted: false } ? _immediateSync : _immediateSync = UploadAndRefreshCoreAsync();

    public async Task SyncAfterBossAsync()
    {
        await Task.Yield(); // the boss's gold may fall after the news of its death
        try
        {
            await UploadAndRefreshAsync();
        }
        catch (InvalidOperationException failure)
        {
            Log.Warning("[CampCombat] Boss score sync pending: " + failure.Message);
        }
    }

    public void ArchiveExpiredScores()
    {
        var expired = camp.Journal.ExpiredScores;
        if (CampCombatScoreProjection.ArchiveExpiredPendingScores(Scores, expired, ScoreSubmissionNow) is not (> 0 and var count))
            return;

        Log.Warning($"[CampCombat] Expired pending scores retained locally: count={count}, archived={expired.Count}.");
        Persist();
    }

    private async Task UploadAndRefreshCoreAsync()
    {
        if (!camp.Ready || camp.Busy)
            throw new InvalidOperationException("CampCombat is not ready to synchronize.");

        if (!IsFlushing && !HasPending)
        {
            await camp.TotalsReader.RefreshTotalsAsync();
            return;
        }

        do
        {
            await FlushAsync(); // which ends by reading the totals
            if (HasPending && camp.Error is { } error)
                throw new InvalidOperationException(error);

            await Task.Yield(); // a flush may end at once, with nothing done
        }
        while (HasPending && camp.Exists());
    }

    private async Task FlushCoreAsync()
    {
        try
        {
            await camp.TotalsReader.Read; // totals read beside a submission might or might not hold its gold
            ArchiveExpiredScores();
            var hasSubmitted = false;
            foreach (var score in Scores.ToList())
            {
                if (!Scores.Contains(score) || !IsOfServerSeason(score))
                    continue;
                if (!camp.Exists() || SaveHandler.IsMoving || !await SubmitAsync(score)) // a save that moves would lose the gold
                    return;

                hasSubmitted = true;
            }

            if (hasSubmitted)
                await camp.TotalsReader.ReadTotalsAsync();
        }
        finally
        {
            _nextRetryAt = Time.RealNow + Interval;
        }
    }

    private bool IsOfServerSeason(CampCombatPendingScore score)
    {
        if (score.SeasonKey == CampCombatSeason.GetKey(ScoreSubmissionNow))
            return true;

        if (CampCombatScoreProjection.IsExpired(score, ScoreSubmissionNow))
        {
            ArchiveExpiredScores();
        }
        else
        {
            camp.Error = "Pending score is outside the current season and remains local.";
            camp.Results.LogResultWarning(score.SeasonKey, camp.Error);
        }

        return false;
    }

    /// <returns>False when the score still waits, and with it all after it.</returns>
    private async Task<bool> SubmitAsync(CampCombatPendingScore score)
    {
        score.SubmissionStarted = true;
        camp.Journal.Persist();

        // A write that was given up on may still be on its way: wait for that one, and send no second.
        if (_lastSubmission is not { Write.IsCompleted: false } last || last.Score != score)
        {
            var own = camp.OwnEntry();
            _lastSubmission = (score, camp.Repository.SubmitAsync(own.PlayerGuid, score, own.PlayerName, own.HeroId));
            camp.TotalsReader.NoteWritten(own);
        }

        try
        {
            await _lastSubmission!.Value.Write.WithTimeout();
        }
        catch (Exception failure)
        {
            return await RecoverAsync(score, failure);
        }

        Confirm(score);
        return true;
    }

    /// <summary>A failure does not say whether the score has arrived. The stored membership does.</summary>
    private async Task<bool> RecoverAsync(CampCombatPendingScore score, Exception failure)
    {
        if (CampCombatScoreProjection.IsExpired(score, ScoreSubmissionNow))
        {
            camp.Error = "An unconfirmed score could not be submitted before the season ended.";
            ArchiveExpiredScores();
            return true;
        }

        var stored = await camp.TryReadMemberAsync(score.SeasonKey);
        if (stored is null || (score.BelongsTo(score.SeasonKey, stored) && stored.Sequence < score.Sequence))
        {
            if (stored?.Sequence < score.Sequence - 1)
                GoOnFrom(stored, score.SeasonKey);
            camp.Report("Score sync pending: " + failure.Message);
            return false;
        }

        if (stored.OperationId == score.OperationId)
            Confirm(score);
        else
            Restore(score, stored);
        return true;
    }

    private void Confirm(CampCombatPendingScore score)
    {
        if (!camp.Exists())
            return; // the next one finds it in the journal, and in the database

        if (!AccountSessionManager.AreWritesSuspended)
            GameAnalyticEventHandler.SendDesignEvent("CampCombat:FirstScoreUpload", showLog: true);

        // After a restart the membership, and so the totals, may hold it already.
        if (camp.Member is { } member && CampCombatScoreProjection.IsPendingFor(score, camp.SeasonKey, member))
        {
            camp.ConfirmedTotals = camp.ConfirmedTotals.Plus(score.CampKey, score.Delta);
            camp.Memberships[score.SeasonKey] = score.ToMember();
        }

        Scores.Remove(score);
        camp.Error = null;
        Persist();
    }

    /// <summary>The database lacks what it had confirmed, as after a backup was restored.</summary>
    private void GoOnFrom(CampCombatMember stored, long season)
    {
        camp.Memberships[season] = stored;
        foreach (var score in Scores.Where(score => score.BelongsTo(season, stored)))
        {
            (score.Sequence, score.ScoreBefore) = (stored.Sequence + 1, stored.Score);
            stored = score.ToMember();
        }

        camp.Journal.Persist();
    }

    private void Restore(CampCombatPendingScore conflicting, CampCombatMember stored)
    {
        Scores.RemoveAll(score => score.SeasonKey == conflicting.SeasonKey && score.Revision == conflicting.Revision);
        camp.Memberships[conflicting.SeasonKey] = stored;
        camp.Error =
            "Your account was updated elsewhere. Its confirmed camp and score have been restored; conflicting pending scores were discarded.";
        Persist();
    }

    private void Persist()
    {
        camp.Journal.Persist();
        camp.NotifyChanged();
    }
}
