using System.Reflection;

namespace Velmoor.Engine.Assets;

/// <summary>
/// Marks a static method that reads all content of one kind and gives what is wrong with it, a line for each mistake:
/// <c>[ContentCheck] static IEnumerable&lt;string&gt; FindMistakes()</c>.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class ContentCheckAttribute : Attribute;

/// <summary>Reads everything that designers own, so that one run shows all mistakes.</summary>
public static class ContentCheck
{
    /// <summary>Needs a running game, for templates wake in one.</summary>
    public static List<string> FindMistakes() => Marked.Methods<ContentCheckAttribute>()
        .OrderBy(method => method.DeclaringType!.FullName, StringComparer.Ordinal)
        .SelectMany(RunCheck)
        .Distinct() // a file that several of them read
        .ToList();

    /// <summary>Reads one thing after the other, and gives the error of each that can't be read.</summary>
    public static IEnumerable<string> TryEach<T>(IEnumerable<T> things, Action<T> read)
    {
        foreach (var thing in things)
        {
            string? mistake = null;
            try
            {
                read(thing);
            }
            catch (Exception exception)
            {
                // An InvalidDataException names its file itself.
                mistake = exception is InvalidDataException ? exception.Message : $"{thing}: {exception.GetBaseException().Message}";
            }

            if (mistake is not null)
                yield return mistake;
        }
    }

    /// <summary>A check that throws keeps what it has found so far, and adds its error.</summary>
    private static List<string> RunCheck(MethodInfo check)
    {
        var mistakes = new List<string>();
        try
        {
            foreach (var mistake in check.CreateDelegate<Func<IEnumerable<string>>>()())
                mistakes.Add(mistake);
        }
        catch (Exception exception)
        {
            mistakes.Add(exception.GetBaseException().Message);
        }

        return mistakes;
    }
}
