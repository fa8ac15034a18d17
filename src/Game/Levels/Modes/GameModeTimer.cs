using Velmoor.Engine.Sprites;
using Velmoor.Engine.Ui;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Levels.Modes;

/// <summary>A bar that runs out, with a clock riding on its end and the time beside it.</summary>
public sealed class GameModeTimer : Component
{
    private const float HurrySeconds = 15f;
    private static readonly Color Calm = Color.Hex(0xF7B23E);
    private static readonly Color Hurry = Color.Hex(0xF2564A);

    private int _shownSeconds = -1;

    public required Image FillBar { get; init; }
    public required Box HourGlassBar { get; init; }
    public required Label TimeText { get; init; }

    public static GameModeTimer Add(SceneObject parent)
    {
        var timer = parent.AddChild("Timer", new Box()).Filling(0f).Object;
        var track = timer.AddChild("Track", new Panel { Look = Palette.Track, CatchesPointer = false }).Sized(420f, 60f).At(Spot.Left).Object;
        var way = track.AddChild("Way", new Box()).Filling(6f).Object;
        return timer.Add(new GameModeTimer
        {
            FillBar = way.AddChild("Fill", new Image { Sprite = new PanelSprite(24f), Color = Calm, CatchesPointer = false }),
            HourGlassBar = Kit.Icon(way, "Clock", "TimerIcon", 78f).Box,
            TimeText = Kit.Label(timer, "Time", "", Letters.Caption with { Wrap = false }, Palette.Cream, outline: 4f)
                .Sized(140f, 60f).At(Spot.Right),
        });
    }

    public void UpdateTimeUI(float timeRemaining, float totalTime)
    {
        var ratio = timeRemaining / totalTime;
        FillBar.Box.AnchorMax = new Vector2(ratio, 1f);
        HourGlassBar.AnchorMin = HourGlassBar.AnchorMax = new Vector2(ratio, 0.5f);
        if ((int)timeRemaining == _shownSeconds)
            return;

        _shownSeconds = (int)timeRemaining;
        TimeText.Text = timeRemaining.GetDisplayTime();
        FillBar.Color = timeRemaining < HurrySeconds ? Hurry : Calm;
    }
}
