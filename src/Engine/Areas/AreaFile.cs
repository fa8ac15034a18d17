using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.Json.Serialization;

namespace Velmoor.Engine.Areas;

/// <summary>An area as its designer writes it in content/areas. Metres, x east, z north, angles in degrees.</summary>
public sealed record AreaFile
{
    /// <summary>The file in content/lands with its ground, plants and light.</summary>
    public required string Land { get; init; }

    /// <summary>Where people walk.</summary>
    public required Ground[] Ground { get; init; }

    /// <summary>Paint on the ground, without a way.</summary>
    public PaintedStretch[] Paints { get; init; } = [];

    public Hill[] Hills { get; init; } = [];
    public Water[] Water { get; init; } = [];

    /// <summary>Props that stand in a row, such as fences: for each the lines along which they stand.</summary>
    public Dictionary<string, MapPoint[][]> Walls { get; init; } = [];

    /// <summary>Props, and groups of the land, with all their places.</summary>
    public Dictionary<string, Placement[]> Props { get; init; } = [];

    /// <summary>The points to which missions lead, by their number from 0. The first is where a hero enters. New ones go to the end.</summary>
    public required Thing[] Places { get; init; }

    /// <summary>Everything else that is made from a template.</summary>
    public Thing[] Things { get; init; } = [];

    /// <summary>What differs from the mood of its land.</summary>
    public JsonObject Mood { get; init; } = [];
}

/// <summary>A stretch of ground on which people walk.</summary>
public sealed record Ground : PaintedStretch
{
    /// <summary>A prop that lies across all along the way and carries it over water and gaps: planks, steps.</summary>
    public string? Deck { get; init; }
}

public record PaintedStretch : Stretch
{
    /// <summary>A paint of the land; "" leaves the ground bare.</summary>
    public string Paint { get; init; } = "trail";
}

/// <summary>A round rise of the ground beside the ways; a hollow when its height is negative.</summary>
public sealed record Hill(MapPoint At, float Radius, float Height);

public sealed record Water : Stretch
{
    /// <summary>The height of its surface.</summary>
    public float Level { get; init; } = -0.35f;
}

/// <summary>Where a prop stands or floats: its spot alone, or an object with more to say. A height counts from there.</summary>
[JsonConverter(typeof(Converter))]
public sealed record Placement
{
    public required MapPoint At { get; init; }

    /// <summary>Left out, it looks toward the camera, and what grows looks any way.</summary>
    public float? Turn { get; init; }

    public float? Size { get; init; }

    private sealed class Converter : JsonConverter<Placement>
    {
        public override Placement Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options)
        {
            if (reader.TokenType == JsonTokenType.StartArray)
                return new Placement { At = JsonSerializer.Deserialize<MapPoint>(ref reader, options) };
            var written = JsonSerializer.Deserialize<Written>(ref reader, options)!;
            return new Placement { At = written.At, Turn = written.Turn, Size = written.Size };
        }

        public override void Write(Utf8JsonWriter writer, Placement value, JsonSerializerOptions options) => throw new NotSupportedException();

        private sealed record Written
        {
            public required MapPoint At { get; init; }
            public float? Turn { get; init; }
            public float? Size { get; init; }
        }
    }
}

/// <summary>An object of an area. Without a template it is only a named place.</summary>
public sealed record Thing
{
    internal const float TowardCamera = 180f; // south

    /// <summary>Its name, by which others refer to it.</summary>
    public string Id { get; init; } = "";

    public string? Template { get; init; }

    /// <summary>Its height counts from the ground.</summary>
    public required MapPoint At { get; init; }

    public float Turn { get; init; } = TowardCamera;

    public float Size { get; init; } = 1f;

    /// <summary>Designer values by component: "Gate.OpenSeconds". One that is an object or component is named by its id.</summary>
    public Dictionary<string, JsonElement> Set { get; init; } = [];

    /// <summary>What its designer events call: "Lever.OnPulled": ["north gate: Gate.Open"].</summary>
    public Dictionary<string, string[]> On { get; init; } = [];
}
