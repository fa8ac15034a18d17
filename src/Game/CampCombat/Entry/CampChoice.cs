using Velmoor.Engine.Sound;
using Velmoor.Game.Analytics;
using Velmoor.Game.CampCombat.Database;
using Velmoor.Game.CampCombat.Records;
using Velmoor.Game.CampCombat.Views;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Levels;
using Velmoor.Game.Save;
using Velmoor.Game.Startup;
using Velmoor.Game.Ui;

namespace Velmoor.Game.CampCombat.Entry;

/// <summary>One attempt to join a camp, which is free, or to change to it, which is paid once however the line behaves.</summary>
internal sealed class CampChoice(CampCombatFeature camp, string chosen)
{
    private const int QuitWaitSeconds = 3;

    private readonly long _season = camp.SeasonKey;
    private readonly string _operationId = CampCombatMember.NewOperationId();
    private readonly bool _isChange = CampCombatSeason.IsCampChange(camp.Member, chosen);
    private Task<CampCombatMember>? _write;
    private SaveHold? _hold;
    private bool _hasPaid;

    /// <summary>Tells the player why not.</summary>
    public bool IsAllowed()
    {
        if (camp.Member?.CampKey == chosen)
            HintViewManager.PlayMessage("BelongedToThisCamp");
        else if (!CampCombatSeason.HasCampChangesRemaining(camp.Member))
            camp.Report(FirebaseCampCombatRepository.ChangeLimitReached);
        else
            return !_isChange || Wallet.CheckPrice(CurrencyType.Gem, CampCombatSeason.CampChangeGemCost);
        return false;
    }

    public async Task MakeAsync()
    {
        if (CampCombatSeason.GetKey(camp.Now) != _season)
            throw new InvalidOperationException("The season changed. Please select again.");

        await camp.Upload.FlushAsync(); // gold belongs to the camp it was earned for
        if (camp.Upload.HasPending || SaveHandler.IsMoving) // a save that moves would lose the choice
            throw new InvalidOperationException("Wait for pending scores to finish syncing before changing camp.");

        await (_isChange ? WriteWithWalletHeldAsync() : WriteAsync());
    }

    /// <summary>No frame follows in which an answer could end the hold, so all that was played since would be lost.</summary>
    public void SettleBeforeQuit()
    {
        FirebaseCampCombatRepository.Root.RetryNow();
        if (_write is null || HostedServices.Host.Wait(_write, TimeSpan.FromSeconds(QuitWaitSeconds)))
            PayAndRelease();
    }

    /// <summary>The database takes the price itself, and a wallet saved just then would give it back.</summary>
    private async Task WriteWithWalletHeldAsync()
    {
        if (!(await SaveHandler.FlushPendingWritesAsync().WithTimeout()).HasStoredAllThatFits)
            throw new InvalidOperationException("Pending currency saves could not finish before changing camp.");

        _hold = SaveHandler.HoldWrites(new OpenPrice(
            CurrencySaveData.GetCurrencySave(CurrencyType.Gem).GetSavePath(),
            CampCombatSeason.CampChangeGemCost,
            FirebaseCampCombatRepository.ProofPath(_season),
            _operationId));
        camp.OpenChange = this;
        try
        {
            await _hold.Turn.WithTimeout();
            await WriteAsync();
        }
        finally
        {
            ReleaseOnceAnsweredAsync().Forget();
        }
    }

    private async Task ReleaseOnceAnsweredAsync()
    {
        if (_write is not null)
            await Task.WhenAny(_write); // a change that was given up on may still take its price
        PayAndRelease();
    }

    private void PayAndRelease()
    {
        if (_write is { IsCompletedSuccessfully: true })
            PayOnce();
        camp.OpenChange = null;
        _hold!.Dispose();
    }

    /// <summary>The database has taken the same.</summary>
    private void PayOnce()
    {
        if (_hasPaid)
            return;

        _hasPaid = true;
        Wallet.Take(CurrencyType.Gem, CampCombatSeason.CampChangeGemCost);
    }

    private async Task WriteAsync()
    {
        var write = _write = camp.Repository.SelectAsync(_season, SaveHandler.UserGuid, camp.Member, chosen, _operationId);
        try
        {
            Accept(await write.WithTimeout());
        }
        catch
        {
            // It may have arrived all the same, or another device has chosen.
            if (await camp.TryReadMemberAsync(_season) is { } stored)
                Accept(stored);
            if (camp.Memberships.GetValueOrDefault(_season)?.OperationId == _operationId)
                return;

            AcceptLateAsync(write).Forget();
            throw;
        }
    }

    private async Task AcceptLateAsync(Task<CampCombatMember> write)
    {
        await Task.WhenAny(write);
        if (write.IsCompletedSuccessfully)
            Accept(await write);
    }

    /// <summary>Takes over a membership that the database has, unless the game knows it already.</summary>
    private void Accept(CampCombatMember member)
    {
        var known = camp.Memberships.GetValueOrDefault(_season);
        if (!camp.Exists() || known?.Sequence >= member.Sequence)
            return;

        var isFirstEver = CampCombatFeature.NeedsInitialSelection;
        var hasChanged = CampCombatSeason.IsCampChange(known, member.CampKey);
        camp.Memberships[_season] = member;
        CampConnection.RememberInProfile(_season, member);
        if (hasChanged && member.OperationId == _operationId) // what another device has paid is missing from the loaded wallet already
            PayOnce();
        if (isFirstEver)
            GameAnalyticEventHandler.SendDesignEvent("CampCombat:FirstCampSelection:" + member.CampKey, showLog: true);
        camp.Report(error: null);
        if (known is not null && !hasChanged)
            return; // only its score has moved on

        camp.Popups.CloseSelection();
        Audio.Play("moments/NewPlace");
        HintViewManager.PlayMessage(hasChanged ? "ChangedCamp" : "JoinedCamp", Translate.T(CampLook.Of(member.CampKey).NameTerm));
        if (hasChanged)
            camp.NotifyCampBetrayed();
        if (isFirstEver || CampEntryFlow.IsInSelectionArea)
            LevelManager.Instance!.ResumeLevel();
    }
}
