/*
 * Adds to the base station its own screen and an event, raised at each entry while the station is
 * enabled, even when the screen was already open.
 */
using Velmoor.Game.CoreRunes.Views;

namespace Velmoor.Game.CoreRunes.Stations;

/// <summary>Where runes are made.</summary>
public sealed class MapProp_CoreRuneExtractor : CoreRuneStation
{
    /// <summary>After its screen has opened.</summary>
    public event Action? Opened;

    protected override string ViewTemplate => CoreRuneExtractorView.TemplateName;

    public override void OnPlayerEnter()
    {
        base.OnPlayerEnter();
        if (IsStationEnabled)
            Opened?.Invoke();
    }
}
