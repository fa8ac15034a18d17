/*
 * Decides where the player lands at the start: the selection popup if the contest isn't ready, the
 * selection area before the first choice, and otherwise the resumed level. If that area can't be
 * built or loaded, Fail reports it and opens the popup instead, so the choice can still be made.
 * HUD parts register here and are switched together, with _isHudVisible holding the state last
 * applied.
 */
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Rows;

namespace Velmoor.Game.CampCombat.Entry;

/// <summary>Leads a new player to the quay with its two lanterns, where there is no HUD, and everybody else into the game.</summary>
internal sealed class CampEntryFlow(CampCombatFeature camp)
{
    private readonly List<SceneObject> _hud = [];
    private bool _isHudVisible = true;
    private bool _isSelectionAreaRequested;

    public static bool IsInSelectionArea => Level.CurrentAreaData?.Key == CampCombatSeason.SelectionAreaKey;

    private static LevelManager Level => LevelManager.Instance!;

    public void Start()
    {
        if (CampCombatFeature.NeedsInitialSelection)
            SetGameplayHudVisible(false);

        if (!camp.Ready)
            camp.ShowSelectionPopup(switching: false);
        else if (CampCombatFeature.NeedsInitialSelection)
            BuildSelectionArea();
        else
            Level.ResumeLevel();
    }

    public void RegisterHud(SceneObject part)
    {
        _hud.Add(part);
        // A part that registers late takes over the present state, so it doesn't appear while the
        // HUD is hidden.
        part.Active = _isHudVisible;
    }

    public void RefreshHud() => SetGameplayHudVisible(!CampCombatFeature.NeedsInitialSelection && !IsInSelectionArea);

    public void ReportFailedSelectionArea()
    {
        if (!_isSelectionAreaRequested || Level.IsAreaTransitionPending || Level.IsReady || !CampCombatFeature.NeedsInitialSelection)
            return;

        // Cleared so that one request reports its failure once, however often this is called.
        _isSelectionAreaRequested = false;
        Fail("CampSelection could not be loaded. Retry its content download to continue.");
    }

    private void BuildSelectionArea()
    {
        // Key, prefab and content region must all match, or the player would be sent to some other
        // map.
        if (AreaData.Find(CampCombatSeason.SelectionAreaKey) is not { PrefabAddress: "CampSelection", ContentRegionKey: "camp_selection" } area)
        {
            Fail("CampSelection AreaData is unavailable or points to another map. Load the verified CampCombat test Game Data.");
        }
        else if (!Level.IsAreaTransitionPending)
        {
            _isSelectionAreaRequested = true;
            Level.BuildArea(area);
        }
    }

    private void Fail(string error)
    {
        camp.Report(error);
        camp.ShowSelectionPopup(switching: false);
    }

    private void SetGameplayHudVisible(bool visible)
    {
        if (visible == _isHudVisible)
            return; // others hide parts of it too

        _isHudVisible = visible;
        foreach (var part in _hud)
            part.Active = visible;
    }
}
