using System.Collections.Concurrent;
using Velmoor.Engine.Assets;
using Velmoor.Engine.Drawing;
using Velmoor.Engine.Drawing.Effects;

namespace Velmoor.Game.Attacks.Looks;

/// <summary>
/// A family of looks as its file in content/attack-looks has it, at size 1. Colours are written as greys: #808080 stands for
/// the attack's own colour, lighter ones lead to white and darker ones to black.
/// </summary>
internal sealed record LookDesign
{
    [SharedByAllGames] private static readonly ConcurrentDictionary<LookFamily, LookDesign> Known = new();

    /// <summary>It covers ground, so its size is a radius.</summary>
    public bool Lies { get; init; }

    /// <summary>The recipe for attacks that name none.</summary>
    public string Prop { get; init; } = "";

    /// <summary>Metres along the prop's longest side; 0 for a family without props.</summary>
    public float PropSize { get; init; }

    /// <summary>Degrees a second by which the prop turns around each axis.</summary>
    public Vector3 Tumble { get; init; }

    public LookRibbons? Ribbons { get; init; }
    public LookMark[] Marks { get; init; } = [];
    public ParticleSettings[] Particles { get; init; } = [];

    public static LookDesign Of(LookFamily family) => Known.GetOrAdd(family, static key => DesignFile.Read<LookDesign>($"attack-looks/{key}.json"));

    [ContentCheck]
    private static IEnumerable<string> FindMistakes() => ContentCheck.TryEach(Enum.GetValues<LookFamily>(), static family => Of(family));
}

/// <param name="Colour">Takes the place of a shade where every attack has the same.</param>
internal sealed record LookMark(MarkForm Form, float Radius, Color Shade = default, Color? Colour = null);

/// <summary>Trails that are drawn by the look's own flight, or by going round its middle.</summary>
internal sealed record LookRibbons
{
    public required LookRibbon[] Each { get; init; }
    public float FadeSeconds { get; init; } = 0.25f;
    public float Adds { get; init; }
    public float DegreesPerSecond { get; init; }

    /// <summary>For how long they go round; 0 never stops.</summary>
    public float SweepSeconds { get; init; }
}

internal sealed record LookRibbon
{
    public Vector3 At { get; init; }
    public required float Width { get; init; }
    public required Color Shade { get; init; }
}
