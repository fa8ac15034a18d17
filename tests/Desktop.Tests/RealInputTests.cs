using System.Diagnostics;
using Velmoor.Engine.Ui;
using Velmoor.Engine.Windows;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Heroes;
using Velmoor.Game.Missions.Tutorial.Dialogue;
using Velmoor.Game.Startup;
using Velmoor.Game.Ui;

namespace Velmoor.Desktop.Tests;

/// <summary>The whole way from the display's mouse and keys to the hero's legs.</summary>
[Collection("One window at a time")]
public class RealInputTests
{
    private static readonly string Title = $"Velmoor{Environment.ProcessId}";

    [Fact]
    public void A_click_on_Start_leads_into_the_game_and_the_hero_walks_by_key_and_mouse()
    {
        Assert.SkipUnless(OperatingSystem.IsLinux(), "The hands are xdotool's");
        using var window = new GameWindow(Title, (768, 480), isFine: false);
        using var game = new GameHost(new GameOptions { Begin = window.Equip });
        Scene.Load(BootScene.Name);
        var id = Do($"search --sync --name {Title}");
        Do($"windowfocus --sync {id}");

        Play(() => Taps.FindTouchable("Start") is not null, "Start is offered");
        var offered = Time.Now;
        Play(() => Time.Now > offered + 0.5f, "it has been noticed");
        Do($"{PointAt(Taps.MiddleOf(Taps.FindTouchable("Start")!.Object))} click 1"); // down and up within one frame
        Play(() => MissionScene.IsPlaying && IsTalking(), "the hero stands on the quay and speaks");
        Play(() => !IsTalking(), "Enter ends the dialogue", eachTime: "key Return");

        var hero = PartyManager.Instance!.LeaderHeroPlayer!.Transform;
        var start = hero.Position;
        Do("keydown w");
        Play(() => Vector3.Distance(hero.Position, start) > 1f, "W moves the hero");
        Do("keyup w");
        var letGo = Time.Now;
        Play(() => Time.Now > letGo + 0.5f, "the keys have left the stick");

        var away = Vector3.Distance(hero.Position, start);
        Do($"{PointAt(Screen.Size / 2f)} mousedown 1");
        Play(() => Vector3.Distance(hero.Position, start) < away / 2f, "a drag leads the hero back", eachTime: "mousemove_relative 0 8");
        Do("mouseup 1");

        Do("key F11");
        Play(() => Scene.InPlay<HintMessage>().Any(hint => hint.Message.Contains("F11")), "full screen says how to leave it");

        string PointAt(Vector2 pixel) => $"mousemove --window {id} {(int)pixel.X} {(int)(Screen.Height - pixel.Y)}";

        void Play(Func<bool> hasHappened, string what, string? eachTime = null)
        {
            for (var frame = 0; !hasHappened(); frame++)
            {
                Assert.True(frame < 900, $"Waited in vain until {what}");
                if (eachTime is not null && frame % 5 == 4)
                    Do(eachTime);
                game.IsDrawing = frame % 10 == 0;
                window.Show(game, seconds: 1f / 30f);
            }
        }
    }

    private static bool IsTalking() => Scene.Find<TutorialPanel>() is not null;

    private static string Do(string command)
    {
        using var hand = Process.Start(new ProcessStartInfo("xdotool", command) { RedirectStandardOutput = true })!;
        return hand.StandardOutput.ReadToEnd().Trim();
    }
}
