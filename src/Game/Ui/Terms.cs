using System.Collections.Concurrent;
using System.Collections.Frozen;
using System.Globalization;
using System.Text.Json;
using System.Text.RegularExpressions;
using Velmoor.Engine.Assets;
using Velmoor.Engine.Json;

namespace Velmoor.Game.Ui;

/// <summary>
/// The texts that players read, by term. Each language is a folder of <c>content/terms</c>; English has them all and
/// stands in where another language lacks one.
/// </summary>
public static class Terms
{
    internal const string English = "en";

    [SharedByAllGames] private static readonly ConcurrentDictionary<string, FrozenDictionary<string, string>> Known = new(StringComparer.Ordinal);

    /// <summary>Tells "Wishes/Title" and "Common_Confirm" from plain texts.</summary>
    [SharedByAllGames] private static readonly Regex TermPattern = new(@"^[A-Z][A-Za-z]+(/[A-Za-z][\w /]*|_[A-Z]\w*)$");

    [ThreadStatic] private static string? _language;

    [field: ThreadStatic]
    public static event Action? OnLanguageChanged;

    /// <summary>The codes of all languages that have texts of their own.</summary>
    [field: SharedByAllGames]
    public static IReadOnlyList<string> Languages { get; } =
        Content.List("terms", ".json").Select(static path => path.Split('/')[1]).Distinct().ToList();

    /// <summary>All terms, in the order of their files.</summary>
    public static IEnumerable<string> All => Read(English).Select(static term => term.Key);

    /// <summary>The code of the language that the game shows, such as "en".</summary>
    public static string Language
    {
        get => _language ?? English;
        set
        {
            if (value == Language)
                return;
            _language = value;
            OnLanguageChanged?.Invoke();
        }
    }

    /// <summary>The text of a term as it is written, or null when there is none.</summary>
    public static string? Find(string? term) =>
        term is null ? null : In(Language).GetValueOrDefault(term) ?? In(English).GetValueOrDefault(term);

    /// <summary>The language for somebody whose machine speaks so.</summary>
    public static string LanguageFor(CultureInfo culture) =>
        Languages.FirstOrDefault(language => language.Equals(culture.Name, StringComparison.OrdinalIgnoreCase))
        ?? Languages.FirstOrDefault(language => language.Split('-')[0] == culture.TwoLetterISOLanguageName)
        ?? English;

    /// <summary>Fails a test that would show a mistyped term. Players just see the key.</summary>
    internal static void ReportMissing(string termOrText)
    {
        if (GameHost.Current.Options.FailsOnErrors && TermPattern.IsMatch(termOrText))
            Log.Error($"[Terms] \"{termOrText}\" has no English text in content/terms/en (ask Terms.Find where a fallback is meant)");
    }

    private static FrozenDictionary<string, string> In(string language) =>
        Known.GetOrAdd(language, static language => Read(language).ToFrozenDictionary(StringComparer.Ordinal));

    private static IEnumerable<KeyValuePair<string, string>> Read(string language) => Content
        .List($"terms/{language}", ".json")
        .SelectMany(static file => Read(file, report: static mistake => Log.Error(mistake)));

    /// <summary>The texts of one file. A line that can't be read is reported, and the game does without.</summary>
    internal static Dictionary<string, string> Read(string file, Action<string> report)
    {
        var text = Content.Text(file)!;
        try
        {
            return ReadText(text);
        }
        catch (JsonException mistake)
        {
            report(DesignFile.Mistake(file, mistake).Message);
            return ReadText(BrokenJson.KeepLinesThatRead(text, static line => line.Split('"') is ["", var term, ..] ? $"\"{term}\": \"{term}\"" : ""));
        }

        static Dictionary<string, string> ReadText(string text) => JsonFormat.Rows.Read<Dictionary<string, string>>(text) ?? [];
    }
}
