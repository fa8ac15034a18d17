/*
 * Serves two stations with one class: StationMode picks the screen and also the switches that must
 * be on, since merging needs IsMapMergeEnabled as well.
 */
using Velmoor.Game.CoreRunes.Views;

namespace Velmoor.Game.CoreRunes.Stations;

/// <summary>Where runes are reforged, or merged.</summary>
public sealed class MapProp_CoreRuneReforger : CoreRuneStation
{
    /// <summary>
    /// Reforge unless set, so only the merger's template sets it.
    /// </summary>
    public CoreRuneStationMode StationMode { get; set; }

    public override bool IsStationEnabled =>
        base.IsStationEnabled && (StationMode == CoreRuneStationMode.Reforge || CoreRuneFeature.IsMapMergeEnabled);

    protected override string ViewTemplate =>
        StationMode == CoreRuneStationMode.Merge ? CoreRuneMergeView.TemplateName : CoreRuneReforgeLauncherView.TemplateName;
}

public enum CoreRuneStationMode
{
    Reforge = 0,
    Merge = 1,
}
