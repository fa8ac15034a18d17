using Velmoor.Engine.Drawing;
using Velmoor.Engine.Drawing.Cameras;
using Velmoor.Engine.Drawing.Models;
using Velmoor.Game.Actors;

namespace Velmoor.Game.DevTools.Outings;

/// <summary>Fills the square of Mossgate with people who hit each other: <c>brawl</c> is what the figures under "How fast" speak of.</summary>
public static class Brawl
{
    private const float Gap = 1.15f;

    [Template("brawl", Labels = "Scene")]
    private static void Build(SceneObject root) => Build(root, count: 150);

    public static void Build(SceneObject root, int count)
    {
        var square = Template.Named("Area0").Instantiate(root).FindChild("Places/fountain")?.Transform.Position ?? new Vector3(0f, 0f, 30f);
        string[] cast = [.. RecipeBook.NamesIn("people/heroes"), .. RecipeBook.NamesIn("people/foes")];
        var columns = (int)MathF.Ceiling(MathF.Sqrt(count * 0.6f));
        Brawler? waiting = null;
        for (var i = 0; i < count; i++)
        {
            var place = square + new Vector3((i % columns - columns * 0.5f) * Gap, 0f, (i / columns - count / columns * 0.5f) * Gap);
            var body = root.AddChild(cast[i % cast.Length]);
            body.Transform.LocalPosition = place;
            People.AddBody(body, cast[i % cast.Length]);
            var brawler = body.Add(new Brawler { Opponent = waiting });
            if (waiting is not null)
                waiting.Opponent = brawler;
            waiting = waiting is null ? brawler : null;
        }

        var middle = root.AddChild("Middle");
        middle.Transform.LocalPosition = square;
        root.AddChild("Camera", new Camera()).Object.Add(new FollowCamera { Follow = middle.Transform });
    }
}
