using System.Collections.Concurrent;
using System.Collections.Frozen;
using System.Xml.Linq;
using Velmoor.Engine.Assets;
using Velmoor.Engine.Drawing.Models;

namespace Velmoor.Engine.Sprites;

/// <summary>
/// The icons of the game: drawings in content/icons, and a portrait of everybody in content/people. An icon is known by its
/// file's name; folders only sort them.
/// </summary>
public static class Icons
{
    /// <summary>What an icon of one shape is filled with.</summary>
    private const string Light = "#FFFBEF";

    private static readonly FrozenDictionary<string, (IconSprite Icon, string? File)> Known = Content.List("icons", ".svg")
        .Select(file => (Icon: new IconSprite(Path.GetFileNameWithoutExtension(file)), File: (string?)file))
        .Concat(RecipeBook.NamesIn("people").Select(person => (Icon: new IconSprite(person), File: (string?)null)))
        .ToFrozenDictionary(entry => entry.Icon.Name, StringComparer.Ordinal);

    [SharedByAllGames] private static readonly ConcurrentDictionary<string, bool> Colored = new();

    public static IEnumerable<string> Names => Known.Keys.Order(StringComparer.Ordinal);

    /// <summary>The icon of a name or of a path such as "SkillIcons/Barkskin", or null.</summary>
    public static IconSprite? Find(string path) => Known.GetValueOrDefault(path[(path.LastIndexOf('/') + 1)..]).Icon;

    [ContentCheck]
    private static IEnumerable<string> FindMistakes() =>
        ContentCheck.TryEach(Content.List("icons", ".svg"), static file => XDocument.Parse(Content.Text(file)!));

    internal static bool IsColored(string name) => Colored.GetOrAdd(name, static name =>
        DrawingOf(name) is not { } drawing || drawing.Replace(Light, "", StringComparison.OrdinalIgnoreCase).Contains("=\"#"));

    /// <summary>The drawing as SVG, or null for people: they have their picture taken.</summary>
    internal static string? DrawingOf(string name) => Known[name].File is { } file ? Content.Text(file) : null;
}
