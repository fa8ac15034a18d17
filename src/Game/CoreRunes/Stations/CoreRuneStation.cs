/*
 * Opens a rune screen when the hero enters the ring and asks it to close when he leaves or the
 * station is torn down. Subclasses choose the template of the screen and may narrow
 * IsStationEnabled, which is asked both at the start and at each entry. The templates at the end
 * build the three stations from two classes, since the merger is a reforger set to Merge.
 */
using Velmoor.Engine.Areas;
using Velmoor.Engine.Pathfinding;
using Velmoor.Game.CoreRunes.Views;
using Velmoor.Game.Levels.Props;
using Velmoor.Game.Levels.Props.Labels;

namespace Velmoor.Game.CoreRunes.Stations;

/// <summary>Shows a screen of runes while the hero stands in the ring before it. While runes are off, it is not there.</summary>
public abstract class CoreRuneStation : MapPropBase
{
    /// <summary>
    /// The screen from the last entry. It may be gone or inactive while the field still refers to
    /// it, so it is tested before use.
    /// </summary>
    private CoreRuneScreen? _openedView;

    public virtual bool IsStationEnabled => CoreRuneFeature.IsEnabled;

    /// <summary>It opens at the first step, without waiting for the stick to be let go.</summary>
    public override string? MouseUpHintTerm => null;

    protected abstract string ViewTemplate { get; }

    public override void OnPlayerEnter()
    {
        if (IsStationEnabled && !(_openedView.Exists() && _openedView.Object.Active))
            _openedView = CoreRuneScreen.Open<CoreRuneScreen>(ViewTemplate);
    }

    public override void OnPlayerExit()
    {
        _openedView.OrNull()?.RequestCloseFromMapProp();
        _openedView = null;
    }

    protected override void OnStarted()
    {
        // A disabled station skips the base start and switches its object off.
        if (IsStationEnabled)
            base.OnStarted();
        else
            Object.Active = false;
    }

    protected override void OnTeardown()
    {
        // Closes the screen when the station goes away with the hero still in the ring; without an
        // open screen it does nothing.
        OnPlayerExit();
        base.OnTeardown();
    }

    [TemplateFamily]
    private static IEnumerable<Template> All() =>
    [
        .. Station("CoreRuneExtractor", "CoreRune/UI/Title", static () => new MapProp_CoreRuneExtractor()),
        .. Station("CoreRuneReforger", "CoreRune/UI/ReforgeTitle", static () => new MapProp_CoreRuneReforger()),
        .. Station("CoreRuneMerger", "CoreRune/UI/MergeTitle",
            static () => new MapProp_CoreRuneReforger { StationMode = CoreRuneStationMode.Merge }),
    ];

    private static Template[] Station(string name, string title, Func<CoreRuneStation> make) =>
    [
        new(name, root =>
        {
            var station = root.Add(make());
            // The name must match the second template that this method returns.
            station.MapPropLabelTemplate = Template.Named(name + "Label");
            MouseUpRingTrigger.Add(station, radius: 1.2f).KeepCircleVisible = true;
            var desk = root.AddChild("Desk", new NavObstacle { Size = new Vector2(1.4f), IsRound = true }).Object;
            // Two units out, so the centre of the desk lies beyond the ring's radius of 1.2.
            desk.Transform.LocalPosition = Vector3.UnitZ * 2f;
            PropTemplates.Furnish(desk, name);
            if (station is MapProp_CoreRuneExtractor extractor)
                root.Add(new CoreRuneAreaIntroduction { Station = extractor });
        }),
        new(name + "Label", root => root.Add(new MapPropLabel
        {
            LabelText = MapPropLabel.AddText(MapPropLabel.AsColumn(root), text: title, size: 38f),
        })),
    ];
}
