using Velmoor.Game.Levels.Guidance;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Startup;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Levels.WorldMap;

/// <summary>The row of tiers on the world map.</summary>
public sealed class DifficulltySwitcher : Component
{
    private int _selectedTier;

    public AreaSwitchController? AreaSwitchController { get; set; }

    /// <summary>Off, it only shows the tier that is selected.</summary>
    public bool CanSelect { get; set; } = true;

    /// <summary>By tier.</summary>
    public required List<MapTab> DifficultyButtons { get; init; }

    /// <summary>Tells which waystone opens a tier.</summary>
    public static void ShowLockedHint(int tier)
    {
        if (tier is < 1 or > DifficultySystem.LastTier || DifficultySystem.GetDefinition(tier) is not { } row)
            return;

        var tierBelow = Translate.T("Difficulty_" + DifficultySystem.GetDisplayName(tier - 1));
        HintViewManager.PlayMessage("ReachToUnlock", tierBelow, AreaData.GetTranslatedAreaName(row.UnlockWaystoneAreaKey));
    }

    protected override void OnCreated()
    {
        foreach (var (tier, button) in DifficultyButtons.Index())
            button.OnClick.Add(() => SelectDifficulty(tier));
    }

    protected override void OnActivated()
    {
        DifficultySystem.AvailabilityChanged += Refresh;
        GameManager.OnAllSaveLoadedCompleted += Refresh;
        GameManager.OnGameDataInitialized += Refresh;
        SetSelectedTier(DifficultySystem.CurrentTier);
    }

    protected override void OnDeactivated()
    {
        DifficultySystem.AvailabilityChanged -= Refresh;
        GameManager.OnAllSaveLoadedCompleted -= Refresh;
        GameManager.OnGameDataInitialized -= Refresh;
    }

    public void SetSelectedTier(int tier)
    {
        _selectedTier = tier;
        Refresh();
    }

    public void SelectDifficulty(int tier)
    {
        if (tier == _selectedTier || !GameManager.HasCompletedSaveLoad)
            return;

        if (DifficultySystem.IsUnlocked(tier))
            AreaSwitchController?.SwitchDifficulty(tier);
        else
            ShowLockedHint(tier);
    }

    public void Refresh()
    {
        var missionTier = TravelStep.FindMissionOnMap()?.Tier;
        foreach (var (tier, button) in DifficultyButtons.Index())
        {
            var isUnlocked = DifficultySystem.IsUnlocked(tier);
            var isSelected = tier == _selectedTier;
            button.Show(isChosen: CanSelect && isSelected, isUnlocked, leadsToMission: tier == missionTier);
            button.Object.Active = CanSelect || (isSelected && isUnlocked);
            button.Interactable = CanSelect && GameManager.HasCompletedSaveLoad;
        }
    }

    internal static DifficulltySwitcher Add(Pane parent)
    {
        var row = MapTab.AddGroup(parent, "Tiers");
        var tabs = Enum.GetNames<ChapterDifficulty>().Select(tier => MapTab.Add(row, tier, "Difficulty_" + tier));
        return row.Object.Add(new DifficulltySwitcher { DifficultyButtons = [.. tabs] });
    }
}
