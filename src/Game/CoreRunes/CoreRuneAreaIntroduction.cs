/*
 * Leads the player to the core rune extractor in the tier that introduces it. Once the dungeon is
 * ready, a routine looks at the tier's record in each frame: it first queues the unlock popup, and
 * after that was closed it points the guidance at this object. Opening the station sets both
 * flags, which leaves nothing pending and ends the routine. The flags are saved, so the
 * introduction resumes at the step that it had reached.
 */
using Velmoor.Game.CoreRunes.Stations;
using Velmoor.Game.Hud;
using Velmoor.Game.Hud.Unlocks;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Guidance;
using Velmoor.Game.Levels.Records;
using Velmoor.Game.Save;
using Velmoor.Game.Ui;

namespace Velmoor.Game.CoreRunes;

/// <summary>Sits on the extractor: announces core runes in its area, and points the way until the player has opened it.</summary>
public sealed class CoreRuneAreaIntroduction : Component
{
    private bool _popupQueued;
    private Routine? _introduction;

    public required MapProp_CoreRuneExtractor Station { get; init; }
    public ChapterDifficulty IntroductionDifficulty { get; set; } = ChapterDifficulty.Nightmare;
    public string UnlockTitleTermKey { get; set; } = "CoreRune/UI/CoreRunes";

    private bool IsCurrentArea => this.Exists() && ActiveAndEnabled && CoreRuneFeature.IsEnabled
        && LevelManager.Instance is { IsReady: true } level && level.CurrentTier == (int)IntroductionDifficulty;

    /// <summary>The tier's record, while the introduction is due here.</summary>
    private LevelSaveData? Pending =>
        IsCurrentArea && LevelSaveData.OfTier((int)IntroductionDifficulty) is { CoreRuneIntroductionCompleted: false } save ? save : null;

    protected override void OnActivated()
    {
        LevelManager.OnDungeonCreated += HandleAreaReady;
        Station.Opened += HandleStationOpened;
    }

    protected override void OnDeactivated()
    {
        LevelManager.OnDungeonCreated -= HandleAreaReady;
        Station.Opened -= HandleStationOpened;
        // Without this, a popup that was queued but never closed could not be queued again after
        // the next activation.
        _popupQueued = false;
        GpsManager.Instance?.ClearGuidanceOverride(Transform);
    }

    /// <summary>Ends the introduction for good, also before its popup was seen.</summary>
    private void HandleStationOpened()
    {
        if (Pending is not { } save)
            return;

        save.CoreRuneIntroductionPopupShown = save.CoreRuneIntroductionCompleted = true;
        SaveHandler.Set(save);
    }

    private void HandleAreaReady()
    {
        // Only one routine may run, or two would set and clear the same guidance.
        _introduction?.Stop();
        _introduction = Start(PresentIntroduction());
    }

    private IEnumerator<Wait> PresentIntroduction()
    {
        // Pending is read anew in each frame, so an opened station, another tier or a switched-off
        // feature ends the loop, and the guidance is cleared below.
        while (Pending is { } save)
        {
            if (!save.CoreRuneIntroductionPopupShown)
                QueuePopupOnce();
            else if (!UIController.HasOpenUI() && !PopUPMenuUI_NewFunctionUnlock.IsOpen)
                GpsManager.Instance?.SetGuidanceOverride(Transform);
            yield return Wait.Frame;
        }

        GpsManager.Instance?.ClearGuidanceOverride(Transform);
    }

    private void QueuePopupOnce()
    {
        if (_popupQueued || MenuButtonsManager.Instance is not { } menu)
            return;

        _popupQueued = true;
        // The condition goes along as a delegate, since the station may be opened while the popup
        // still waits.
        menu.QueueFunctionUnlockPopup(CoreRuneFamily.None.GetFamilyIcon(), UnlockTitleTermKey, () => Pending is not null, HandlePopupClosed);
    }

    private void HandlePopupClosed()
    {
        if (Pending is not { } save)
            return;

        save.CoreRuneIntroductionPopupShown = true;
        SaveHandler.Set(save);
    }
}
