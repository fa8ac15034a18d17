using System.Globalization;
using System.Text.Json;
using Velmoor.Desktop;
using Velmoor.Engine.Assets;
using Velmoor.Engine.Windows;
using Velmoor.Game.DevTools.Automation;
using Velmoor.Game.DevTools.Autoplay;
using Velmoor.Game.Save;
using Velmoor.Game.Startup;
using Velmoor.Game.Ui;
using Velmoor.Services;
using Velmoor.Services.Embedded;

LanguageData.UseWherePresent();
var playerCulture = CultureInfo.CurrentCulture;
CultureInfo.DefaultThreadCurrentCulture = CultureInfo.InvariantCulture;

Terminal.Join();
AppDomain.CurrentDomain.UnhandledException += (_, crash) => Refusal.ShowOnWindows($"The game can't go on. {crash.ExceptionObject}");

var options = new Options(args);
if (options.Fault is { } fault)
    return Refuse(fault);
if (options.WantsHelp)
    return options.PrintHelp();

if (Places.FindLack() is { } machineLack)
    return Refuse(machineLack);
if (options.Content is not null)
    Content.Use(options.Content);
if (Content.Lack is { } lack)
    return Refuse(lack);
if (options.WantsCheck)
    return CheckContent();

var scene = options.Scene ?? (options.IsAutomated ? "mission:1" : BootScene.Name); // a tool can't press Start or take a portal
var isAtHome = options.IsWatched && !options.PlaysByItself && scene == BootScene.Name;
var dataFolder = options.DataFolder ?? (isAtHome ? Places.DefaultDataFolder : null);
if (Places.FindFault(options.DataFolder, options.Screenshot) is { } placeFault) // of the player's own folder the window tells
    return Refuse(placeFault);

if (!options.IsHeadless && GameWindow.Lack is { } noWindow)
    return Refuse(noWindow);

var firstFrame = new TaskCompletionSource();
if (options.IsWatched)
    _ = HeadStart.Begin(firstFrame.Task);
using var window = options.IsHeadless ? null
    : options.IsWatched ? new GameWindow("Velmoor", options.Size)
    : new GameWindow("Velmoor", options.Size ?? (540, 960), isFine: true);
if (Content.Bytes("window-icon.png") is { } icon)
    window?.SetIcon(icon);

ServiceSettings services; // read once the window is open: by then the head start has warmed the code for it
try
{
    services = options.Scene is not (null or BootScene.Name) || options.PlaysByItself // made-up accounts stay out of a hosted project
        ? new ServiceSettings()
        : ServiceSettings.Read(Path.Combine(Content.Root, "settings/services.json"));
    if (options.Database is not null)
        services = services.WithDatabase(options.Database);
}
catch (Exception mistake) when (mistake is InvalidDataException or FormatException)
{
    return Refuse(mistake.Message);
}

if (FindSceneFault(scene) is { } sceneFault)
    return Refuse(sceneFault);

using var game = new GameHost(new GameOptions
{
    Seed = options.Seed ?? Environment.TickCount,
    StartUtc = ChooseStartDate(),
    DataFolder = dataFolder,
    FailsOnErrors = false,
    SchedulesGarbageCollection = options.IsWatched,
    Begin = game =>
    {
        Log.Listen(Print);
        Log.IsVerbose = options.IsVerbose;
        var time = options.IsWatched || !services.IsInsideGame ? TimeProvider.System : game.Clock;
        HostedServices.Connect(services, time, OpenSeededServer(game));
        if (!Template.Named(scene).Labels.Contains(BootScene.Label)) // the game opens an account of its own
            SaveHandler.InitializeInMemory();
        window?.Equip(game);
        PlayerCulture.Current = playerCulture;
        Terms.Language = Terms.LanguageFor(CultureInfo.CurrentUICulture);
        Scene.Load(scene);
    },
});

if (options.IsAutomated)
    AutomationConsole.Open(Console.In, Console.Out);
var player = options.AutoplayMissions is { } missions ? TestPlayer.Begin(missions, Console.WriteLine) : null;

var loop = new GameLoop(game, window, options) { KeepsToRealTime = !services.IsInsideGame };
loop.PlayFrame();
firstFrame.SetResult();
loop.PlayOn(until: () => player is { IsDone: true } && options.Screenshot is null); // a picture waits for its frame
if (player is { IsDone: false })
    Console.WriteLine($"The test player is still {player}");
if (player?.Failure is not { } failure)
    return 0;
Console.Error.WriteLine($"The test player stopped: {failure}");
return 1;

// The test player's hours pass in seconds. By the device's calendar no stamina would come back, and no boss would wake again.
DateTime? ChooseStartDate()
{
    if (!options.IsHeadless || options.AutoplayMissions is null || options.Database is not null)
        return null;
    return options.Seed is null ? DateTime.UtcNow : new GameOptions().StartUtc;
}

EmbeddedServer? OpenSeededServer(GameHost game) => game.Options.StartUtc is not null && options is { Seed: { } seed, DataFolder: { } folder }
    ? game.Own(new EmbeddedServer(game.Clock, folder, text => Log.Warning(text)) { FirstAccountId = $"seed{seed}" })
    : null;

static int Refuse(string fault)
{
    Refusal.Tell(fault);
    return 2;
}

static string? FindSceneFault(string scene)
{
    try
    {
        if (Template.Find(scene) is not null)
            return null;
    }
    catch (Exception mistake) when (mistake is JsonException or InvalidDataException) // test scenes are made from the tables
    {
        return $"The game's content is damaged; --check says where. {mistake.Message}";
    }

    var family = scene.Split(':')[0]; // only the family that was asked for is spelled out
    var scenes = Assets.WithLabel("Scene")
        .Select(template => template.Name.Split(':') is [var other, _] && other != family ? $"{other}:..." : template.Name);
    return $"There is no scene \"{scene}\"; there are {string.Join(", ", scenes.Distinct().Order())}";
}

static int CheckContent()
{
    using var game = new GameHost(new GameOptions { FailsOnErrors = false });
    var mistakes = ContentCheck.FindMistakes();
    foreach (var mistake in mistakes)
        Console.WriteLine(mistake);
    Console.WriteLine(mistakes.Count == 0 ? "All content is in order" : $"{mistakes.Count} to mend");
    return mistakes.Count == 0 ? 0 : 1;
}

void Print(LogLine line)
{
    var text = line.About is null ? line.Text : $"{line.Text} ({line.About})";
    if (line.Level >= LogLevel.Error)
        Console.Error.WriteLine(line.Stack.Length == 0 ? text : $"{text}\n{line.Stack}");
    else if (!options.PlaysByItself)
        Console.WriteLine(text);
    else if (line.Level > LogLevel.Info || options.IsVerbose) // standard output belongs to the test player's lines, or the tool's answers
        Console.Error.WriteLine(text);
}
