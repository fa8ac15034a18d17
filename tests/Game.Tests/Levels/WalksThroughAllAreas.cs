using Velmoor.Engine.Pathfinding;

namespace Velmoor.Game.Tests.Levels;

public class WalksThroughAllAreas
{
    /// <summary>Landmarks that nobody can walk up to.</summary>
    private static readonly string[] SeenFromAfar = ["giant cap", "drowned street lamp", "frozen fountain", "crane", "chimneys", "sea"];

    public static TheoryData<string> Areas => [.. Template.All.Where(template => template.Labels.Contains("Area")).Select(template => template.Name)];

    [Theory]
    [MemberData(nameof(Areas))]
    public void Every_exit_and_place_can_be_reached_from_the_entry(string area)
    {
        using var game = new GameHost();
        var places = game.Instantiate(area).FindChild("Places")!.Children;
        var hero = new SceneObject("Hero").Add(new NavAgent { Speed = 40f });
        foreach (var place in places.Where(place => !SeenFromAfar.Contains(place.Name)))
        {
            Assert.True(hero.Warp(places[0].Transform.Position), "the entry lies off the ground");
            hero.Destination = place.Transform.Position;
            for (var frame = 0; frame < 600 && hero.RemainingDistance > 0.01f; frame++)
                game.Step();
            var left = Vector3.Distance(hero.Transform.Position, place.Transform.Position);
            Assert.True(left < 1.5f, $"{area}: \"{place.Name}\" stays {left:0.0} m away");
        }
    }
}
