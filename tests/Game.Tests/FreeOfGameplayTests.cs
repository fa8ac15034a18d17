using System.Text.RegularExpressions;
using Velmoor.Engine.Assets;

namespace Velmoor.Game.Tests;

public class FreeOfGameplayTests
{
    private static readonly string[] Free = ["Analytics", "Clock", "Save", "Ui"];
    private static readonly string[] Known = [.. Free, "Data", "Startup"];

    /// <summary>Every system builds on them, so a hero or an item in there would tie all systems together.</summary>
    [Fact]
    public void Saving_clock_analytics_and_interface_name_no_gameplay()
    {
        var game = Path.Combine(Content.Root, "../src/Game");
        var wrong =
            from folder in Free
            from file in Directory.EnumerateFiles(Path.Combine(game, folder), "*.cs", SearchOption.AllDirectories)
            from Match name in Regex.Matches(File.ReadAllText(file), @"\bGame\.([A-Z]\w+)|\b(QV)\.")
            where !Known.Contains(name.Groups[1].Value)
            select $"{Path.GetRelativePath(game, file)}: {name}";

        Assert.Empty(wrong);
    }
}
