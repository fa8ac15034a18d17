using System.Text.RegularExpressions;
using QV.GameActors;
using Velmoor.Engine.Assets;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Data.Checks;

/// <summary>Finds texts that stand twice, and placeholders that nothing fills. It needs the tables.</summary>
internal static partial class TermCheck
{
    public static List<string> FindMistakes()
    {
        var mistakes = new List<string>();
        var files = new Dictionary<string, string>();
        foreach (var file in Content.List("terms", ".json"))
        {
            foreach (var (term, text) in Terms.Read(file, mistakes.Add))
            {
                var language = file.Split('/')[1];
                if (!files.TryAdd($"{language} {term}", file))
                    mistakes.Add($"{file}, \"{term}\": {files[$"{language} {term}"]} has it too");
                if (!files.ContainsKey($"{Terms.English} {term}")) // which comes first
                    mistakes.Add($"{file}, \"{term}\": found no such term in English");
                mistakes.AddRange(GameDataValue.AnyBraces.Matches(text).Select(found => found.Value).Where(found => !IsFilled(found))
                    .Select(found => $"{file}, \"{term}\": found {found}, expected {{0}} or {{Data(Key:Property)}} with a key that exists"));
            }
        }

        return mistakes;
    }

    private static bool IsFilled(string braces)
    {
        if (FormatArgument.IsMatch(braces))
            return true;

        var isFilled = true;
        Log.Listen(Hear);
        try
        {
            return GameDataValue.GetAnyDataValue(braces, new CombatUnit(), new CombatUnit()).Raw.Length > 0 && isFilled;
        }
        catch (ArgumentException)
        {
            return false;
        }
        finally
        {
            Log.StopListening(Hear);
        }

        void Hear(LogLine line) => isFilled &= line.Level < LogLevel.Warning;
    }

    [GeneratedRegex(@"^\{\d+(:[^{}]*)?\}$")]
    private static partial Regex FormatArgument { get; }
}
