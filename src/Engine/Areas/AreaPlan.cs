using System.Collections.Concurrent;
using System.Text.Json;
using System.Text.Json.Nodes;
using Velmoor.Engine.Assets;
using Velmoor.Engine.Drawing;
using Velmoor.Engine.Drawing.Models;
using Velmoor.Engine.Json;
using Velmoor.Engine.Pathfinding;

namespace Velmoor.Engine.Areas;

/// <summary>An area worked out from its file and its land. All games of the process share it.</summary>
internal sealed class AreaPlan
{
    [SharedByAllGames] private static readonly ConcurrentDictionary<string, AreaPlan> Known = new();

    public AreaPlan(string path, AreaFile area, Land land)
    {
        Land = land;
        Path = path;
        File = area;
        Terrain = new Terrain(area, land);
        Relief = Terrain.AreWaysLevel ? null : new Relief(Terrain);
        Painter = new GroundPainter(land, Terrain, area);
        Moods = [.. Enum.GetValues<Hour>().Select(hour => MoodAt(hour, land, area.Mood))];
        Outlines = [.. area.Ground.SelectMany(ground => ground.Outlines())];
        Props =
        [
            .. from entry in area.Props
               where land.Groups.ContainsKey(entry.Key) || IsProp(entry.Key, "props")
               from placement in entry.Value
               from prop in land.Stand(entry.Key, placement, Terrain.StandHeight)
               select prop,
        ];
        Rows =
        [
            .. from entry in area.Walls
               where IsProp(entry.Key, "walls")
               from line in entry.Value
               select new PropRow(entry.Key, line, Terrain.StandHeight),
            .. Decks(area.Ground.Where(ground => ground.Deck is not null && IsProp(ground.Deck, "ground, deck")).ToArray()),
        ];
        var paints = area.Ground.Concat(area.Paints).Select(stretch => stretch.Paint).Distinct();
        foreach (var paint in paints.Where(paint => paint.Length > 0 && !land.Paints.ContainsKey(paint)))
            Mistakes.Add($"{path}, \"{paint}\": lands/{area.Land}.json has no such paint; it has {string.Join(", ", land.Paints.Keys)}");
        Obstacles = [.. Props.SelectMany(static prop => prop.Feet()).Concat(Rows.SelectMany(row => row.Feet())).Where(IsInTheWay)];

        var clearance = new Clearance(area, Terrain, Props);
        Undergrowth = new Undergrowth(land, Terrain, Painter, clearance);
        Edge = AreAllKnown(land) ? [.. new Edging(land, Terrain, clearance).Along(Outlines)] : [];
    }

    /// <summary>The file, for messages.</summary>
    public string Path { get; }

    /// <summary>What is wrong in it, for its author.</summary>
    public List<string> Mistakes { get; } = [];

    public AreaFile File { get; }
    public Land Land { get; }
    public Terrain Terrain { get; }

    /// <summary>Null where all ways are level.</summary>
    public Relief? Relief { get; }

    public GroundPainter Painter { get; }
    public Undergrowth Undergrowth { get; }

    /// <summary>By <see cref="Hour"/>.</summary>
    public Mood[] Moods { get; }

    public Vector2[][] Outlines { get; }
    public PlacedProp[] Props { get; }

    /// <summary>What lines the walkable ground. It stands beside it, and so blocks nothing.</summary>
    public PlacedProp[] Edge { get; }

    public PropRow[] Rows { get; }
    public Vector2[][] Obstacles { get; }

    public static AreaPlan Of(string path) => Known.GetOrAdd(path, static path =>
    {
        var area = DesignFile.Read<AreaFile>(path);
        var land = Land.Read(area.Land);
        try
        {
            return new AreaPlan(path, area, land);
        }
        catch (JsonException mistake) // a mood is read once area and land are put together
        {
            throw DesignFile.Mistake($"{path} or lands/{area.Land}.json, mood", mistake);
        }
    });

