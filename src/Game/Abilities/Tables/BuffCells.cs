/*
 * Turns the text cells of a buff row into typed entries of a JSON row named after the properties
 * of KivBuffData. Split cuts a cell into entries and ParsedCall reads each "Name(a;b)", which the
 * column methods then check and write. The caller passes a row whose RuntimeEffectType is already
 * PlainEffect; RowEffects may put a status there, Tick reads it, and Presentation looks for the
 * TickInterval that Tick wrote, so they must run in that order. Changes of stats are returned
 * instead of written. The first mistake throws and can leave the row partly filled.
 */
using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using System.Text.Json.Nodes;
using QV.GameActors;
using Velmoor.Game.Abilities.Rows;

namespace Velmoor.Game.Abilities.Tables;

/// <summary>
/// Reads the cells of the buff table, such as "Attack(Poison)" and "5;PoisonDuration", and writes what they say into the
/// row that is being made.
/// </summary>
internal static class BuffCells
{
    /// <summary>The effect of a row that only carries stats or marks somebody.</summary>
    public const string PlainEffect = "ConsumerBoundEffect";

    private static readonly string[] Anchors = ["Head", "Body", "Feet"];
    private static readonly string[] DisplayOptions = ["Icon", "Hidden", "Stacks", "AfterFirstTick"];
    private static readonly string[] ReapplyOptions = ["None", "AddStack", "Refresh"];

    /// <summary>The text of a cell, empty when there is none.</summary>
    public static string Cell(this JsonNode? row, string column) => row?[column]?.ToString().Trim() ?? "";

    /// <summary>
    /// The attribute tells the compiler that the condition holds afterwards. The fault text is
    /// built before the call even when nothing is wrong, so whatever it interpolates must be
    /// readable in either case.
    /// </summary>
    public static void Require([DoesNotReturnIf(false)] bool condition, string fault)
    {
        if (!condition)
            throw new ArgumentException(fault);
    }

    public static int Integer(string text) => int.Parse(text, NumberStyles.Integer, CultureInfo.InvariantCulture);

    /// <summary>
    /// Text that is no number throws a FormatException from the parser, not the ArgumentException
    /// of Require. NaN fails the comparison with zero, and infinity fails the second test.
    /// </summary>
    public static float Positive(string text)
    {
        var value = float.Parse(text, NumberStyles.Float, CultureInfo.InvariantCulture);
        Require(value > 0f && float.IsFinite(value), "Expected a positive finite number");
        return value;
    }

    /// <summary>The pieces between ";" and ",", blank ones too.</summary>
    public static string[] Selections(string text) => [.. text.Split(';', ',').Select(piece => piece.Trim())];

    /// <summary>The entries between ";" outside of brackets and braces. None may be blank.</summary>
    public static List<string> Split(string text)
    {
        var entries = new List<string>();
        if (string.IsNullOrWhiteSpace(text))
            return entries;

        // Brackets and braces are counted apart, and a ";" separates only when both counts are
        // zero. "Stat(a;b;c);Stun()" therefore gives two entries, and the inner ";" are left for
        // ParsedCall to split.
        var (brackets, braces, start) = (0, 0, 0);
        for (var i = 0; i < text.Length; i++)
        {
            switch (text[i])
            {
                case '(':
                    brackets++;
                    break;
                case ')':
                    // Checked at once and not just at the end, so ")(" fails although its counts
                    // even out.
                    Require(--brackets >= 0, "Unbalanced expression");
                    break;
                case '{':
                    braces++;
                    break;
                case '}':
                    Require(--braces >= 0, "Unbalanced expression");
                    break;
                case ';' when brackets == 0 && braces == 0:
                    entries.Add(text[start..i].Trim());
                    start = i + 1;
                    break;
            }
        }

        Require(brackets == 0 && braces == 0, "Unbalanced expression");
        entries.Add(text[start..].Trim());
        // A trailing ";" leaves a blank last entry and is refused here. A wholly blank text has
        // returned an empty list above, which is how "Stun()" comes to have no arguments.
        Require(!entries.Contains(""), "Empty expression entry");
        return entries;
    }

    /// <summary>
    /// Anything beside the one word is refused, even a stray separator: "RemoveBuff;" splits into
    /// two pieces.
    /// </summary>
    public static string ExpireAction(string cell) => Selections(cell) is ["RemoveBuff" or "RemoveStack"] selected
        ? selected[0]
        : throw new ArgumentException("OnDurationExpired must select exactly one of RemoveBuff or RemoveStack");

