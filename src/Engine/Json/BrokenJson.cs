using System.Text.Json;

namespace Velmoor.Engine.Json;

/// <summary>
/// Reads around a mistake in a list or object whose entries stand on a line each, such as a table. One forgotten comma
/// shouldn't take all the others along.
/// </summary>
public static class BrokenJson
{
    private static readonly JsonDocumentOptions Leniency = new() { AllowTrailingCommas = true, CommentHandling = JsonCommentHandling.Skip };

    /// <summary>The text without the lines that can't be read. The others stay on their lines.</summary>
    /// <param name="standIn">Gives the entry that takes the place of such a line, or "".</param>
    public static string KeepLinesThatRead(string text, Func<string, string> standIn)
    {
        var (open, close) = text.TrimStart().StartsWith('[') ? ('[', ']') : ('{', '}');
        return open + string.Join('\n', text.Split('\n').Select(Keep)) + close;

        string Keep(string line)
        {
            var entry = line.Trim().TrimEnd(',');
            if (!CanRead($"{open}{entry}\n{close}"))
                entry = standIn(entry);
            return entry.Length == 0 ? "" : entry + ",";
        }
    }

    private static bool CanRead(string text)
    {
        try
        {
            JsonDocument.Parse(text, Leniency).Dispose();
            return true;
        }
        catch (JsonException)
        {
            return false;
        }
    }
}