    /// <summary>All areas but those whose files have told their mistakes when they were read.</summary>
    public static IEnumerable<AreaPlan> Readable()
    {
        foreach (var path in Content.List("areas", ".json"))
        {
            AreaPlan plan;
            try
            {
                plan = Of(path);
            }
            catch (InvalidDataException)
            {
                continue;
            }

            yield return plan;
        }
    }

    /// <summary>Where a hero can walk once all gates are open. Null where there is no ground at all.</summary>
    public NavMesh? BuildMesh()
    {
        const float AgentRadius = 0.4f;
        var ground = new NavMeshBuilder(AgentRadius);
        foreach (var outline in Outlines)
            ground.AddGround(outline);
        foreach (var foot in Obstacles)
            ground.AddObstacle(foot);
        return ground.Build();
    }

    private static Mood MoodAt(Hour hour, Land land, JsonObject area)
    {
        var values = land.Mood.DeepClone().AsObject();
        values.Merge(area);
        var mood = HourFilter.Apply(hour, values.Deserialize<Mood>(DesignFile.Options)!);
        if (land.Hours.TryGetValue(hour, out var own))
        {
            values = JsonSerializer.SerializeToNode(mood, DesignFile.Options)!.AsObject();
            values.Merge(own);
            mood = values.Deserialize<Mood>(DesignFile.Options)!;
        }

        return mood.Contour.A > 0 ? mood : mood with { Contour = ContourOn(land.Ground[0], mood) };
    }

    /// <summary>Dark on bright ground, pale on dark ground.</summary>
    private static Color ContourOn(Color ground, Mood mood)
    {
        const float Dusk = 0.12f;
        var light = Brightness(mood.Sun * mood.Floor) * mood.SunStrength * 0.8f + Brightness(mood.Sky * mood.Floor) * mood.SkyStrength;
        return Brightness(ground) * light > Dusk ? Color.Hex(0x2A1C24) : Color.Hex(0xE6DCC8);

        static float Brightness(Color color) => MathF.Pow((0.3f * color.R + 0.59f * color.G + 0.11f * color.B) / 255f, 2.2f);
    }

    /// <summary>Decks end a step onto firm ground. Where they meet, the first one goes through, and the others end below its edge.</summary>
    private IEnumerable<PropRow> Decks(Ground[] decks) =>
        from entry in decks.Index()
        let deck = entry.Item
        let earlier = decks[..entry.Index]
        let sunk = entry.Index > 0 ? 0.03f : 0f
        select new PropRow(deck.Deck!, deck.WholeWay(), place => Terrain.WalkHeight(place) - sunk, deck.Width,
            place => Terrain.Beyond(place, withDecks: false) > -0.8f && !earlier.Any(other => other.DistanceTo(place, out _) < -0.5f));

    private bool AreAllKnown(Land land) => land.Edge.SelectMany(band => band.Of.Concat(band.Low).Concat(band.Shore))
        .Concat(land.Wilds.Select(wild => wild.Of)).Concat(land.Grows.Select(growth => growth.Of))
        .Where(name => name.Length > 0)
        .SelectMany(name => land.Groups.TryGetValue(name, out var group) ? [.. group.Keys] : new[] { name })
        .All(name => IsProp(name, $"lands/{File.Land}.json"));

    private bool IsProp(string name, string where)
    {
        if (RecipeBook.Has(name))
            return true;
        Mistakes.Add($"{Path}, {where}, \"{name}\": there is no such prop");
        return false;
    }

    /// <summary>Most things stand beside the ways: leaving them out makes the walkable ground much simpler.</summary>
    private bool IsInTheWay(Vector2[] foot)
    {
        const float Near = 1f;
        for (var i = 0; i < foot.Length; i++)
        {
            var (from, to) = (foot[i], foot[(i + 1) % foot.Length]);
            var steps = (int)(Vector2.Distance(from, to) / Near) + 1;
            for (var step = 0; step < steps; step++)
            {
                if (Terrain.Beyond(Vector2.Lerp(from, to, (float)step / steps)) < Near * 0.5f)
                    return true;
            }
        }

        return false;
    }
}
