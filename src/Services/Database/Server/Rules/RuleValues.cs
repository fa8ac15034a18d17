using System.Text.RegularExpressions;

namespace Velmoor.Services.Database.Server.Rules;

/// <summary>What values of the rules language can do. Whatever makes no sense makes the rule refuse.</summary>
internal static class RuleValues
{
    public static bool Truth(object? value) => value as bool? ?? throw new RuleException($"{value ?? "null"} is not a truth value");

    public static double Number(object? value) => value as double? ?? throw new RuleException($"{value ?? "null"} is not a number");

    public static int Compare(object? one, object? other) => (one, other) switch
    {
        (double a, double b) => a.CompareTo(b),
        (string a, string b) => string.CompareOrdinal(a, b),
        _ => throw new RuleException($"{one ?? "null"} and {other ?? "null"} have no order"),
    };

    public static object Add(object? one, object? other) =>
        one is string || other is string ? Text(one) + Text(other) : Number(one) + Number(other);

    public static object? Property(object? owner, string name) => (owner, name) switch
    {
        (Sender sender, "uid") => sender.Uid,
        (string text, "length") => (double)text.Length,
        _ => throw new RuleException($"{owner ?? "null"} has no {name}"),
    };

    public static object? Call(object? owner, string name, object?[] arguments) => (owner, name, arguments) switch
    {
        (DataPoint data, "child", [string path]) => data.Child(path),
        (DataPoint data, "parent", []) => data.Parent(),
        (DataPoint data, "val", []) => data.Value(),
        (DataPoint data, "exists", []) => data.Exists(),
        (DataPoint data, "isString", []) => data.Value() is string,
        (DataPoint data, "isNumber", []) => data.Value() is double,
        (DataPoint data, "hasChildren", []) => data.Value() is DataPoint,
        (DataPoint data, "hasChildren", [object?[] keys]) => keys.All(key => data.Child((string)key!).Exists()),
        (string text, "beginsWith", [string start]) => text.StartsWith(start, StringComparison.Ordinal),
        (string text, "replace", [string { Length: > 0 } part, string other]) => text.Replace(part, other, StringComparison.Ordinal),
        (string text, "matches", [Regex pattern]) => pattern.IsMatch(text),
        _ => throw new RuleException($"{owner ?? "null"} has no {name}() with {arguments.Length} arguments"),
    };

    private static string Text(object? value) => value switch
    {
        string text => text,
        double number when number == Math.Truncate(number) => number.ToString("F0"),
        double number => number.ToString("R"), // with all its digits: half a coin must not pass for none
        _ => throw new RuleException($"{value ?? "null"} does not join a text"),
    };
}
