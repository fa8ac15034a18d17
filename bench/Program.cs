using System.Diagnostics;
using System.Globalization;
using System.Reflection;
using Velmoor.Bench;
using Velmoor.Engine.Hosting;
using Velmoor.Engine.Windows;

CultureInfo.DefaultThreadCurrentCulture = CultureInfo.InvariantCulture;

// Without arguments everything is measured; with names only those: dotnet run -c Release --project bench -- scenes paths
var known = Marked.Methods<MeasurementAttribute>()
    .Select(method => (About: method.GetCustomAttribute<MeasurementAttribute>()!, Run: method.CreateDelegate<Action>()))
    .OrderBy(measurement => measurement.About.Name, StringComparer.Ordinal)
    .ToList();

foreach (var name in args.Where(name => known.All(measurement => measurement.About.Name != name)))
{
    Console.Error.WriteLine($"There is no measurement \"{name}\"; known are {string.Join(", ", known.Select(measurement => measurement.About.Name))}");
    return 2;
}

var chosen = known.FindAll(measurement => args.Length == 0 || args.Contains(measurement.About.Name));
if (chosen is [var (about, run)])
{
    Console.WriteLine(about.Name);
    if (about.NeedsScreen && GameWindow.Lack is not null)
        Console.WriteLine("  needs a screen, as xvfb-run gives one");
    else
        run();
    return 0;
}

var failures = 0;
foreach (var measurement in chosen) // each in a process of its own: what another has compiled or kept would change its figures
{
    using var process = Process.Start(Environment.ProcessPath!, [measurement.About.Name]);
    process.WaitForExit();
    failures += process.ExitCode == 0 ? 0 : 1;
}

return failures;
