using System.Globalization;
using System.Text.RegularExpressions;

namespace Velmoor.Engine.Behaviours;

/// <summary>Turns the text of a script into nodes, and reports all its mistakes at once.</summary>
internal sealed partial class ScriptCompiler(string file, Type taskType)
{
    private readonly List<string> _errors = [];
    /// <summary>
    /// The first line of each name; a second one is reported and its lines are not built.
    /// </summary>
    private readonly Dictionary<string, ScriptLine> _trees = [];
    /// <summary>
    /// The next free number in the tree being built. It starts at 0 for each, since a BehaviourTree
    /// uses it as index into its own states.
    /// </summary>
    private int _nextId;

    public IReadOnlyList<string> Errors => _errors;

    public Dictionary<string, Node> Compile(string text)
    {
        foreach (var line in ScriptLine.ReadAll(text, Report))
        {
            if (TreeName(line) is not { } name)
                Report(line, "only tree(\"...\") may stand at the left edge");
            else if (!_trees.TryAdd(name, line))
                Report(line, $"there is a tree \"{name}\" already");
        }

        if (!_trees.ContainsKey("Root"))
            _errors.Add($"{file} line 1: there is no tree(\"Root\")");

        var nodes = new Dictionary<string, Node>();
        foreach (var (name, line) in _trees)
        {
            FindEndlessCalls(line, [name]);
            _nextId = 0;
            nodes[name] = BuildOnlyChild(line);
        }

        return nodes;
    }

    /// <summary>
    /// The same line can be visited by way of several trees, so an error already noted is not added
    /// again.
    /// </summary>
    private void Report(ScriptLine line, string mistake)
    {
        var error = $"{file} line {line.Number}: {mistake}";
        if (!_errors.Contains(error))
            _errors.Add(error);
    }

    /// <summary>
    /// Follows calls into the called trees, with the names on the way in path. A name met again is
    /// reported and not followed, which ends the search. If Root calls Fight and Fight calls Root,
    /// both calling lines are reported. Such a loop would never end in CreateData, where each call
    /// makes its subtree at once.
    /// </summary>
    private void FindEndlessCalls(ScriptLine line, string[] path)
    {
        foreach (var child in line.Children)
        {
            if (TreeName(child) is { } name && _trees.TryGetValue(name, out var called))
            {
                if (path.Contains(name))
                    Report(child, $"the tree \"{name}\" would call itself");
                else
                    FindEndlessCalls(called, [.. path, name]);
            }

            FindEndlessCalls(child, path);
        }
    }

    /// <summary>
    /// Numbers a line before its children and takes End after them, so Id up to End covers just the
    /// line and what is below. A sequence of two tasks gets 0 to 3, its tasks 1 to 2 and 2 to 3.
    /// BehaviourTree.Leave relies on this.
    /// </summary>
    private Node Build(ScriptLine line)
    {
        var id = _nextId++;
        if (TreeName(line) is { } name)
        {
            if (!_trees.ContainsKey(name))
                Report(line, $"there is no tree \"{name}\"");
            AllowNoChildren(line);
            return new TreeNode(name) { Id = id, End = _nextId };
        }

        switch (line.Text)
        {
            case "sequence" or "reactive sequence" or "selector" or "reactive selector":
                if (line.Children.Count == 0)
                    Report(line, "it needs deeper lines below it");
                var children = line.Children.Select(Build).ToArray();
                var goOn = line.Text.EndsWith("sequence", StringComparison.Ordinal) ? BehaviourStatus.Succeeded : BehaviourStatus.Failed;
                var isReactive = line.Text.StartsWith("reactive", StringComparison.Ordinal);
                return new CompositeNode(children, goOn, isReactive) { Id = id, End = _nextId };
            case "not":
                return new NotNode(BuildOnlyChild(line)) { Id = id, End = _nextId };
            case "repeat":
                // Without a number the limit is so high that in practice only a failure ends it.
                return new RepeatNode(BuildOnlyChild(line), int.MaxValue) { Id = id, End = _nextId };
        }

        if (CallShape().Match(line.Text) is not { Success: true } call)
        {
            Report(line, $"'{line.Text}' is neither a keyword nor a task such as Wait(0.5)");
            return new TaskNode(static _ => { }) { Id = id, End = _nextId };
        }

        var arguments = ReadArguments(line, call.Groups["arguments"].Value);
        // Only repeat with brackets gets here; the bare word was taken by the switch.
        if (call.Groups["name"].Value == "repeat")
        {
            if (arguments is not [int and > 0])
                Report(line, "repeat takes one whole number above 0");
            return new RepeatNode(BuildOnlyChild(line), arguments is [int times] ? times : 1) { Id = id, End = _nextId };
        }

        AllowNoChildren(line);
        var (task, dataType) = TaskMethods.Bind(taskType, call.Groups["name"].Value, arguments, mistake => Report(line, mistake));
        return new TaskNode(task, dataType) { Id = id, End = _nextId };
    }

