using Velmoor.Engine.Sound;
using Velmoor.Game.Analytics;
using Velmoor.Game.CampCombat.Database;
using Velmoor.Game.CampCombat.Records;
using Velmoor.Game.CampCombat.Views;
using Velmoor.Game.Items;
using Velmoor.Game.Levels;
using Velmoor.Game.Save;
using Velmoor.Game.Ui;

namespace Velmoor.Game.CampCombat.Entry;

/// <summary>One attempt to join a camp, which is free, or to change to it, which is paid once however the line behaves.</summary>
internal sealed class CampChoice(CampCombatFeature camp, string chosen)
{
    private readonly long _season = camp.SeasonKey;
    private readonly string _operationId = CampCombatMember.NewOperationId();
    private readonly bool _isChange = CampCombatSeason.IsCampChange(camp.Member, chosen);
    private Task _lateAnswer = Task.CompletedTask;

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
        if (camp.Upload.HasPending)
            throw new InvalidOperationException("Wait for pending scores to finish syncing before changing camp.");

        await (_isChange ? WriteWithWalletHeldAsync() : WriteAsync());
    }

    private async Task ReleaseAsync(Task<IDisposable> hold)
    {
        using (await hold)
        {
            await Task.WhenAny(_lateAnswer); // a change that was given up on may still take its price
            await Task.Yield(); // this frame's changes take the place of those that waited
        }
    }

    /// <summary>The database takes the price itself, and a wallet saved just then would give it back.</summary>
    private async Task WriteWithWalletHeldAsync()
    {
        if (!(await SaveHandler.FlushPendingWritesAsync().WithTimeout()).CompletedSuccessfully)
            throw new InvalidOperationException("Pending currency saves could not finish before changing camp.");

        var hold = SaveHandler.HoldWritesAsync();
        try
        {
            await hold.WithTimeout();
            await WriteAsync();
        }
        finally
        {
            ReleaseAsync(hold).Forget();
        }
    }

    private async Task WriteAsync()
    {
        camp.SentChoices.Add(_operationId);
        var write = camp.Repository.SelectAsync(_season, SaveHandler.UserGuid, camp.Member, chosen, _operationId);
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

            _lateAnswer = AcceptLateAsync(write);
            _lateAnswer.Forget();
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

        // The database has taken the same. What another device has paid is missing from the loaded wallet already.
        if (hasChanged && member.OperationId is { } operation && camp.SentChoices.Contains(operation))
            Wallet.Take(CurrencyType.Gem, CampCombatSeason.CampChangeGemCost);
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
