using System.CommandLine;
using System.CommandLine.Parsing;
using System.Globalization;
using Velmoor.Game.Startup;
using Velmoor.Services;

namespace Velmoor.Desktop;

/// <summary>What the command line asks for. An option is one line of the constructor and its property.</summary>
public sealed class Options
{
    private readonly Command _command = new("Velmoor", "Starts the game") { new System.CommandLine.Help.HelpOption() };
    private readonly List<Action<ParseResult>> _readers = [];
    private readonly ParseResult _result;

    public Options(string[] arguments)
    {
        Text("--scene NAME", "a test scene instead of the game", "the name of a scene", name => Scene = name);
        Value("--size WxH", "size of the window in pixels", "a size such as 540x960", text => (Size = ReadSize(text)) is not null);
        Text("--data FOLDER", "where the player's data lies", "a folder", folder => DataFolder = Places.FindHome(folder));
        Value("--seed N", "repeats the same chance", "a whole number", text => (Seed = Read<int>(text)) is not null);
        Flag("--check", "reads all content and lists what is wrong with it", () => WantsCheck = true);
        Text("--content FOLDER", "another content folder than the game's own", "a folder", folder => Content = folder);
        Value("--database URL", "a shared database, as ./serve opens one, or a hosted project's", ServiceSettings.SafeAddress,
            url => ServiceSettings.IsSafe(Database = url));
        Value("--autoplay N", "a test player plays the next N main missions", "a whole number", text => (AutoplayMissions = Read<int>(text)) > 0);
        Flag("--automation", "takes a tool's commands on standard input, one a line; a wrong one lists them", () => IsAutomated = true);
        Flag("--verbose", "prints the whole log with --autoplay and --automation, too, and every tap of the test player", () => IsVerbose = true);
        Flag("--headless", "no window, as fast as it can unless its database lies elsewhere", () => IsHeadless = true);
        Value("--seconds N", "stops after N seconds of the game and prints its speed", "a number of seconds",
            text => (Seconds = Read<float>(text)) > 0f);
        Value("--frames N", "stops after N frames", "a whole number", text => (Frames = Read<int>(text)) > 0);
        Text("--screenshot FILE", "writes the last frame as a PNG, 540x960 without --size", "a file", file => Screenshot = file);

        _result = _command.Parse(arguments);
        if (_result.UnmatchedTokens is [var unknown, ..])
        {
            Fault = unknown.StartsWith("--serve", StringComparison.Ordinal)
                ? "A shared database is a program of its own: ./serve 9000, or VelmoorServer in its published folder"
                : $"There is no option {unknown}; --help lists them";
        }

        foreach (var read in _readers)
            read(_result);
        Fault ??= _result.Errors.FirstOrDefault()?.Message;
    }

    /// <summary>One line that says what is wrong with the options, or null.</summary>
    public string? Fault { get; private set; }

    public bool WantsHelp => _result.Action is System.CommandLine.Help.HelpAction;
    public string? Scene { get; private set; }
    public (int Width, int Height)? Size { get; private set; }
    public string? DataFolder { get; private set; }
    public int? Seed { get; private set; }
    public bool WantsCheck { get; private set; }
    public string? Content { get; private set; }
    public string? Database { get; private set; }
    public int? AutoplayMissions { get; private set; }
    public bool IsAutomated { get; private set; }
    public bool IsVerbose { get; private set; }
    public bool IsHeadless { get; private set; }
    public float? Seconds { get; private set; }
    public int? Frames { get; private set; }
    public string? Screenshot { get; private set; }

    /// <summary>Such a game stays out of the player's own folder and of a hosted project, unless it is sent there.</summary>
    public bool PlaysByItself => IsAutomated || AutoplayMissions is not null;

    /// <summary>The game runs in a window in real time, and not as fast as it can.</summary>
    public bool IsWatched => !IsHeadless && Screenshot is null;

    public int PrintHelp() => _result.Invoke();

    private void Flag(string name, string help, Action set)
    {
        var option = new Option<bool>(name) { Description = help };
        _command.Add(option);
        _readers.Add(result =>
        {
            if (result.GetResult(option) is { Implicit: false })
                set();
        });
    }

    private void Text(string usage, string help, string needs, Action<string> set) => Value(usage, help, needs, text =>
    {
        set(text);
        return text.Length > 0;
    });

    /// <param name="take">Keeps the value, and says whether it is what the option needs.</param>
    private void Value(string usage, string help, string needs, Func<string, bool> take)
    {
        var words = usage.Split(' ');
        var option = new Option<string>(words[0]) { Description = help, HelpName = words[1] };
        _command.Add(option);
        _readers.Add(result => Fault ??= result.GetResult(option)?.Tokens switch
        {
            [] => $"{option.Name} needs {needs}",
            [.., Token last] when !take(last.Value) => $"{option.Name} needs {needs}, not \"{last.Value}\"",
            _ => null,
        });
    }

    private static T? Read<T>(string text) where T : struct, INumberBase<T> =>
        T.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out var number) ? number : null;

    private static (int, int)? ReadSize(string text) =>
        Array.ConvertAll(text.Split('x'), Read<int>) is [>= 64 and <= 8192 and int width, >= 64 and <= 8192 and int height] ? (width, height) : null;
}
