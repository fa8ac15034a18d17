using Velmoor.Engine.Ui;
using Velmoor.Game.Levels.Modes;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Levels.Views;

/// <summary>The part of the HUD that belongs to an area. It makes the area's game mode, which shows its waves or its clock here.</summary>
public sealed class DungeonUI : Component
{
    // These hold keys and numbers from 0, so players don't get to see them.
    public required Label TierText { get; init; }
    public required Label ActText { get; init; }
    public required Label AreaLevelText { get; init; }
    public required Label CurrentAreaText { get; init; }
    public required Label PreviousAreaText { get; init; }

    public required SceneObject ModeSlot { get; init; }

    /// <summary>Null in an area that is played by its camps.</summary>
    public GameModeBase? Mode { get; private set; }

    /// <summary>For a mode without a template, which builds its own view.</summary>
    public static T CreateRuntimeGameMode<T>(SceneObject parent, string objectName) where T : GameModeBase, new() =>
        parent.AddChild(objectName, new Box()).Sized(100f, 100f).At(Spot.Top).Object.Add<T>();

    public void SetInfo()
    {
        var level = LevelManager.Instance!;
        var area = level.CurrentAreaData!;
        AreaLevelText.Text = $"Alvl: {area.AreaLevel}";
        CurrentAreaText.Text = area.Key;
        ActText.Text = $"Act {level.CurrentAct + 1}";
        PreviousAreaText.Text = level.PreviousAreaData?.Key ?? PreviousAreaText.Text;
        TierText.Text = $"Tier: {level.CurrentTier}";

        Mode?.Object.Destroy();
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
        root.Add(new CanvasGroup { BlocksPointer = false });
        var info = Kit.In(root.AddChild("Info"));
        info.Object.Active = false;
        root.Add(new DungeonUI
        {
            TierText = info.Text("", "Tier"),
            ActText = info.Text("", "Act"),
            AreaLevelText = info.Text("", "AreaLevel"),
            CurrentAreaText = info.Text("", "CurrentArea"),
            PreviousAreaText = info.Text("", "PreviousArea"),
            ModeSlot = root.AddChild("Mode", new Box()).Object,
        });
    }
}
