using System.Text.Json;
using System.Text.Json.Nodes;
using Velmoor.Engine.Assets;
using Velmoor.Engine.Drawing;
using Velmoor.Engine.Drawing.Effects;
using Velmoor.Engine.Json;

namespace Velmoor.Engine.Areas;

/// <summary>The set of a region, as its designer writes it in content/lands: what its ground, plants, light and air are like.</summary>
public sealed record Land
{
    /// <summary>The land that it begins with. What is written here replaces what stands there.</summary>
    public string? From { get; init; }

    /// <summary>The tones of the ground, which lie in soft patches: most of it, the light ones, the deep ones.</summary>
    public required Color[] Ground { get; init; }

    /// <summary>The tone of ground that nobody can reach.</summary>
    public required Color Beyond { get; init; }

    /// <summary>What the ground looks like from near.</summary>
    public Grain Grain { get; init; }

    /// <summary>How uneven the ground is beyond the ways, in metres.</summary>
    public float Roll { get; init; }

    /// <summary>
    /// How high rock rises behind the edge of the ground, in metres. Toward the camera it stays low. Below 0 the ground falls away
    /// behind a narrow ledge.
    /// </summary>
    public float Cliff { get; init; }

    /// <summary>What lies on the ground by name. Every land has a "trail", which ways have unless they say otherwise.</summary>
    public required Dictionary<string, Paint> Paints { get; init; }

    /// <summary>What covers the ground by itself.</summary>
    public Growth[] Grows { get; init; } = [];

    /// <summary>What shows where the walkable ground ends. The first band leaves no gaps.</summary>
    public EdgeBand[] Edge { get; init; } = [];

    /// <summary>The woods, rocks and heaps that fill the land behind the edge.</summary>
    public Wild[] Wilds { get; init; } = [];

    /// <summary>Loose groups of props. Areas place them like a single one.</summary>
    public Dictionary<string, Dictionary<string, Placement[]>> Groups { get; init; } = [];

    public WaterLook Water { get; init; } = new();

    /// <summary>The values of a <see cref="Drawing.Mood"/>.</summary>
    public JsonObject Mood { get; init; } = [];

    /// <summary>What a land wants otherwise than the rule makes it of its mood: <c>"Night": { "clouds": 0 }</c>.</summary>
    public Dictionary<Hour, JsonObject> Hours { get; init; } = [];

    /// <summary>What drifts through the air wherever one looks: leaves, snow, fireflies.</summary>
    public ParticleSettings[] Air { get; init; } = [];

    public required MapLook Map { get; init; }

    /// <summary>How it sounds when nobody does anything, such as "airs/Meadow".</summary>
    public string Sound { get; init; } = "";

    /// <summary>The piece of music that is played there.</summary>
    public string Music { get; init; } = "";

    /// <summary>The land of a file in content/areas.</summary>
    public static Land Of(string area) => Read(DesignFile.Read<AreaFile>($"areas/{area}.json").Land);

    internal static Land Read(string name)
    {
        var path = $"lands/{name}.json";
        try
        {
            return ReadValues(path).Deserialize<Land>(DesignFile.Options)!;
        }
        catch (JsonException mistake)
        {
            throw DesignFile.Mistake(path, mistake);
        }
    }

    /// <summary>A single prop, or all of a group.</summary>
    internal IEnumerable<PlacedProp> Stand(string name, Placement placement, Func<Vector2, float> heightAt)
    {
        if (!Groups.TryGetValue(name, out var group))
            return [PlacedProp.Stand(name, placement, heightAt)];

        var turn = Matrix3x2.CreateRotation(-(placement.Turn ?? 0f) * Angle.ToRadians);
        var size = placement.Size ?? 1f;
        return from entry in @group
               from member in entry.Value
               let at = member.At with { Place = placement.At.Place + Vector2.Transform(member.At.Place, turn) * size }
               let placed = new Placement { At = at, Turn = member.Turn + placement.Turn ?? member.Turn, Size = (member.Size ?? 1f) * size }
               select PlacedProp.Stand(entry.Key, placed, heightAt);
    }

    /// <param name="later">The files that begin with this one.</param>
    private static JsonObject ReadValues(string path, params string[] later)
    {
        if (later.Contains(path))
            throw new JsonException("it begins with itself");
        var values = DesignFile.Read<JsonObject>(path);
        if (values["from"] is not { } from)
            return values;
        var all = ReadValues($"lands/{from}.json", [.. later, path]);
        all.Merge(values);
        return all;
    }
}

/// <summary>Sand, planks, flagstones: how a stretch of ground is painted.</summary>
public sealed record Paint
{
    /// <summary>Two tones that mix in small patches.</summary>
    public required Color[] Colours { get; init; }

    public Grain Grain { get; init; } = Grain.Sand;

    /// <summary>How far it keeps from the edge of its stretch, in metres.</summary>
    public float Inset { get; init; }

    /// <summary>Metres across at most: a trail winds through the middle of a wide way.</summary>
    public float Widest { get; init; } = float.PositiveInfinity;

    /// <summary>How softly it ends, in metres.</summary>
    public float Blur { get; init; } = 0.45f;

    /// <summary>How crooked its edge is, in metres.</summary>
    public float Ragged { get; init; } = 1.2f;

    /// <summary>How much of the ground it covers, 0 to 1.</summary>
    public float Cover { get; init; } = 1f;
}

/// <summary>Small things that cover the ground: tufts, flowers, pebbles. Nobody bumps into them.</summary>
public sealed record Growth
{
    public required string Of { get; init; }

    /// <summary>The paint that it grows on. Left out: on bare ground.</summary>
    public string? On { get; init; }

    /// <summary>Metres from one to the next.</summary>
    public float Every { get; init; } = 2f;

    /// <summary>How much it keeps to patches, 0 to 1.</summary>
    public float Patchy { get; init; } = 0.5f;

    /// <summary>Only beyond the ground on which people walk.</summary>
    public bool Beyond { get; init; }
}

/// <summary>Large things that are strewn beyond the walkable ground, wherever they hide none of it.</summary>
public sealed record Wild
{
    /// <summary>A prop or a group.</summary>
    public required string Of { get; init; }

    /// <summary>Metres from one to the next.</summary>
    public float Every { get; init; } = 5f;

    /// <summary>How much it keeps to patches, 0 to 1.</summary>
    public float Patchy { get; init; }

    /// <summary>The least metres to walkable ground. They are only counted up to 6.</summary>
    public float From { get; init; } = 2f;

    /// <summary>And the most.</summary>
    public float To { get; init; } = float.PositiveInfinity;

    public float Size { get; init; } = 1f;

    /// <summary>It lies on water, and nowhere else.</summary>
    public bool Floats { get; init; }
}

public sealed record WaterLook
{
    public Color Shallow { get; init; } = Color.Hex(0x6FBFB8);
    public Color Deep { get; init; } = Color.Hex(0x2F7F94);

    /// <summary>The tone of its banks.</summary>
    public Color Shore { get; init; } = Color.Hex(0xB9A06B);
}

/// <summary>What the map shows around an area of this land: a few drawings on a wash of colour.</summary>
public sealed record MapLook
{
    /// <summary>An icon.</summary>
    public required string Drawing { get; init; }

    public required Color Wash { get; init; }
}
