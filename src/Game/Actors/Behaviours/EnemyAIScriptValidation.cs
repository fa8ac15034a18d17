using Velmoor.Engine.Assets;
using Velmoor.Game.Actors.Enemies;
using Velmoor.Game.Attacks.Actions;
using static Velmoor.Game.Actors.Behaviours.EnemyScriptLine;
using References = System.Collections.Generic.List<(string Tree, Velmoor.Game.Actors.Behaviours.EnemyScriptLine Line)>;

namespace Velmoor.Game.Actors.Behaviours;

/// <summary>Finds what would make a foe misbehave in play before its script runs. The first mistake is thrown, with file and line.</summary>
public static class EnemyAIScriptValidation
{
    private const string FromRow = "\"CharacterData\"";

    /// <summary>Null when the script has none.</summary>
    public static EnemyCombatRules? ReadCombatRules(TextAsset script) => ReadCombatRules(ReadAll(script));

    public static void Validate(TextAsset script, IEnumerable<EnemyAIActionBinding> bindings, Transform? actorRoot)
    {
        var lines = ReadAll(script);
        var hasRules = ReadCombatRules(lines) is not null;
        var ids = CheckBindings(lines[0], bindings, actorRoot);
        var trees = new Dictionary<string, References>();
        References? current = null;
        foreach (var line in lines)
        {
            if (line is { TreeName: { } defined, IsIndented: false })
                line.Require(trees.TryAdd(defined, current = []), "Duplicate tree: " + defined);
            else if (line.TreeName is { } called)
                current?.Add((called, line));
            else if (line.Task is "PlayAction" or "PlayActions" or "PlayRandomAction")
                CheckActions(line, ids, hasRules);
            else if (line.Task == "BeginPhase")
                CheckPhase(line, lines, ids);
            else if (line.Task == "CompleteAny")
                CheckCompleteAny(line, current);
            else
                CheckArguments(line, actorRoot);

            line.Require(line.Arguments.All(argument => float.IsFinite(NumberOf(argument) ?? 0f)), "Numeric arguments must be finite.");
        }

        foreach (var name in trees.Keys)
            Visit(trees, [name]);
    }

    internal static InvalidOperationException Error(TextAsset script, int line, string message) =>
        new($"{script.Name}.txt line {line}: {message}");

    private static EnemyCombatRules? ReadCombatRules(EnemyScriptLine[] lines)
    {
        EnemyCombatRules? rules = null;
        foreach (var (index, line) in lines.Index().Where(entry => entry.Item.Task == "CombatRules"))
        {
            line.Require(rules is null, "Only one CombatRules declaration is allowed per enemy TXT.");
            line.Require(
                index >= 2 && lines[index - 1].Text == "sequence" && lines[index - 2].TreeName == "Root",
                "Put CombatRules first in the Root sequence; it is loaded before alert checks.");
            line.Require(
                line.Arguments.Length is 3 or 4,
                "CombatRules needs spawn leash, target leash, alert range, and optional group alert range.");
            line.Require(line.Arguments.All(IsAmount), "CombatRules distances must be finite, non-negative numbers; zero disables a limit.");

            var metres = Array.ConvertAll(line.Arguments, argument => NumberOf(argument)!.Value);
            rules = new EnemyCombatRules(metres[0], metres[1], metres[2], metres[^1]);
            line.Require(
                rules.TargetLeash == 0f || (rules.AlertRange > 0f && rules.AlertRange < rules.TargetLeash),
                "Alert range must be smaller than target leash, so distant actors cannot immediately re-alert.");
        }

        return rules;
    }

    private static HashSet<string> CheckBindings(EnemyScriptLine firstLine, IEnumerable<EnemyAIActionBinding> bindings, Transform? actorRoot)
    {
        var ids = new HashSet<string>();
        foreach (var (source, id, action) in bindings)
        {
            var isWellFormed = id.Length > 0 && id.All(letter => char.IsAsciiLetterOrDigit(letter) || "_./-".Contains(letter));
            firstLine.Require(isWellFormed, "Invalid AI Action ID on " + source.Object.Name);
            firstLine.Require(ids.Add(id), "Duplicate AI Action ID: " + id);
            firstLine.Require(EnemyAIActionSources.IsSupported(action), "AI Action has a missing/unsupported target: " + id);
            firstLine.Require(actorRoot is null || IsAtOrBelow(action!.Object, actorRoot.Object), "Action belongs to another enemy: " + id);
        }

        return ids;
    }

    private static bool IsAtOrBelow(SceneObject? thing, SceneObject root) =>
        thing is not null && (thing == root || IsAtOrBelow(thing.Parent, root));

