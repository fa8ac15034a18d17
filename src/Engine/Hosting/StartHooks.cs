namespace Velmoor.Engine.Hosting;

/// <summary>The methods marked <see cref="AtStartAttribute"/>, by the names of their classes.</summary>
internal static class StartHooks
{
    private static readonly Lazy<Action[]> Found = new(() => Marked.Methods<AtStartAttribute>()
        .OrderBy(method => method.DeclaringType!.FullName, StringComparer.Ordinal)
        .Select(method => method.CreateDelegate<Action>())
        .ToArray());

    public static Action[] All => Found.Value;
}