    /// <summary>The policy that the selections add up to.</summary>
    public static string Reapply(string[] selections)
    {
        // Needs at least one piece, which Selections gives even for a blank cell; that blank piece
        // is refused here as an unknown option.
        Require(selections.All(ReapplyOptions.Contains) && selections.Distinct().Count() == selections.Length, "OnReApply accepts None, AddStack, Refresh");
        if (selections.Contains("None"))
        {
            Require(selections.Length == 1, "OnReApply None cannot be combined with other selections");
            return "Ignore";
        }

        // Order does not matter: "Refresh;AddStack" and "AddStack;Refresh" both become
        // "AddStackAndRefresh". A single choice keeps its own name.
        return selections.Length == 2 ? "AddStackAndRefresh" : selections[0];
    }

    /// <summary>
    /// Accepts two spellings. The previous one says "UntilRemoved" and may use calls, while the
    /// current one says "-1" and takes plain seconds with an optional stat. Each refuses the
    /// other's word for no end.
    /// </summary>
    public static void Duration(JsonObject row, string cell, bool isPrevious)
    {
        if (cell == (isPrevious ? "UntilRemoved" : "-1"))
        {
            // Zero stands for a buff without an end. A written "0" does not get here: it is parsed
            // as a number below and refused.
            row[nameof(KivBuffData.Duration)] = 0f;
            return;
        }

        if (float.TryParse(cell, NumberStyles.Float, CultureInfo.InvariantCulture, out var seconds))
        {
            Require(seconds > 0f && float.IsFinite(seconds), "Use a positive Duration or -1");
            row[nameof(KivBuffData.Duration)] = seconds;
            return;
        }

        List<string> parts;
        if (isPrevious)
        {
            // A bare pair is wrapped so that one reader serves both: "5;PoisonDuration" is read as
            // "Duration(5;PoisonDuration)". Text with neither bracket nor ";" goes in unchanged
            // and fails as no call.
            var call = ParsedCall.Read(cell.Contains('(') || !cell.Contains(';') ? cell : $"Duration({cell})");
            Require(call.Name is "Duration" or "DebuffDuration" && call.Args.Count is 1 or 2, "Invalid Duration expression");
            if (call.Name == "DebuffDuration")
                row[nameof(KivBuffData.ScaleDebuffDuration)] = true;
            parts = call.Args;
        }
        else
        {
            parts = Split(cell);
            // A single part can't be valid here, since plain seconds have returned above.
            Require(parts.Count == 2 && !parts.Any(part => part.Contains('(')), "Duration must be seconds, -1, or seconds;DurationStat");
        }

        row[nameof(KivBuffData.Duration)] = Positive(parts[0]);
        if (parts.Count == 2)
            row[nameof(KivBuffData.DurationBonusStatTag)] = parts[1];
    }

    /// <summary>Reads what a row does, and gives its changes of stats.</summary>
    /// <param name="hasStatColumns">Stats stand in columns of their own, not among the effects.</param>
    public static List<JsonObject> RowEffects(JsonNode source, JsonObject row, bool hasStatColumns)
    {
        // This holds each row to one entry in Effects, whichever layout the stats use.
        var effects = CombineEffects(source.Cell("Effects"), source.Cell("EffectValue"));
        if (hasStatColumns)
        {
            Require(
                !Split(effects).Any(entry => ParsedCall.Read(entry).Name is "Stat" or "AnimationSpeed"),
                "Use StatTag/CalculationType/Value or AnimationSpeedPercent instead of Stat/AnimationSpeed Effects");
        }

        // Effects come before the StatusEffect column, and both write through Status, which
        // accepts one status per row. "Stun" in one and a status in the other therefore throws.
        var stats = Effects(effects, row);
        if (source.Cell("StatusEffect") is { Length: > 0 } status)
            Status(row, status);
        if (!hasStatColumns)
            return stats;

        // The order is that of the arguments of Stat: tag, value, calculation. Joining the cells
        // into a call sends them through the same checks as a written effect, so a loose ";" in a
        // cell makes a fourth argument and fails.
        string[] stat = [source.Cell("StatTag"), source.Cell("Value"), source.Cell("CalculationType")];
        if (stat.Any(cell => cell.Length > 0))
        {
            Require(stat.All(cell => cell.Length > 0), "StatTag, CalculationType and Value must be specified together");
            stats.AddRange(Effects($"Stat({string.Join(';', stat)})", row));
        }

        if (source.Cell("AnimationSpeedPercent") is { Length: > 0 } speed)
        {
            // Called for its check alone; the row keeps the speed as text.
            Positive(speed);
            row[nameof(KivBuffData.AnimationSpeedPercent)] = speed;
        }

        return stats;
    }

