using System.Collections.Concurrent;
using SkiaSharp;
using Svg.Skia;

namespace Velmoor.Engine.Sprites;

/// <summary>
/// The drawings of content/icons, to be drawn at any size. Each takes about a millisecond to read, and a new screen shows dozens:
/// so another thread reads them ahead. A game without a window draws none.
/// </summary>
public static class IconDrawings
{
    [SharedByAllGames] private static readonly ConcurrentDictionary<string, SKPicture> Known = new();

    /// <summary>The very first one takes a hundred times as long as the others.</summary>
    public static void ReadAhead(string icon) => Find(icon);

    public static void ReadAllAhead()
    {
        foreach (var icon in Icons.Names)
            Find(icon);
    }

    /// <summary>Null for people: they have their picture taken.</summary>
    internal static SKPicture? Find(string icon)
    {
        if (Known.TryGetValue(icon, out var known))
            return known;
        return Icons.DrawingOf(icon) is { } svg ? Known.GetOrAdd(icon, Read(icon, svg)) : null;
    }

    private static SKPicture Read(string icon, string svg) =>
        SKSvg.CreateFromSvg(svg).Picture ?? throw new InvalidDataException($"{icon}.svg shows nothing");
}
