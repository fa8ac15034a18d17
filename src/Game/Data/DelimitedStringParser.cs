namespace Velmoor.Game.Data;

/// <summary>Splits the cells of tables that hold a list.</summary>
public static class DelimitedStringParser
{
    /// <summary>Splits at each ";" and "," outside of brackets, so that an entry may carry a list of its own. Blank entries are dropped.</summary>
    public static List<string> SplitEntries(string? text)
    {
        var entries = new List<string>();
        var depth = 0;
        var start = 0;
        for (var i = 0; i < text?.Length; i++)
        {
            switch (text[i])
            {
                case '(':
                    depth++;
                    break;
                case ')':
                    depth = Math.Max(0, depth - 1);
                    break;
                case ';' or ',' when depth == 0:
                    AddEntry(entries, text[start..i]);
                    start = i + 1;
                    break;
            }
        }

        AddEntry(entries, text?[start..]);
        return entries;
    }

    /// <summary>Splits a list of plain names, which may also stand apart by "|". Blank ones are dropped.</summary>
    public static List<string> SplitNames(string? text) =>
        [.. (text ?? "").Split([',', ';', '|'], StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries)];

    private static void AddEntry(List<string> entries, string? entry)
    {
        if (!string.IsNullOrWhiteSpace(entry))
            entries.Add(entry.Trim());
    }
}
