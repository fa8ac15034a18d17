using System.Diagnostics;

namespace Velmoor.Server.Tests;

/// <summary>The program itself, as its operator starts it.</summary>
internal sealed class ServerProgram : IDisposable
{
    private static readonly string Program = Path.Combine(AppContext.BaseDirectory.Replace("tests/Server.Tests", "src/Server"), "VelmoorServer.dll");

    private readonly Process _process;

    /// <summary>Known once it is open.</summary>
    public Uri Address { get; private set; } = null!;

    /// <summary>What it tells its operator.</summary>
    public StreamReader Log => _process.StandardOutput;

    /// <summary>The most that it ever had at a time.</summary>
    public long MostMemory
    {
        get
        {
            _process.Refresh();
            return _process.PeakWorkingSet64;
        }
    }

    public ServerProgram(DirectoryInfo data, params string[] options) => _process = Process.Start(
        new ProcessStartInfo("dotnet", [Program, "0", "--data", data.FullName, .. options]) { RedirectStandardOutput = true })!;

    /// <returns>What it has told until then.</returns>
    public async Task<string> UntilOpenAsync()
    {
        var told = "";
        while (await Log.ReadLineAsync() is { } line)
        {
            told += line + "\n";
            if (!line.StartsWith("Open to games", StringComparison.Ordinal))
                continue;
            Address = new Uri(line.Split(' ')[^1]);
            return told;
        }

        throw new InvalidOperationException("It ended by itself");
    }

    public void Dispose()
    {
        _process.Kill();
        _process.WaitForExit();
        _process.Dispose();
    }
}