    /// <summary>Reads a list of effects, and gives the changes of stats among them.</summary>
    public static List<JsonObject> Effects(string text, JsonObject row)
    {
        var stats = new List<JsonObject>();
        foreach (var call in Split(text).Select(ParsedCall.Read))
        {
            switch (call.Name)
            {
                case "Stat":
                    call.Expect(3);
                    // TryParse also takes numerals, so IsDefined is needed to refuse a number that
                    // no calculation has.
                    Require(Enum.TryParse<CalculationType>(call.Args[2], out var type) && Enum.IsDefined(type), "Invalid stat calculation");
                    // One JSON row has room for one StatTag, so each change becomes an object of
                    // its own. The value is passed on as text and is not checked here.
                    stats.Add(new JsonObject
                    {
                        [nameof(KivBuffData.StatTag)] = call.Args[0],
                        [nameof(KivBuffData.Value)] = call.Args[1],
                        [nameof(KivBuffData.CalculationType)] = call.Args[2],
                    });
                    break;
                case "AnimationSpeed":
                    call.Expect(1);
                    Positive(call.Args[0]);
                    Require(!row.ContainsKey(nameof(KivBuffData.AnimationSpeedPercent)), "Only one AnimationSpeed effect is allowed");
                    row[nameof(KivBuffData.AnimationSpeedPercent)] = call.Args[0];
                    break;
                case "Status":
                    call.Expect(1);
                    Status(row, call.Args[0]);
                    break;
                // Short forms: "Stun()" does the same as "Status(Stun)".
                case "Stun" or "Freeze":
                    call.Expect(0);
                    Status(row, call.Name);
                    break;
                default:
                    throw new ArgumentException("Unknown active effect " + call.Name);
            }
        }

        return stats;
    }

    public static void Tick(JsonNode source, JsonObject row)
    {
        // The two columns go together. With both blank there is no tick; an interval alone fails
        // on the entry count, and an effect alone fails when the blank interval is parsed.
        if (source.Cell("TickInterval").Length == 0 && source.Cell("TickEffects").Length == 0)
            return;

        var entries = Split(source.Cell("TickEffects"));
        Require(entries.Count == 1, "TickEffects requires exactly one Attack or Heal call");
        var milliseconds = Positive(source.Cell("TickInterval")) * 1000f;
        var whole = MathF.Round(milliseconds);
        // The row holds whole milliseconds. 0.5 becomes 500, while 0.0015 gives 1.5, rounds to 2
        // and is refused. The small tolerance allows for float error, and the upper bound keeps
        // the cast to int in range.
        Require(whole is >= 1f and < int.MaxValue && MathF.Abs(milliseconds - whole) <= 0.0001f, "TickInterval must have millisecond precision");
        row[nameof(KivBuffData.TickInterval)] = (int)whole;

        var call = ParsedCall.Read(entries[0]);
        Require(call.Args.Count == 1, "Tick effect requires a value/key");
        var effect = row.Cell(nameof(KivBuffData.RuntimeEffectType));
        switch (call.Name)
        {
            case "Attack":
                // An attack leaves the status in place as the row's effect, whereas Heal below
                // replaces the plain effect. That is why one demands a status and the other
                // demands that there is none.
                Require(BuffTable.Statuses.Contains(effect), "Periodic attack needs an explicit Status effect");
                row[nameof(KivBuffData.TickAttackKey)] = call.Args[0];
                break;
            case "Heal":
                Require(effect == PlainEffect, "Periodic Heal cannot also declare a status");
                row[nameof(KivBuffData.RuntimeEffectType)] = "Heal";
                row[nameof(KivBuffData.TickValue)] = call.Args[0];
                break;
            default:
                throw new ArgumentException("Unknown tick effect " + call.Name);
        }
    }

