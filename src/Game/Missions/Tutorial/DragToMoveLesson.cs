using Velmoor.Game.Actors;
using Velmoor.Game.Analytics;
using Velmoor.Game.Experiments;
using Velmoor.Game.Heroes;
using Velmoor.Game.Levels;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Missions.Tutorial;

/// <summary>Shows a new player how to walk, on the quay where the game begins, until the hero takes a first step.</summary>
internal sealed class DragToMoveLesson
{
    private const float LingerSeconds = 1.5f;

    private SceneObject? _hint;
    private HeroPlayer? _hero;

    public bool IsDue =>
        !_hint.Exists() && TutorialSaveData.GetSave() is { OnboardingCompleted: false, DragToMoveCompleted: false }
        && LevelManager.CampSelectionAreaKey.Equals(LevelManager.Instance?.CurrentAreaData?.Key, StringComparison.OrdinalIgnoreCase);

    public void Begin()
    {
        _hint = Template.Named("Tutorial_DragToMove").Instantiate(UIController.GetRectTransformWithLayer(UILayers.Overlays));
        FollowLeader();
        GameAnalyticEventHandler.SendDesignEvent("Onboarding:DragToMove:Started", showLog: true);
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