    private static void CheckArguments(EnemyScriptLine line, Transform? actorRoot)
    {
        var arguments = line.Arguments;
        switch (line.Task)
        {
            case "CooldownReady":
                RequireName(line, argumentCount: 1, "cooldown");
                break;
            case "StartCooldown":
                RequireName(line, argumentCount: 2, "cooldown");
                line.Require(IsAmount(arguments[1]), "StartCooldown needs finite, non-negative seconds.");
                break;
            case "HealthBelow":
                var isRatio = arguments is [var ratio] && NumberOf(ratio) is >= 0f and <= 1f;
                line.Require(isRatio, "HealthBelow needs one health ratio between 0 and 1.");
                break;
            case "IncrementCounter" or "ResetCounter":
                RequireName(line, argumentCount: 1, "counter");
                break;
            case "CounterAtLeast":
                RequireName(line, argumentCount: 2, "counter");
                var isCount = int.TryParse(arguments[1], out var count) && count >= 0;
                line.Require(isCount, "CounterAtLeast needs a non-negative integer count.");
                break;
            case "AttackCooldown" when arguments is [var seconds, ..]:
                line.Require(!Quoted(seconds) || seconds == FromRow, "Use \"CharacterData\" or a number of seconds for AttackCooldown.");
                break;
            case "ChaseTarget":
                line.Require(arguments.Length >= 2, "ChaseTarget needs time and travel distance; step indices are no longer supported.");
                line.Require(
                    arguments.Length is 2 or 4 or 5,
                    "Use ChaseTarget(time, travel), optionally with arrivalRange, succeedOnLimit, and keepMovingOnLimit. Target is automatic.");
                if (arguments.Length > 2)
                    ValidateRange(line, arguments[2]);
                break;
            case "CircleTarget" when arguments is [_, var radius, ..]:
                line.Require(!Quoted(radius) || radius == FromRow, "Circle radius must be \"CharacterData\" or a distance.");
                break;
            case "FaceTarget" when arguments.Length == 4 && actorRoot is not null && Unquote(arguments[3]) is { Length: > 0 } path:
                line.Require(actorRoot.Object.FindChild(path) is not null, "Missing facing Transform: " + path);
                break;
        }
    }

    private static void RequireName(EnemyScriptLine line, int argumentCount, string of) => line.Require(
        line.Arguments.Length == argumentCount && Quoted(line.Arguments[0]) && !string.IsNullOrWhiteSpace(Unquote(line.Arguments[0])),
        $"{line.Task} needs a non-empty quoted {of} name.");

    private static void ValidateRange(EnemyScriptLine line, string range) =>
        line.Require(range == FromRow || IsAmount(range), "Range must be \"CharacterData\" or a finite, non-negative distance.");

    private static void CheckActions(EnemyScriptLine line, HashSet<string> ids, bool hasRules)
    {
        var arguments = line.Arguments;
        line.Require(arguments.Length is 1 or 2 && Quoted(arguments[0]), line.Task + " needs a quoted AI Action ID and a cast range.");
        line.Require(!hasRules || arguments.Length == 2, "Set this action's cast range: \"CharacterData\" or a distance.");
        if (arguments.Length == 2)
            ValidateRange(line, arguments[1]);
        CheckIds(line, arguments[0], ids);
    }

    private static void CheckPhase(EnemyScriptLine line, EnemyScriptLine[] lines, HashSet<string> ids)
    {
        var isWellFormed = line.Arguments is [var number, var id, .. var ratio] && PhaseOf(number) > 0 && Quoted(id)
            && (ratio is [] || NumberOf(ratio[0]) is > 0f and < 1f);
        line.Require(isWellFormed, "BeginPhase needs its number, a quoted AI Action ID, and optionally a health ratio between 0 and 1.");
        CheckIds(line, line.Arguments[1], ids);

        var before = PhaseOf(line.Arguments[0]) - 1;
        line.Require(
            before == 0 || lines.Any(other => other is { Task: "BeginPhase", Arguments: [var earlier, ..] } && PhaseOf(earlier) == before),
            $"BeginPhase leaves out phase {before}.");

        static int PhaseOf(string argument) => int.TryParse(argument, out var phase) ? phase : 0;
    }

    private static void CheckIds(EnemyScriptLine line, string quoted, HashSet<string> ids)
    {
        foreach (var id in Unquote(quoted).Split('|'))
            line.Require(ids.Contains(id), "Unknown AI Action ID: " + id);
    }

    private static void CheckCompleteAny(EnemyScriptLine line, References? current)
    {
        line.Require(current is not null, "CompleteAny must be inside a tree.");
        line.Require(line.Arguments.Length == 2 && line.Arguments.All(Quoted), "CompleteAny needs two quoted subtree names.");
        line.Require(line.Arguments[0] != line.Arguments[1], "CompleteAny requires different subtrees.");
        current!.AddRange(line.Arguments.Select(name => (Unquote(name), line)));
    }

    private static void Visit(Dictionary<string, References> trees, string[] path)
    {
        foreach (var (name, line) in trees[path[^1]])
        {
            line.Require(trees.ContainsKey(name), "Missing subtree: " + name);
            line.Require(!path.Contains(name), "Recursive subtree call: " + name);
            Visit(trees, [.. path, name]);
        }
    }
}
