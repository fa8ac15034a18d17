using Velmoor.Engine.Assets;
using Velmoor.Engine.Pathfinding;
using Velmoor.Game.Actors;
using Velmoor.Game.DevTools;
using Velmoor.Game.Levels;

namespace Velmoor.Game.Tests.Levels;

/// <summary>Pushes the hero into all corners and gaps of every area. From each of them a second on the stick must lead out.</summary>
public class TightSpotTests
{
    private const int FramesPerSecond = 30;

    [Fact]
    public void No_gap_holds_the_hero()
    {
        using var game = new GameHost();
        Arena.Open().Active = false;
        var hero = Arena.AddHero();
        game.Step(1f / FramesPerSecond);
        var mistakes = new List<string>();
        foreach (var template in Assets.WithLabel("Area"))
        {
            var area = Area.Instantiate(template);
            hero.Agent.Warp(area.SpawnPoint.Position);
            mistakes.AddRange(FindTightSpots(hero).Where(spot => !GetsOut(hero, spot)).Select(spot => $"{template.Name}: {spot} holds him"));
            area.Object.Active = false;
        }

        Assert.True(mistakes.Count == 0, string.Join('\n', mistakes));
    }

    /// <summary>Where he ends up who runs straight on from anywhere.</summary>
    private static IEnumerable<Vector3> FindTightSpots(HeroPlayer hero)
    {
        const float Spacing = 0.4f;
        var known = new HashSet<(float, float)>();
        for (var x = -70f; x < 70f; x += Spacing)
        {
            for (var z = -40f; z < 130f; z += Spacing)
            {
                var start = new Vector3(x, 0f, z);
                if (!Navigation.Sample(start, 0.05f, out _))
                    continue;

                foreach (var way in Ways(4).Where(way => Navigation.RayCast(start, start + way * Spacing, out _)))
                {
                    hero.Agent.Warp(start);
                    for (var stride = 0; stride < 20; stride++)
                        hero.Agent.Move(way * 0.25f);

                    var end = hero.Transform.Position;
                    if (known.Add((MathF.Round(end.X * 2f), MathF.Round(end.Z * 2f))))
                        yield return end;
                }
            }
        }
    }

    private static bool GetsOut(HeroPlayer hero, Vector3 spot) => Ways(16).Any(way =>
    {
        hero.Agent.Warp(spot);
        for (var frame = 0; frame < FramesPerSecond; frame++)
            hero.Dragging(way);
        return Vector3.Distance(spot, hero.Transform.Position) > 1.5f;
    });

    private static IEnumerable<Vector3> Ways(int count) =>
        Enumerable.Range(0, count).Select(i => Vector3.Transform(Vector3.UnitZ, Angle.AroundUp(i * 360f / count)));
}
