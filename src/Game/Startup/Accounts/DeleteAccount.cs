using Velmoor.Engine.Input;
using Velmoor.Engine.Ui;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Save;
using Velmoor.Game.Startup.Entry;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Startup.Accounts;

/// <summary>Deletes the save and its sign-in once it was held long enough, and ends the game. The next start is a new player's.</summary>
public sealed class DeleteAccount : PressAndHoldButton
{
    private const float TimeoutSeconds = 20f;
    private const float SecondsToThinkBetter = 5f;

    private bool _triggered;

    internal static void Add(Pane parent)
    {
        var bar = parent.Bar("DeleteAccount", Color.Hex(0xE0483C)).Sized(height: 84f);
        LocalizedText.Write(bar.Caption, "Settings/DeleteAccount");
        bar.Object.Add(new DeleteAccount { FillBar = bar, RequiredHoldTime = SecondsToThinkBetter });
    }

    /// <summary>Not everybody reads what he holds, so it says what would go while that can still be kept.</summary>
    protected override void OnPointerDown(PointerEvent pointer)
    {
        base.OnPointerDown(pointer);
        var quest = MainMissionSequence.GetDisplayNumber(MainMissionSaveData.CurrentMissionId, MainMissionSaveData.Rows);
        FillBar.Caption.Text = Translate.T("Settings/DeleteAccount_Held", PartySaveData.PlayerLevel, quest);
    }

    protected override void OnPointerUp(PointerEvent pointer)
    {
        base.OnPointerUp(pointer);
        FillBar.Caption.Text = Translate.T("Settings/DeleteAccount");
    }

    protected override void DoAction()
    {
        LetGo(); // after a failure it takes a new press
        if (!_triggered)
            DeleteAccountAsync(SaveHandler.UserGuid).Forget();
    }

    /// <summary>The save goes first: without its sign-in nobody may remove it any more.</summary>
    private static async Task RemoveSaveAsync(string udid)
    {
        ArgumentException.ThrowIfNullOrWhiteSpace(udid); // "users/" is everybody

        AccountSessionManager.StopMonitoring();
        AccountSessionManager.SuspendWrites(mayPlayOn: true); // a late write would bring the save back
        await SaveHandler.FlushPendingWritesAsync().Within(TimeoutSeconds, "finish earlier saves");

        NewSave.MarkUnfinished(); // only the answer may be lost; what is left then must still start
        await PublicPlaces.LeaveAsync().Within(TimeoutSeconds, "leave the boards");
        using var givenUp = new CancellationTokenSource();
        try
        {
            await SaveHandler.DeleteAccount(givenUp.Token).Within(TimeoutSeconds, "remove the save");
        }
        catch
        {
            givenUp.Cancel();
            throw;
        }

        if (await SaveHandler.SimpleLoadWithFullPath(SavePaths.OfAccount(udid)).Within(TimeoutSeconds, "check the removal") is not null)
            throw new InvalidOperationException("Failed to delete user data: Data still exists in the database.");
    }

    private static async Task<bool> TryAsync(Task step)
    {
        try
        {
            await step;
            return true;
        }
        catch (Exception failure)
        {
            Log.Error($"Failed to delete account: {failure.Message}");
            return false;
        }
    }

    private async Task DeleteAccountAsync(string udid)
    {
        _triggered = true;
        UIController.ShowGeneralBlackScreen(true);
        if (!await TryAsync(RemoveSaveAsync(udid)))
        {
            AccountSessionManager.ResumeWrites();
            SessionGuard.Watch();
            UIController.ShowGeneralBlackScreen(false);
            HintViewManager.PlayMessage("DeleteAccountFailed");
            _triggered = false;
            return;
        }

        // With the save gone there is nothing to play on with, whatever becomes of the sign-in.
        var isLoginGone = await TryAsync(HostedServices.Accounts.DeleteAsync().Within(TimeoutSeconds, "delete the sign-in"));
        if (isLoginGone)
            Log.Info("The user account was deleted from the authentication service.");
        HintViewManager.PlayMessage(isLoginGone ? "AccountDeleted" : "DeleteLoginFailed");
        await Time.RealDelay(isLoginGone ? 1f : 4f);
        App.Quit();
    }
}
