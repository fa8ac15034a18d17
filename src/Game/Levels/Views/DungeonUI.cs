/*
 * Shows the area's sign in the HUD and owns the object of the current game mode. Build lays out
 * empty labels and a slot; SetInfo fills them from LevelManager and has to run again after each
 * change of area. It also replaces the mode object, so a reference to an earlier Mode is of no use
 * after the call.
 */
using Velmoor.Engine.Ui;
using Velmoor.Game.Hud;
using Velmoor.Game.Levels.Modes;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Levels.Views;

/// <summary>The part of the HUD that belongs to an area: where the hero is, and the game mode with its waves or its clock.</summary>
public sealed class DungeonUI : Component
{
    public required SceneObject Sign { get; init; }
    public required Label TierText { get; init; }
    public required Label ActText { get; init; }
    public required Label AreaLevelText { get; init; }
    public required Label CurrentAreaText { get; init; }
    public required Label PreviousAreaText { get; init; }

    /// <summary>
    /// Parent of the mode that SetInfo creates; it stays empty where Mode is null.
    /// </summary>
    public required SceneObject ModeSlot { get; init; }

    /// <summary>Null in an area that is played by its camps.</summary>
    public GameModeBase? Mode { get; private set; }

    /// <summary>For a mode without a template, which builds its own view.</summary>
    public static T CreateRuntimeGameMode<T>(SceneObject parent, string objectName) where T : GameModeBase, new() =>
        parent.AddChild(objectName, new Box()).Sized(100f, 100f).At(Spot.Top).Object.Add<T>();

    /// <summary>
    /// Needs a LevelManager with a current area, and throws without one, so call it only once the
    /// area is set.
    /// </summary>
    public void SetInfo()
    {
        var level = LevelManager.Instance!;
        var area = level.CurrentAreaData!;
        Sign.Active = area.Key != LevelManager.CampSelectionAreaKey; // the quay shows no HUD
        AreaLevelText.Text = $"Alvl: {area.AreaLevel}";
        LocalizedText.Write(CurrentAreaText, AreaData.AreaNameTermPrefix + area.Key);
        // Acts count from 0 and are shown from 1, so act 0 reads "Act 1". The tier is written as
        // it is.
        ActText.Text = $"Act {level.CurrentAct + 1}";
        TierText.Text = $"Tier: {level.CurrentTier}";
        // Hidden on the first area and when the same area is entered again, where "came from"
        // would name the place the hero is in.
        PreviousAreaText.Object.Active = level.PreviousAreaData is { } previous && previous != area;
        if (PreviousAreaText.Object.Active)
            PreviousAreaText.Text = Translate.T("Levels/CameFrom", AreaData.GetTranslatedAreaName(level.PreviousAreaData!.Key));

        // The old mode goes even if the next area has the same one, so each area starts with a
        // fresh mode and the slot doesn't collect them.
        Mode?.Object.Destroy();
        // Only these two modes have a template to instantiate here. For the others Mode is null,
        // and whoever reads it must be ready for that.
        Mode = level.CurrentGameMode switch
        {
            GameMode.ClearWaves => Template.Named("GameMode_ClearWaves").Instantiate(ModeSlot).Get<GameModeBase>(),
            GameMode.TimedBoss => Template.Named("GameMode_TimedBoss").Instantiate(ModeSlot).Get<GameModeBase>(),
            _ => null,
        };
    }

    [Template("DungeonUI")]
    private static void Build(SceneObject root)
    {
        // The sign lies over the game, so it must let taps through to it.
        root.Add(new CanvasGroup { BlocksPointer = false });
        var window = root.AddChild("Window", new Box { CoversWindow = true }).Object;
        var sign = HudLayout.AreaSign.Put(window.AddChild("Info", new Panel { Look = Palette.Chip with { Radius = 27f } }).Sized()).Object;
        sign.Add(new ColumnLayout { Padding = new Margins(24f, 9f), Alignment = Spot.Center });
        StepBackInFight.AddTo(sign);
        // Created before the numbers and the previous area, because the column stacks its children
        // in the order in which they are added.
        var name = AddText(sign, "CurrentArea", 34f, Palette.Gold);
        var numbers = sign.AddChild("Numbers", new RowLayout { Spacing = 18f, Alignment = Spot.Center }).Object;
        numbers.Active = false; // they are for developers: a player can't do anything with "Alvl: 1"
        root.Add(new DungeonUI
        {
            Sign = sign,
            PreviousAreaText = AddText(sign, "PreviousArea", 27f, Palette.Cream),
            CurrentAreaText = name,
            ActText = AddText(numbers, "Act", 27f, Palette.Cream),
            TierText = AddText(numbers, "Tier", 27f, Palette.Cream),
            AreaLevelText = AddText(numbers, "AreaLevel", 27f, Palette.Cream),
            ModeSlot = window.AddChild("Mode", new Box()).Object,
        });
    }

    /// <summary>
    /// Starts empty, as SetInfo writes the text later. Without wrapping, a long area name widens
    /// the sign and stays on one line.
    /// </summary>
    private static Label AddText(SceneObject parent, string name, float size, Color color) =>
        Kit.Label(parent, name, "", Letters.Caption with { Size = size, Wrap = false }, color);
}
