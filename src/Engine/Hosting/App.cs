using System.ComponentModel;
using System.Diagnostics;
using System.Net.NetworkInformation;
using System.Security.Cryptography;
using Velmoor.Engine.Logging;

namespace Velmoor.Engine.Hosting;

public enum NetworkState
{
    NotReachable,
    CarrierData,
    LocalArea,
}

/// <summary>What the game can tell about itself and the machine it runs on.</summary>
public static class App
{
    private static readonly Lazy<string> Build = new(HashBuild);

    /// <summary>Three numbers, such as "1.4.2".</summary>
    public static string Version => typeof(App).Assembly.GetName().Version!.ToString(fieldCount: 3);

    /// <summary>32 hexadecimal digits that change with every change of our code.</summary>
    public static string BuildId => Build.Value;

    public static string Platform => OperatingSystem.IsWindows() ? "Windows" : OperatingSystem.IsMacOS() ? "macOS" : "Linux";

    public static NetworkState Network => NetworkInterface.GetAllNetworkInterfaces()
        .Where(way => way.OperationalStatus == OperationalStatus.Up && way.NetworkInterfaceType != NetworkInterfaceType.Loopback)
        .Select(way => way.NetworkInterfaceType is NetworkInterfaceType.Wwanpp or NetworkInterfaceType.Wwanpp2
            ? NetworkState.CarrierData
            : NetworkState.LocalArea)
        .DefaultIfEmpty(NetworkState.NotReachable)
        .Max();

    /// <summary>Shows a page in the player's browser. Anything but a web address is ignored: the system would run a file.</summary>
    public static void OpenAddress(string address)
    {
        if (!Uri.TryCreate(address, UriKind.Absolute, out var page) || page.Scheme is not ("https" or "http"))
            return;

        try
        {
            Process.Start(new ProcessStartInfo(page.AbsoluteUri) { UseShellExecute = true })?.Dispose();
        }
        catch (Win32Exception failure)
        {
            Log.Warning($"No browser opens {page}: {failure.Message}");
        }
    }

    public static void Quit() => GameHost.Current.Quit();

    private static string HashBuild()
    {
        var modules = Marked.Assemblies.SelectMany(assembly => assembly.ManifestModule.ModuleVersionId.ToByteArray()).ToArray();
        return Convert.ToHexStringLower(SHA256.HashData(modules))[..32];
    }
}
