using System.Globalization;
using System.Text.RegularExpressions;
using Velmoor.Engine.Assets;
using Velmoor.Engine.Behaviours;

namespace Velmoor.Game.Actors.Behaviours;

/// <summary>A line of a foe's script as the game's own checks read it: a tree, a call with its arguments, or anything else.</summary>
internal sealed partial class EnemyScriptLine
{
    private readonly TextAsset _script;
    private readonly int _number;

    /// <summary>Without its comment and its indentation.</summary>
    public string Text { get; }

    public bool IsIndented { get; }
    public string? TreeName { get; }
    public string? Task { get; }

    /// <summary>As they are written, with their quotes.</summary>
    public string[] Arguments { get; } = [];

    private EnemyScriptLine(TextAsset script, int number, string raw)
    {
        (_script, _number) = (script, number);
        Text = ScriptLine.StripComment(raw).Trim();
        IsIndented = raw.Length > 0 && char.IsWhiteSpace(raw[0]);
        if (TreeShape().Match(Text) is { Success: true } tree)
            TreeName = tree.Groups["name"].Value;
        else if (CallShape().Match(Text) is { Success: true } call)
            (Task, Arguments) = (call.Groups[1].Value, [.. ArgumentShape().Matches(call.Groups[2].Value).Select(piece => piece.Value.Trim())]);
    }

    /// <summary>Empty lines too.</summary>
    public static EnemyScriptLine[] ReadAll(TextAsset script) =>
        [.. script.Text.Replace("\r", "").Split('\n').Select((raw, index) => new EnemyScriptLine(script, index + 1, raw))];

    public static bool Quoted(string argument) => argument is ['"', .., '"'];
    public static string Unquote(string argument) => Quoted(argument) ? argument[1..^1] : argument;

    public static float? NumberOf(string argument) =>
        float.TryParse(argument, NumberStyles.Float, CultureInfo.InvariantCulture, out var number) ? number : null;

    /// <summary>A finite number that is not negative.</summary>
    public static bool IsAmount(string argument) => NumberOf(argument) is >= 0f and < float.PositiveInfinity;

    public void Require(bool holds, string mistake)
    {
        if (!holds)
            throw EnemyAIScriptValidation.Error(_script, _number, mistake);
    }

    [GeneratedRegex("""^tree(\s+"(?<name>[^"]+)"|\s*\(\s*"(?<name>[^"]+)"\s*\))$""")]
    private static partial Regex TreeShape();

    [GeneratedRegex(@"^(\w+)\s*\((.*)\)$")]
    private static partial Regex CallShape();

    [GeneratedRegex("""\s*"[^"]*"\s*|[^,]+""")]
    private static partial Regex ArgumentShape();
}