    /// <summary>
    /// Builds all children even when there are too many, so that their mistakes are told too; only
    /// the first is used.
    /// </summary>
    private Node BuildOnlyChild(ScriptLine line)
    {
        if (line.Children.Count != 1)
            Report(line, "it needs exactly one line below it: a sequence or a selector can hold several");
        var children = line.Children.Select(Build).ToList();
        return children.FirstOrDefault() ?? new TaskNode(static _ => { });
    }

    private void AllowNoChildren(ScriptLine line)
    {
        if (line.Children.Count > 0)
            Report(line.Children[0], "nothing can stand below a task or a called tree");
    }

    /// <summary>
    /// Reads arguments from left to right and stops at the first unreadable one. Those before it
    /// are still returned, so Bind may report the same call as well.
    /// </summary>
    private object[] ReadArguments(ScriptLine line, string text)
    {
        var arguments = new List<object>();
        if (text.Trim().Length == 0)
            return [];

        var position = 0;
        while (position <= text.Length)
        {
            var match = ArgumentShape().Match(text, position);
            var argument = match.Success ? ReadArgument(match) : null;
            if (argument is null)
            {
                Report(line, $"'{text[Math.Min(position, text.Length)..].Trim()}' is no number, \"text\", true or false");
                break;
            }

            arguments.Add(argument);
            position = match.Index + match.Length;
            // After a comma another argument must follow: "4," goes round once more at the end of
            // the text, finds nothing and is reported.
            if (position == text.Length && !match.Value.EndsWith(','))
                break;
        }

        return [.. arguments];
    }

    /// <summary>
    /// Gives a string, bool, int or finite float, or null for anything else, which ReadArguments
    /// reports. In quotes a backslash is dropped and the character after it kept.
    /// </summary>
    private static object? ReadArgument(Match match)
    {
        if (match.Groups["quoted"].Success)
            return Regex.Replace(match.Groups["quoted"].Value, @"\\(.)", "$1");

        var text = match.Groups["plain"].Value;
        if (text is "true" or "false")
            return text == "true";
        // Whole numbers come first, so 4 is an int and 4.0 a float, which decides the overload in
        // TaskMethods. 3000000000 is too big for an int and becomes a float.
        if (int.TryParse(text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var whole))
            return whole;
        return float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out var number) && float.IsFinite(number) ? number : null;
    }

    private static string? TreeName(ScriptLine line) =>
        TreeShape().Match(line.Text) is { Success: true } match ? match.Groups["name"].Value : null;

    /// <summary>
    /// Takes tree "Fight" as well as tree("Fight"); the name can't be empty.
    /// </summary>
    [GeneratedRegex("""^tree(\s+"(?<name>[^"]+)"|\s*\(\s*"(?<name>[^"]+)"\s*\))$""")]
    private static partial Regex TreeShape();

    [GeneratedRegex("""^(?<name>\w+)\s*\((?<arguments>.*)\)$""")]
    private static partial Regex CallShape();

    /// <summary>
    /// \G ties each match to where the last one ended, so nothing unreadable is skipped. Commas and
    /// escaped quotes may stand inside quotes.
    /// </summary>
    [GeneratedRegex("""\G\s*("(?<quoted>([^"\\]|\\.)*)"|(?<plain>[^",]+?))\s*(,|$)""")]
    private static partial Regex ArgumentShape();
}
