using Velmoor.Engine.Input;
using Velmoor.Engine.Ui;
using Velmoor.Engine.Windows;
using Velmoor.Game.DevTools.Autoplay;
using Velmoor.Game.DevTools.Autoplay.Screens;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Heroes;
using Velmoor.Game.Levels;
using Velmoor.Game.Save;
using Velmoor.Game.Startup;
using Velmoor.Game.Tests.Missions;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Tests.Restless;

/// <summary>Proves that a player who has calmed down gets back into play: by the test player's hands, on a good line.</summary>
internal sealed class WayBack(GameHost game)
{
    private const float SecondsAllowed = 240f;

    /// <summary>For the questions that Escape doesn't answer.</summary>
    private static readonly IReadOnlyList<string> Answers = ["Join", "Retry", "Continue"];

    private readonly Hands _hands = new();

    private static string Situation =>
        $"playing {MissionScene.IsPlaying}, in {LevelManager.Instance?.CurrentAreaData?.Key}, time scale {TimeScale.Current}, "
        + $"hero dead {PartyManager.Instance?.LeaderHeroPlayer?.IsDead}, a view open {UIController.HasOpenUI()}, "
        + $"in the middle {Hits.TopAt(new Vector2(Screen.Width, Screen.Height) / 2f)?.Object}, shown: "
        + string.Join(", ", Scene.Get<UIController>().Layers.SelectMany(layer => layer.Object.Children).Where(view => view.Active).Select(view => view.Name));

    public void Walk()
    {
        var faults = HostedServices.Host.Faults;
        (faults.IsOffline, faults.LosesAnswers, faults.Delay) = (false, false, TimeSpan.Zero);
        Controls.ReleaseAll();

        for (var end = Time.UnscaledNow + SecondsAllowed; !IsBackInPlay();)
        {
            if (Time.UnscaledNow > end)
                Assert.Fail($"There is no way back into play: {Situation}; {_hands}");
        }

        Assert.True(game.Await(SaveHandler.FlushPendingWritesAsync(), SecondsAllowed).CompletedSuccessfully, "The database refuses the player's changes");
    }

    private bool IsBackInPlay()
    {
        game.Run(0.5f);
        if (MissionScene.IsPlaying && !UIController.HasOpenUI() && FollowsStick())
            return true;

        game.Await(_hands.AnswerInterruptionAsync());
        if (Answers.FirstOrDefault(name => Taps.FindTouchable(name) is not null) is { } answer)
            game.Tap(answer);
        if (UIController.HasOpenUI())
            game.Push(Key.Escape);
        return false;
    }

    private bool FollowsStick()
    {
        foreach (var direction in (Vector3[])[Vector3.UnitX, -Vector3.UnitX, Vector3.UnitZ])
        {
            if (PartyManager.Instance!.LeaderHeroPlayer is not { IsDead: false } hero)
                return false;

            var start = hero.Transform.Position;
            Legs.Steer(direction);
            game.Run(0.3f);
            Legs.Steer(Vector3.Zero);
            if (hero.Exists() && Vector3.Distance(hero.Transform.Position, start) > 0.5f)
                return true;
        }

        return false;
    }
}
