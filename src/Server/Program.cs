/*
 * Turns the command line into a port and folders, checks the folders before anything is opened,
 * and passes on the exit code of OpenDatabase.RunAsync, which runs until it is stopped.
 */
using System.CommandLine;
using System.CommandLine.Help;
using System.Globalization;
using Velmoor.Engine.Assets;
using Velmoor.Game.Startup;
using Velmoor.Server;

CultureInfo.DefaultThreadCurrentCulture = CultureInfo.InvariantCulture;

var port = new Argument<int>("PORT")
{
    Description = "where games on this machine find it, such as 9000; 0 takes a free one",
    CustomParser = static given =>
    {
        // 70000 fails the range and "abc" leaves 0 in number; either adds an error, which keeps
        // the action below from running.
        if (!int.TryParse(given.Tokens[0].Value, out var number) || number is < 0 or > 65535)
            given.AddError($"PORT needs a port up to 65535, not \"{given.Tokens[0].Value}\"");
        return number;
    },
};
var data = new Option<string>("--data")
{
    Description = "where its data lies; without it, in the folder of your own game",
    HelpName = "FOLDER",
    DefaultValueFactory = static _ => Places.DefaultDataFolder,
};
var content = new Option<string>("--content") { Description = "another content folder than its own", HelpName = "FOLDER" };
var command = new Command("VelmoorServer", "Lets games on this machine share one database") { port, data, content, new HelpOption() };
command.SetAction(async (options, stop) =>
{
    // Has to come before Content.Lack is asked and RunAsync reads under Content.Root.
    if (options.GetValue(content) is { } folder)
        Content.Use(folder);
    var dataFolder = Places.FindHome(options.GetRequiredValue(data));
    // The first check to return a text ends the chain; the database opens only when all three give
    // null.
    if ((Places.FindLack() ?? Content.Lack ?? Places.FindFault(dataFolder)) is not { } fault)
        return await OpenDatabase.RunAsync(options.GetValue(port), dataFolder, stop);
    Console.Error.WriteLine(fault);
    // Differs from the 1 that RunAsync returns after an IOException.
    return 2;
});
return await command.Parse(args).InvokeAsync();
