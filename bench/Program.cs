using System.Reflection;
using Velmoor.Bench;
using Velmoor.Engine.Hosting;

// Without arguments everything is measured; with names only those: dotnet run -c Release --project bench -- scenes paths
var known = Marked.Methods<MeasurementAttribute>()
    .Select(method => (method.GetCustomAttribute<MeasurementAttribute>()!.Name, Run: method.CreateDelegate<Action>()))
    .OrderBy(measurement => measurement.Name, StringComparer.Ordinal)
    .ToList();

foreach (var name in args.Where(name => known.All(measurement => measurement.Name != name)))
{
    Console.Error.WriteLine($"There is no measurement \"{name}\"; known are {string.Join(", ", known.Select(measurement => measurement.Name))}");
    return 2;
}

foreach (var (name, run) in known.Where(measurement => args.Length == 0 || args.Contains(measurement.Name)))
{
    Console.WriteLine(name);
    run();
}

return 0;
