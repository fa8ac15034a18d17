using System.Text.Json;

namespace Velmoor.Services.Database.Server.Rules;

/// <summary>Who may read and write what: the same file that a hosted project is given.</summary>
internal sealed class AccessRules
{
    private readonly Dictionary<string, AccessRules> _children = [];
    private readonly List<string> _indexes = [];
    private (string Name, AccessRules Rules)? _anyOther; // "$guid" and what holds below it
    private Rule? _read, _write, _validate;

    /// <exception cref="FormatException">A rule can't be read.</exception>
    public static AccessRules Parse(string json)
    {
        // As for the hosted service, the file may hold lines of comment, and a rule may run over several lines.
        var lines = json.Split('\n', StringSplitOptions.TrimEntries).Where(line => !line.StartsWith("//", StringComparison.Ordinal));
        using var file = JsonDocument.Parse(string.Join(' ', lines));
        return new AccessRules(file.RootElement.GetProperty("rules"));
    }

    private AccessRules(JsonElement rules)
    {
        foreach (var entry in rules.EnumerateObject())
        {
            switch (entry.Name)
            {
                case ".read": _read = ReadRule(entry.Value); break;
                case ".write": _write = ReadRule(entry.Value); break;
                case ".validate": _validate = ReadRule(entry.Value); break;
                case ".indexOn" when entry.Value.ValueKind == JsonValueKind.Array:
                    _indexes.AddRange(entry.Value.EnumerateArray().Select(index => index.GetString()!));
                    break;
                case ".indexOn": _indexes.Add(entry.Value.GetString()!); break;
                case ['$', ..]: _anyOther = (entry.Name, new AccessRules(entry.Value)); break;
                default: _children[entry.Name] = new AccessRules(entry.Value); break;
            }
        }
    }

    public bool MayRead(string path, RuleScope scope) => Way(path, scope).Any(rules => Holds(rules._read, scope));

    /// <summary>Whether every change is granted on its own, and leaves only valid data.</summary>
    public bool MayWrite(IReadOnlyList<Change> changes, RuleScope scope) => changes.All(change =>
        Way(change.Path, scope).Any(rules => Holds(rules._write, scope))
        && (change.Value is null || IsValid(change.Path, change.Value, scope)));

    /// <summary>Whether the children at a path may be ordered by what lies at <paramref name="child"/> in each.</summary>
    public bool HasIndex(string path, string child, RuleScope scope) =>
        Way(path, scope).Last()._indexes.Contains(child) && scope.Path == path;

    private static Rule ReadRule(JsonElement rule) => rule.ValueKind switch
    {
        JsonValueKind.True => _ => true,
        JsonValueKind.False => _ => false,
        _ => RuleParser.Parse(rule.GetString()!),
    };

    private static bool Holds(Rule? rule, RuleScope scope)
    {
        try
        {
            return rule?.Invoke(scope) is true;
        }
        catch (RuleException)
        {
            return false;
        }
    }

    private bool IsValid(string path, DataNode value, RuleScope scope)
    {
        var last = this;
        foreach (var rules in Way(path, scope))
        {
            if (!rules.Accepts(scope))
                return false;
            last = rules;
        }

        return scope.Path != path || last.AcceptsChildren(value, scope);
    }

    private bool Accepts(RuleScope scope) => _validate is null || Holds(_validate, scope);

    private bool AcceptsChildren(DataNode value, RuleScope scope)
    {
        if (_children.Count == 0 && _anyOther is null)
            return true;

        var path = scope.Path;
        foreach (var (key, child) in value.Children)
        {
            scope.Path = path;
            if (Step(key, scope) is { } rules && !(rules.Accepts(scope) && rules.AcceptsChildren(child, scope)))
                return false;
        }

        return true;
    }

    /// <summary>The rules from the root down to a path, as far as there are any. The scope follows each step.</summary>
    private IEnumerable<AccessRules> Way(string path, RuleScope scope)
    {
        scope.Path = "";
        yield return this;

        var rules = this;
        foreach (var key in path.Split('/', StringSplitOptions.RemoveEmptyEntries))
        {
            rules = rules.Step(key, scope);
            if (rules is null)
                yield break;
            yield return rules;
        }
    }

    private AccessRules? Step(string key, RuleScope scope)
    {
        if (!_children.TryGetValue(key, out var rules) && _anyOther is { } other)
        {
            scope.Keys[other.Name] = key;
            rules = other.Rules;
        }

        if (rules is not null)
            scope.Path = DataPath.Join(scope.Path, key);
        return rules;
    }
}
