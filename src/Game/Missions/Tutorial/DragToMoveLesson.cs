using Velmoor.Game.Actors;
using Velmoor.Game.Analytics;
using Velmoor.Game.Experiments;
using Velmoor.Game.Heroes;
using Velmoor.Game.Hud.Unlocks;
using Velmoor.Game.Levels;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Shop.Offers.Rounds;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Missions.Tutorial;

/// <summary>Shows a new player how to walk, on the quay where the game begins, until the hero takes a first step.</summary>
internal sealed class DragToMoveLesson(TutorialManager manager)
{
    private const float LingerSeconds = 1.5f;

    private Routine? _waiting;
    private SceneObject? _hint;
    private HeroPlayer? _hero;

    private bool ShouldBegin =>
        !_hint.Exists() && TutorialSaveData.GetSave() is { OnboardingCompleted: false, DragToMoveCompleted: false }
        && LevelManager.CampSelectionAreaKey.Equals(LevelManager.Instance?.CurrentAreaData?.Key, StringComparison.OrdinalIgnoreCase);

    private static bool IsScreenTaken =>
        PopUPMenuUI_IAPDailyReward.IsPendingOrOpen || TutorialManager.HasActiveOrQueuedDialogue || UIController.HasOpenPopup()
        || PopUPMenuUI_NewFunctionUnlock.IsOpen;

    public void Check()
    {
        if (!ShouldBegin || MainObjectiveFeature.TryDeferUntilPresentationComplete(Check))
            return;
        _waiting?.Stop();
        _waiting = manager.Start(BeginWhenReady());
    }

    /// <summary>Listens to the hero that leads now.</summary>
    public void FollowLeader()
    {
        StopListening();
        if (!_hint.Exists())
            return;
        _hero = PartyManager.Instance?.LeaderHeroPlayer;
        _hero?.OnStartMoving.Add(Complete);
    }

    public void End()
    {
        StopListening();
        _hint.OrNull()?.Destroy();
    }

    private IEnumerator<Wait> BeginWhenReady()
    {
        do
            yield return Wait.Frame;
        while (IsScreenTaken);
        if (!ShouldBegin)
            yield break;

        _hint = Template.Named("Tutorial_DragToMove").Instantiate(UIController.GetRectTransformWithLayer(UILayers.Overlays));
        FollowLeader();
        GameAnalyticEventHandler.SendDesignEvent("Onboarding:DragToMove:Started", showLog: true);
    }

    private void Complete()
    {
        _hint.OrNull()?.Get<DragToMoveHint>().Leave(LingerSeconds);
        TutorialSaveData.SetOnce(static save => ref save.DragToMoveCompleted);
        StopListening();
        GameAnalyticEventHandler.SendDesignEvent("Onboarding:DragToMove:Completed", showLog: true);
        ExperimentService.RecordStarterHeroOutcomeAsync("drag_to_move_completed", 1).Forget();
    }

    private void StopListening()
    {
        _hero?.OnStartMoving.Remove(Complete);
        _hero = null;
    }
}
