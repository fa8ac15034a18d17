using System.Globalization;
using System.Runtime.CompilerServices;

namespace Velmoor.Tests;

/// <summary>Tests run as the game does: what a machine reads again is the same wherever they run.</summary>
internal static class InvariantCulture
{
    [ModuleInitializer]
    internal static void Begin() => CultureInfo.DefaultThreadCurrentCulture = CultureInfo.InvariantCulture;
}
