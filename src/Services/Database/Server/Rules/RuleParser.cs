using System.Text.RegularExpressions;

namespace Velmoor.Services.Database.Server.Rules;

/// <summary>One expression of the rules file, ready to be asked.</summary>
internal delegate object? Rule(RuleScope scope);

/// <summary>Reads expressions such as <c>auth != null &amp;&amp; $guid === auth.uid</c>.</summary>
internal sealed partial class RuleParser
{
    // Weakest first. What stands in one row binds equally.
    private static readonly string[][] Operators =
        [["||"], ["&&"], ["===", "!==", "==", "!="], ["<=", ">=", "<", ">"], ["+", "-"], ["*"]];

    private readonly string _text;
    private readonly List<string> _words;
    private int _next;

    private RuleParser(string text)
    {
        _text = text;
        _words = [.. Words().Matches(text).Select(word => word.Value)];
    }

    /// <exception cref="FormatException">The text is no expression of the rules language.</exception>
    public static Rule Parse(string text)
    {
        var parser = new RuleParser(text);
        var rule = parser.ReadChoice();
        return parser._next == parser._words.Count ? rule : throw parser.Misfit();
    }

    [GeneratedRegex("""'[^']*'|"[^"]*"|/[^/]+/|\$?\w+(?:\.\d+)?|===|!==|==|!=|<=|>=|&&|\|\||\S""")]
    private static partial Regex Words();

    private Rule ReadChoice()
    {
        var condition = ReadOperation(0);
        if (!Take("?"))
            return condition;
        var yes = ReadChoice();
        Expect(":");
        var no = ReadChoice();
        return scope => RuleValues.Truth(condition(scope)) ? yes(scope) : no(scope);
    }

    private Rule ReadOperation(int strength)
    {
        if (strength == Operators.Length)
            return ReadUnary();

        var left = ReadOperation(strength + 1);
        while (_next < _words.Count && Operators[strength].Contains(_words[_next]))
        {
            var sign = _words[_next++];
            var (first, second) = (left, ReadOperation(strength + 1));
            left = sign switch
            {
                "||" => scope => RuleValues.Truth(first(scope)) || RuleValues.Truth(second(scope)),
                "&&" => scope => RuleValues.Truth(first(scope)) && RuleValues.Truth(second(scope)),
                "===" or "==" => scope => Equals(first(scope), second(scope)),
                "!==" or "!=" => scope => !Equals(first(scope), second(scope)),
                "<" => scope => RuleValues.Compare(first(scope), second(scope)) < 0,
                "<=" => scope => RuleValues.Compare(first(scope), second(scope)) <= 0,
                ">" => scope => RuleValues.Compare(first(scope), second(scope)) > 0,
                ">=" => scope => RuleValues.Compare(first(scope), second(scope)) >= 0,
                "+" => scope => RuleValues.Add(first(scope), second(scope)),
                "-" => scope => RuleValues.Number(first(scope)) - RuleValues.Number(second(scope)),
                _ => scope => RuleValues.Number(first(scope)) * RuleValues.Number(second(scope)),
            };
        }

        return left;
    }

    private Rule ReadUnary()
    {
        if (Take("!"))
        {
            var denied = ReadUnary();
            return scope => !RuleValues.Truth(denied(scope));
        }

        if (Take("-"))
        {
            var negated = ReadUnary();
            return scope => -RuleValues.Number(negated(scope));
        }

        var value = ReadValue();
        while (Take("."))
        {
            var (owner, name) = (value, Take());
            if (!Take("("))
            {
                value = scope => RuleValues.Property(owner(scope), name);
                continue;
            }

            var arguments = ReadList(")");
            value = scope => RuleValues.Call(owner(scope), name, [.. arguments.Select(argument => argument(scope))]);
        }

        return value;
    }

    private Rule ReadValue()
    {
        var word = Take();
        switch (word)
        {
            case "(":
                var inner = ReadChoice();
                Expect(")");
                return inner;
            case "[":
                var items = ReadList("]");
                return scope => items.Select(item => item(scope)).ToArray();
            case "null": return _ => null;
            case "true": return _ => true;
            case "false": return _ => false;
            case "auth": return scope => scope.Uid is { } uid ? new Sender(uid) : null;
            case "now": return scope => scope.Now;
            case "root": return scope => new DataPoint(scope.Before, "");
            case "data": return scope => new DataPoint(scope.Before, scope.Path);
            case "newData": return scope => new DataPoint(scope.After, scope.Path);
            case ['\'' or '"', _, ..]:
                var text = word[1..^1];
                return _ => text;
            case ['/', _, ..]:
                var pattern = new Regex(word[1..^1], RegexOptions.CultureInvariant);
                return _ => pattern;
            case ['$', _, ..]:
                return scope => scope.Keys.GetValueOrDefault(word) ?? throw new RuleException($"{word} is not known here");
        }

        if (!double.TryParse(word, out var number))
            throw Misfit();
        return _ => number;
    }

    private List<Rule> ReadList(string end)
    {
        var items = new List<Rule>();
        while (!Take(end))
        {
            if (items.Count > 0)
                Expect(",");
            items.Add(ReadChoice());
        }

        return items;
    }

    private string Take() => _next < _words.Count ? _words[_next++] : throw Misfit();

    private bool Take(string word)
    {
        if (_next >= _words.Count || _words[_next] != word)
            return false;
        _next++;
        return true;
    }

    private void Expect(string word)
    {
        if (!Take(word))
            throw Misfit();
    }

    private FormatException Misfit() =>
        new($"\"{_text}\": {(_next < _words.Count ? $"did not expect {_words[_next]}" : "it ends too early")}");
}
