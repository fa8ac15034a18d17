using Velmoor.Engine.Input;
using Velmoor.Engine.Ui;
using Velmoor.Engine.Windows;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Heroes;
using Velmoor.Game.Hud.Unlocks;
using Velmoor.Game.Items.RewardViews;
using Velmoor.Game.Levels.Views;
using Velmoor.Game.Missions.Tutorial;
using Velmoor.Game.Missions.Tutorial.Dialogue;
using Velmoor.Game.Startup;
using Velmoor.Game.Tests.Hud;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Tests.Missions;

/// <summary>A player in a lesson, who does only what the screen asks for, and to whom things happen.</summary>
internal sealed class Pupil : IDisposable
{
    private const float OutageSeconds = 20f; // longer than the shop waits

    private readonly AccountFolder _folder = new();
    private readonly string _scene;
    private float _lineBackAt;

    /// <summary>What asks for attention now: a kind of screen, or the name of what the hand points at. Null for nothing.</summary>
    public static string? Step =>
        Scene.Find<TutorialPanel>() is not null ? "dialogue"
        : PopUPMenuUI_NewFunctionUnlock.IsOpen ? "announcement"
        : Scene.Find<GetItemView>() is not null ? "reward"
        : Menus.PointedAt is { } target ? target.Name
        : Scene.Find<DragToMoveHint>() is not null && !UIController.HasOpenUI() ? "hint"
        : null;

    public static bool IsFree => Step is null && MissionScene.IsPlaying && !UIController.HasOpenUI() && TimeScale.Current > 0f
        && PartyManager.Instance!.LeaderHeroPlayer is { ActiveAndEnabled: true };

    public GameHost Game { get; private set; }

    /// <summary>Enter in place of taps. The pad's A arrives as Enter too.</summary>
    public bool UsesKeys { get; init; }

    public Pupil(string scene)
    {
        _scene = scene;
        Game = Start();
    }

    public void Dispose()
    {
        HostedServices.Host.Faults.IsOffline = false;
        Game.Dispose();
        _folder.Dispose();
    }

    public void Wait(int tenths = 2)
    {
        for (var i = 0; i < tenths; i++)
            Game.Step(0.1f);
        HostedServices.Host.Faults.IsOffline = Time.UnscaledNow < _lineBackAt;
    }

    public void Obey()
    {
        if (Step is "dialogue" or "reward" or "announcement" || (UsesKeys && Menus.PointedAt is not null))
            Game.Push(Key.Enter);
        else if (Menus.PointedAt is { } target)
            Game.TapAt(Taps.MiddleOf(target));
        else if (Step is "hint")
            Walk();
        else if (Scene.Find<GameOverView>() is null && UIController.HasOpenUI())
            Game.Push(Key.Escape);
        else
            TryTap(Taps.FindTouchable("Window/Close") is null ? "Respawn/GoBack" : "Window/Close");
    }

    public void TryTap(string name)
    {
        if (Taps.FindTouchable(name) is not null)
            Game.Tap(name);
    }

    /// <returns>Whether the hero has moved.</returns>
    public bool Walk() => Walk(Key.A) || Walk(Key.D);

    /// <summary>All over the window and on other keys, for as long as the step lasts.</summary>
    public void PressAnything()
    {
        var step = Step;
        foreach (var key in (Key[])[Key.Tab, Key.Backspace, Key.S])
            Game.Push(key);
        for (var i = 0; i < 48 && Step == step; i++) // from the top, for an early tap on the menu bar would skip a step
            Game.TapAt(new Vector2((i % 6 + 0.5f) / 6f * Screen.Width, (7.3f - i / 6) / 7.6f * Screen.Height));
    }

    public void LoseLine() => (_lineBackAt, HostedServices.Host.Faults.IsOffline) = (Time.UnscaledNow + OutageSeconds, true);

    public void Restart()
    {
        Game.Dispose();
        Game = Start();
    }

    private bool Walk(Key key)
    {
        var hero = PartyManager.Instance!.LeaderHeroPlayer!.Transform;
        var start = hero.Position;
        Controls.Press(key);
        Wait(3);
        Controls.Release(key);
        return Vector3.Distance(start, hero.Position) > 0.1f;
    }

    private GameHost Start()
    {
        var game = new GameHost(_folder.Options);
        Scene.Load(_scene);
        game.RunUntil(() => MissionScene.IsPlaying);
        return game;
    }
}
