using Velmoor.Game.DevTools.WaysIn;

namespace Velmoor.Game.Tests.DevTools;

public class EveryTemplateTests
{
    /// <summary>Scenes, areas and the boot scene's own managers have tests of their own.</summary>
    [Fact]
    public void Every_template_wakes_plays_two_frames_and_goes_without_an_error()
    {
        using var game = MissionScene.Play(20);
        var inPlay = Scene.FindAll<Transform>().Select(place => place.Object.Template).Where(template => template?.Name is "GameUi" or "GameCamera" or "LevelManager" or "GpsManager").ToHashSet();
        var faults = new List<string>();
        foreach (var template in Template.All.Where(template => !template.Labels.Intersect(["Scene", "Area"]).Any() && !inPlay.Contains(template)).OrderBy(template => template.Name))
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
}