    /// <param name="isWindow">The buff collects stacks within its time.</param>
    public static void Presentation(JsonNode source, JsonObject row, bool isWindow)
    {
        var options = Split(source.Cell("Display"));
        Require(options.All(DisplayOptions.Contains) && options.Distinct().Count() == options.Count, "Invalid Display options");
        Require(!options.Contains("Hidden") || options.Count == 1, "Hidden cannot be combined with other Display options");
        // Written even when false, because an unset ShowStackCount means something else to
        // KivBuffData: it shows the count of everything that can stack.
        row[nameof(KivBuffData.ShowStackCount)] = options.Contains("Stacks");
        row[nameof(KivBuffData.ShowAfterFirstTick)] = options.Contains("AfterFirstTick");
        // IconPath must be in the row by now. Without the Icon option it is blanked, so a path
        // alone shows nothing.
        if (options.Contains("Icon"))
            Require(row.Cell(nameof(KivBuffData.IconPath)).Length > 0, "Display Icon requires IconPath");
        else
            row[nameof(KivBuffData.IconPath)] = "";
        Require(!options.Contains("AfterFirstTick") || row.ContainsKey(nameof(KivBuffData.TickInterval)), "AfterFirstTick requires periodic effects");

        foreach (var call in Split(source.Cell("Visuals")).Select(ParsedCall.Read))
        {
            switch (call.Name)
            {
                case "Start":
                    call.Expect(2);
                    // HasStart looks at the row itself, so a second Start is refused.
                    Require(!HasStart() && Anchors.Contains(call.Args[1]), "Invalid Start visual");
                    row[nameof(KivBuffData.BuffStartVisualPrefabPath)] = call.Args[0];
                    row[nameof(KivBuffData.StatusEffectPosition)] = call.Args[1];
                    break;
                case "ReplayOnReapply":
                    call.Expect(0);
                    row[nameof(KivBuffData.RestartVisualOnGrant)] = true;
                    break;
                case "ReplayOnStack":
                    call.Expect(0);
                    row[nameof(KivBuffData.VisualOnStackEvent)] = true;
                    break;
                default:
                    throw new ArgumentException("Unknown Visuals command " + call.Name);
            }
        }

        // Checked after the loop so that a replay command may stand before its Start. The presence
        // of the key is the flag, as these commands write nothing but true.
        var replaysOnStack = row.ContainsKey(nameof(KivBuffData.VisualOnStackEvent));
        Require(HasStart() || !(replaysOnStack || row.ContainsKey(nameof(KivBuffData.RestartVisualOnGrant))), "Visual replay requires a Start visual");
        Require(isWindow || !replaysOnStack, "ReplayOnStack requires InitialStacks 0");

        bool HasStart() => row.ContainsKey(nameof(KivBuffData.BuffStartVisualPrefabPath));
    }

    /// <summary>An effect whose arguments stand in a column beside it becomes one call.</summary>
    private static string CombineEffects(string effects, string arguments)
    {
        var entries = Split(effects);
        if (entries.Count == 0)
        {
            Require(arguments.Length == 0, "EffectValue has no matching Effects entry");
            return "";
        }

        // Builds the call from two cells: "AnimationSpeed" beside "120" becomes
        // "AnimationSpeed(120)", and "Stun" beside a blank cell becomes "Stun()". An entry with
        // brackets of its own must have them empty.
        Require(entries.Count == 1, "Use one effect per row; add another row with the same Key for another effect");
        if (!entries[0].Contains('('))
            return $"{entries[0]}({arguments})";
        Require(
            ParsedCall.Read(entries[0]).Args.Count == 0 && arguments.Length == 0,
            "Put effect arguments in EffectValue; empty calls such as Stun() stay in Effects");
        return entries[0];
    }

    private static void Status(JsonObject row, string name)
    {
        // PlainEffect marks a row whose effect is still free, so a second status fails here, even
        // the same one again.
        Require(
            BuffTable.Statuses.Contains(name) && row.Cell(nameof(KivBuffData.RuntimeEffectType)) == PlainEffect,
            "Requires at most one recognized status effect");
        row[nameof(KivBuffData.RuntimeEffectType)] = name;
    }

    /// <summary>"Name(a;b)".</summary>
    private sealed record ParsedCall(string Name, List<string> Args)
    {
        public static ParsedCall Read(string entry)
        {
            var open = entry.IndexOf('(');
            Require(open > 0 && entry.EndsWith(')'), "Expected Name(arguments): " + entry);
            // Takes what lies between the first "(" and the last character. "A(1)B(2)" passes the
            // check above, but its inside, "1)B(2", is then refused by Split as unbalanced.
            return new ParsedCall(entry[..open].Trim(), Split(entry[(open + 1)..^1]));
        }

        public void Expect(int count) => Require(Args.Count == count, $"{Name} requires {count} arguments");
    }
}
