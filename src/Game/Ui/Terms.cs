using System.Collections.Concurrent;
using System.Collections.Frozen;
using System.Text.Json;
using Velmoor.Engine.Assets;
using Velmoor.Engine.Json;

namespace Velmoor.Game.Ui;

/// <summary>
/// The texts that players read, by term. Each language is a folder of <c>content/terms</c>; English has them all and
/// stands in where another language lacks one.
/// </summary>
public static class Terms
{
    private const string English = "en";

    [SharedByAllGames] private static readonly ConcurrentDictionary<string, FrozenDictionary<string, string>> Languages = new(StringComparer.Ordinal);

    [ThreadStatic] private static string? _language;

    [field: ThreadStatic]
    public static event Action? OnLanguageChanged;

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

    private static FrozenDictionary<string, string> In(string language) => Languages.GetOrAdd(language, static language => Content
        .List($"terms/{language}", ".json")
        .SelectMany(file => Read(file, report: mistake => Log.Error(mistake)))
        .ToFrozenDictionary(StringComparer.Ordinal));

    /// <summary>The texts of one file. One that can't be read is reported, and the game does without.</summary>
    internal static Dictionary<string, string> Read(string file, Action<string> report)
    {
        try
        {
            return JsonFormat.Rows.Read<Dictionary<string, string>>(Content.Text(file)!) ?? [];
        }
        catch (JsonException mistake)
        {
            report(DesignFile.Mistake(file, mistake).Message);
            return [];
        }
    }
}
