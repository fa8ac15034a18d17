/*
 * Splits a script into lines and nests them by indentation. ReadAll strips comments and blank
 * lines, and keeps the chain of lines that can still get children on a stack. Misaligned lines are
 * reported but stay in the result, so the compiler can check them too.
 */
namespace Velmoor.Engine.Behaviours;

/// <summary>A line of a script, without its comment, and the deeper lines below it.</summary>
public sealed record ScriptLine(int Number, string Indent, string Text)
{
    public List<ScriptLine> Children { get; } = [];

    /// <summary>The lines at the left edge, each with what belongs to it.</summary>
    public static List<ScriptLine> ReadAll(string text, Action<ScriptLine, string> report)
    {
        var top = new List<ScriptLine>();
        var open = new Stack<ScriptLine>();
        var number = 0;
        foreach (var raw in text.Replace("\r", "").Split('\n'))
        {
            // Blank lines count too, so that numbers match the file.
            number++;
            var code = StripComment(raw).TrimEnd();
            var line = new ScriptLine(number, code[..^code.TrimStart().Length], code.TrimStart());
            if (line.Text.Length == 0)
                continue;

            // With indents 0, 4, 8 and then 4, the 8 and the first 4 are closed, and the line goes
            // below the 0.
            while (open.Count > 0 && open.Peek().Indent.Length >= line.Indent.Length)
                open.Pop();
            var siblings = open.Count > 0 ? open.Peek().Children : top;
            // Compares the characters, not just the length, so a tab and a space don't match.
            // Later siblings must equal the first; a first child must continue its parent's
            // indent.
            var isAligned = siblings.Count > 0 ? siblings[0].Indent == line.Indent
                : open.Count > 0 ? line.Indent.StartsWith(open.Peek().Indent, StringComparison.Ordinal)
                : line.Indent.Length == 0;
            if (!isAligned)
                report(line, "its indentation does not match the lines above");
            siblings.Add(line);
            open.Push(line);
        }

        return top;
    }

    /// <summary>
    /// Two slashes inside quotes are text. A backslash there skips the next character, so \"
    /// doesn't end the quotes.
    /// </summary>
    public static string StripComment(string line)
    {
        var isQuoted = false;
        for (var i = 0; i < line.Length; i++)
        {
            if (line[i] == '"')
                isQuoted = !isQuoted;
            else if (isQuoted && line[i] == '\\')
                i++;
            else if (!isQuoted && line.AsSpan(i).StartsWith("//"))
                return line[..i];
        }

        return line;
    }
}
