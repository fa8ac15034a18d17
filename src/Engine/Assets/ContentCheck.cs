using System.Reflection;

namespace Velmoor.Engine.Assets;

/// <summary>
/// Marks a static method that reads all content of one kind and gives what is wrong with it, a line for each mistake:
/// <c>[ContentCheck] static IEnumerable&lt;string&gt; FindMistakes()</c>.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class ContentCheckAttribute : Attribute
{
    /// <summary>The others build on what this one reads.</summary>
    public bool IsFirst { get; init; }
}

/// <summary>Reads everything that designers own, so that one run shows all mistakes.</summary>
public static class ContentCheck
{
    /// <summary>Needs a running game, for templates wake in one.</summary>
    public static List<string> FindMistakes() => Marked.Methods<ContentCheckAttribute>()
        .OrderByDescending(method => method.GetCustomAttribute<ContentCheckAttribute>()!.IsFirst)
        .ThenBy(method => method.DeclaringType!.FullName, StringComparer.Ordinal)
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
                mistake = TextOf(exception, $"{thing}: ");
            }

            if (mistake is not null)
                yield return mistake;
        }
    }

    /// <param name="where">An <see cref="InvalidDataException"/> names its file itself.</param>
    private static string TextOf(Exception exception, string where = "") =>
        exception is InvalidDataException ? exception.Message : where + exception.GetBaseException().Message;

    /// <summary>
    /// A check that throws keeps what it has found so far, and adds its error. What it builds tells its own mistakes to the log.
    /// </summary>
    private static List<string> RunCheck(MethodInfo check)
    {
        var mistakes = new List<string>();
        Log.Listen(Hear);
        try
        {
            foreach (var mistake in check.CreateDelegate<Func<IEnumerable<string>>>()())
                mistakes.Add(mistake);
        }
        catch (Exception exception)
        {
            mistakes.Add(TextOf(exception));
        }
        finally
        {
            Log.StopListening(Hear);
        }

        return mistakes;

        void Hear(LogLine line)
        {
            if (line.Level >= LogLevel.Error)
                mistakes.Add(line.Text);
        }
    }
}
