using Velmoor.Game.Clock;
using Velmoor.Game.DevTools;
using Velmoor.Game.DevTools.WaysIn;

namespace Velmoor.Game.Tests.DevTools;

/// <summary>Every template wakes, plays two frames and goes without an error.</summary>
public class EveryTemplateTests
{
    private static readonly string[] PartsOfTheArena = ["GameUi", "GameCamera"];
    private static readonly string[] PartsOfTheGame = [.. PartsOfTheArena, "AccountManagers", "LevelManager", "GpsManager", "MenuButtons"];
    private static readonly string[] NeedAnArea = ["AreaSwitchController", "AreaView_AreaSelect"];

    /// <summary>None leans on what another has left behind, and a listener that it forgets is told under its name.</summary>
    [Fact]
    public void Each_in_a_fresh_game() => AssertNoneFails(except: [.. PartsOfTheArena, .. NeedAnArea], template =>
    {
        using var game = new GameHost();
        Arena.Open();
        game.Await(GameTimerManager.InitializeAsync());
        Play(game, template);
    });

    [Fact]
    public void All_in_the_running_game()
    {
        using var game = MissionScene.Play(20);
        AssertNoneFails(except: PartsOfTheGame, template => Play(game, template));
    }

    private static void Play(GameHost game, Template template)
    {
        var thing = template.Instantiate(new Vector3(500f, 0f, 500f));
        game.Step();
        game.Step();
        thing.Destroy();
        game.Step();
    }

    private static void AssertNoneFails(string[] except, Action<Template> play)
    {
        var faults = new List<string>();
        foreach (var template in Template.All.Where(template => IsAThing(template) && !except.Contains(template.Name)).OrderBy(template => template.Name))
        {
            if (Record.Exception(() => play(template)) is { } fault)
                faults.Add($"{template.Name}: {fault.Message}");
        }

        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    /// <summary>Scenes, galleries ("gallery:Pim") and areas have tests of their own.</summary>
    private static bool IsAThing(Template template) => !template.Name.Contains(':') && !template.Labels.Intersect(["Scene", "Area"]).Any();
}
