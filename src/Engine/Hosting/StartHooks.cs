using System.Reflection;

namespace Velmoor.Engine.Hosting;

/// <summary>The methods marked <see cref="AtStartAttribute"/>, in their order.</summary>
internal static class StartHooks
{
    private static readonly Lazy<Action[]> Found = new(() => Marked.Methods<AtStartAttribute>()
        .OrderBy(method => method.GetCustomAttribute<AtStartAttribute>()!.Order)
        .ThenBy(method => method.DeclaringType!.FullName, StringComparer.Ordinal)
        .Select(method => method.CreateDelegate<Action>())
        .ToArray());

    public static Action[] All => Found.Value;
}
