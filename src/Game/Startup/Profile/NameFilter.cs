using System.Globalization;
using System.Text;
using System.Text.RegularExpressions;
using Velmoor.Engine.Assets;

namespace Velmoor.Game.Startup.Profile;

/// <summary>What no player may be called, from <c>content/settings/NameFilter.json</c>. Case never matters.</summary>
public sealed record NameFilter
{
    public static NameFilter Current => Assets.Load<NameFilter>(nameof(NameFilter))!;

    /// <summary>Regular expressions, in groups for those who keep the list.</summary>
    public required Dictionary<string, string[]> Patterns { get; init; }

    /// <summary>For devices that speak Portuguese, where "kkk" is laughter.</summary>
    public required string[] InPortuguese { get; init; }

    public required string[] OutsidePortuguese { get; init; }

    /// <summary>Plain texts.</summary>
    public required string[] Phrases { get; init; }

    /// <param name="language">The device's, in two letters.</param>
    public bool Accepts(string name, string language)
    {
        var patterns = Patterns.Values.SelectMany(group => group).Concat(language == "pt" ? InPortuguese : OutsidePortuguese);
        return name.EnumerateRunes().Any(IsSeenByAll)
            && !Regex.IsMatch(name, string.Join('|', patterns), RegexOptions.IgnoreCase | RegexOptions.CultureInvariant)
            && !Phrases.Any(phrase => name.Contains(phrase, StringComparison.OrdinalIgnoreCase));
    }

    /// <summary>Many machines can't show an emoji.</summary>
    private static bool IsSeenByAll(Rune letter) => !Rune.IsWhiteSpace(letter) && Rune.GetUnicodeCategory(letter)
        is not (UnicodeCategory.OtherSymbol or UnicodeCategory.ModifierSymbol or UnicodeCategory.Format or UnicodeCategory.NonSpacingMark);

    [ContentCheck]
    private static IEnumerable<string> FindMistakes() => ContentCheck.TryEach(["settings/NameFilter.json"], static _ =>
    {
        if (!Current.Accepts("Nikea", "en") || !Current.Accepts("Nikea", "pt"))
            throw new FormatException("it refuses even harmless names");
    });
}
