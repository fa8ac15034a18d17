using Velmoor.Game.DevTools.WaysIn;

namespace Velmoor.Game.Tests.DevTools;

public class EveryTemplateTests
{
    private static readonly string[] OnceInAGame = ["GameUi", "GameCamera", "LevelManager", "GpsManager", "MenuButtons"];

    [Fact]
    public void Every_template_wakes_plays_two_frames_and_goes_without_an_error()
    {
        using var game = MissionScene.Play(20);
        var faults = new List<string>();
        foreach (var template in Template.All.Where(IsAThing).OrderBy(template => template.Name))
        {
            var fault = Record.Exception(() =>
            {
                var thing = template.Instantiate(new Vector3(500f, 0f, 500f));
                game.Step();
                game.Step();
                thing.Destroy();
                game.Step();
            });
            if (fault is not null)
                faults.Add($"{template.Name}: {fault.Message}");
        }

        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    /// <summary>Scenes, galleries ("gallery:Pim") and areas have tests of their own.</summary>
    private static bool IsAThing(Template template) =>
        !template.Name.Contains(':') && !template.Labels.Intersect(["Scene", "Area"]).Any() && !OnceInAGame.Contains(template.Name);
}
