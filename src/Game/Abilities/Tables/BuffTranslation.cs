/*
 * Turns each written buff row into one or more rows for KivBuffData, gathered in Output as JSON.
 * For every form but Previous, AddGroup must have run for all keys before the first Add, since
 * ApplyGroup looks up what it stored. Add then takes the rows in table order: Translate checks the
 * row, ReadPolicy settles how stacks behave, and FinishWindow or Finish writes the result with any
 * private rows. The sets of keys and IDs and the private ID counter last through the whole table,
 * so one instance serves one table.
 */
using System.Text.Json.Nodes;
using Velmoor.Game.Abilities.Rows;
using static Velmoor.Game.Abilities.Tables.BuffCells;

namespace Velmoor.Game.Abilities.Tables;

/// <summary>
/// Turns the rows that designers write into those that fights run on. Some buffs need private rows beside their own: a
/// window counts its stacks in one, a buff whose doses share their time counts them in another.
/// </summary>
internal sealed class BuffTranslation
{
    /// <summary>
    /// Filled by AddGroup and read by ApplyGroup. Null means that no row of the buff names a status
    /// or a speed.
    /// </summary>
    private readonly Dictionary<string, (string? Status, string? AnimationSpeed)> _groups = [];
    private readonly HashSet<string> _keys = [];
    /// <summary>
    /// Holds the written IDs only. Private rows count down from -1, so the two kinds can't meet.
    /// </summary>
    private readonly HashSet<int> _ids = [];
    private int _privateID;

    public required BuffTableForm Form { get; init; }
    /// <summary>
    /// A row with a cell outside these columns is refused.
    /// </summary>
    public required IReadOnlyList<string> Columns { get; init; }
    /// <summary>
    /// Handed to RowEffects in AddGroup and in Translate alike, so both passes read a row by the
    /// same rule.
    /// </summary>
    public required bool HasStatColumns { get; init; }

    /// <summary>
    /// Keeps the order of the written rows, with private rows in between: a window stands before
    /// its stack rows, a count row before the attack that uses it.
    /// </summary>
    public JsonArray Output { get; } = [];

    /// <summary>Finds the status and the animation speed that the rows of a buff share.</summary>
    public void AddGroup(string key, IEnumerable<JsonNode> rows)
    {
        string? status = null;
        string? speed = null;
        foreach (var source in rows)
        {
            // A scratch row: RowEffects writes into it, two of its cells are compared, and then it
            // is dropped. The rows for Output are built later, in Translate.
            var row = new JsonObject { [nameof(KivBuffData.RuntimeEffectType)] = PlainEffect };
            RowEffects(source, row, HasStatColumns);
            if (row.Cell(nameof(KivBuffData.RuntimeEffectType)) is var effect and not PlainEffect)
            {
                Require(status is null || status == effect, "Group cannot declare conflicting status types");
                status = effect;
            }

            if (row.Cell(nameof(KivBuffData.AnimationSpeedPercent)) is { Length: > 0 } percent)
            {
                Require(speed is null || speed == percent, "Group cannot declare conflicting animation speeds");
                speed = percent;
            }
        }

        // Stored even when both are null, because ApplyGroup indexes by key and would throw for
        // one that is absent.
        _groups[key] = (status, speed);
    }

    public void Add(JsonNode? source)
    {
        Require(source is JsonObject, "BuffData rows must be objects.");
        var key = source.Cell("Key");
        BuffTable.Naming(key, () => Translate(source.AsObject(), key));
    }

    private void Translate(JsonObject source, string key)
    {
        // Without an unexpected column FirstOrDefault gives an empty pair, whose Key is null. The
        // previous form skips ShareSettings, so this is where its columns are checked.
        var unexpected = source.FirstOrDefault(cell => !Columns.Contains(cell.Key)).Key;
        Require(unexpected is null, "Unexpected column " + unexpected);
        // True for the first row of a key only. That row carries what a buff may hold just once:
        // its animation speed and its count of applications.
        var isNewKey = _keys.Add(key);
        Require(
            key.Length > 0 && !key.StartsWith(BuffTable.PrivatePrefix, StringComparison.Ordinal) && (isNewKey || Form != BuffTableForm.Previous),
            "Requires a nonempty public Key (previous-format keys must be unique)");
        // Rows of one key still need an ID each. Negative numbers are left to private rows.
        var id = Integer(source.Cell("ID"));
        Require(id >= 0 && _ids.Add(id), "Requires a unique nonnegative ID");

        var policy = ReadPolicy(source);
        var row = new JsonObject
        {
            [nameof(KivBuffData.ID)] = id,
            [nameof(KivBuffData.Key)] = key,
            [nameof(KivBuffData.MaxStacks)] = policy.Cap,
            [nameof(KivBuffData.RuntimeEffectType)] = PlainEffect,
            [nameof(KivBuffData.RefreshDurationOnReapply)] = policy.Reapply is "Refresh" or "AddStackAndRefresh",
            [nameof(KivBuffData.IconPath)] = source.Cell("IconPath"),
        };
        if (Form == BuffTableForm.Current)
        {
            row[nameof(KivBuffData.OnDurationExpired)] = policy.ExpireAction;
            row[nameof(KivBuffData.IndependentStackTimers)] = policy.IsIndependent;
        }

        // Comes before ApplyGroup and FinishWindow, which both read the duration back from the
        // row.
        Duration(row, source.Cell("Duration"), Form == BuffTableForm.Previous);
        var stats = Form == BuffTableForm.Previous ? Effects(source.Cell("Effects"), row) : RowEffects(source, row, HasStatColumns);
        if (Form != BuffTableForm.Previous)
            ApplyGroup(row, key, isNewKey);
        // Checked after ApplyGroup, because the status may be written on another row of the same
        // buff.
        Require(
            !row.ContainsKey(nameof(KivBuffData.ScaleDebuffDuration)) || HasStatus(row),
            "DebuffDuration requires an explicit status effect");

        Tick(source, row);
        Presentation(source, row, policy.Stacking == "SharedWindow");
        if (policy.Stacking == "SharedWindow")
            FinishWindow(row, key, stats, policy.Cap);
        else
            Finish(row, key, stats, policy, isNewKey);
    }

    private StackPolicy ReadPolicy(JsonObject source)
    {
        var unlimited = Form == BuffTableForm.Previous ? "Unlimited" : "-1";
        // Unlimited becomes 0 here, so a written 0 must not pass for it. In the newer forms -1
        // gives 0, 3 gives 3, and a written 0 is refused below.
        var cap = source.Cell("MaxStacks") == unlimited ? 0 : Integer(source.Cell("MaxStacks"));
        Require(cap > 0 || source.Cell("MaxStacks") == unlimited, "Use -1 or a positive MaxStacks");

        var policy = Form switch
        {
            BuffTableForm.Current => ReadCurrentPolicy(source),
            BuffTableForm.Previous => new StackPolicy { Stacking = source.Cell("Stacking"), Reapply = source.Cell("Reapply") },
            _ => new StackPolicy { Stacking = source.Cell("Stacking"), Reapply = Reapply(Selections(source.Cell("OnReApply"))) },
        };
        Require(policy.Stacking is "Independent" or "SharedDuration" or "SharedWindow", "Unknown Stacking policy");
        Require(policy.Reapply is "Ignore" or "Refresh" or "AddStack" or "AddStackAndRefresh", "Unknown Reapply policy");
        var addsNoStack = policy.Reapply is "Ignore" or "Refresh";
        // A window needs a real cap. For the others a cap of 1 goes with any reapplication, while
        // 3 or unlimited with Refresh is refused, as no second stack could ever come.
        if (policy.Stacking == "SharedWindow")
            Require(cap > 0 && addsNoStack, "SharedWindow requires a positive cap and Ignore or Refresh reapplication");
        else
            Require(cap == 1 || !addsNoStack, "Ignore/Refresh requires MaxStacks 1; use AddStack policies for multiple stacks");
        return policy with { Cap = cap };
    }

    private static StackPolicy ReadCurrentPolicy(JsonObject source)
    {
        var expireAction = ExpireAction(source.Cell("OnDurationExpired"));
        var initialStacks = source.Cell("InitialStacks") is { Length: > 0 } cell ? Integer(cell) : 1;
        Require(initialStacks is 0 or 1, "InitialStacks must be 0 or 1");
        var selections = Selections(source.Cell("OnReApply"));
        // The position is remembered and the word replaced by AddStack, so Reapply reads it like
        // any other stack; only IsIndependent keeps the difference.
        var independent = Array.IndexOf(selections, "AddIndependentStack");
        if (independent >= 0)
        {
            Require(!selections.Contains("AddStack"), "Choose AddStack or AddIndependentStack, not both");
            Require(initialStacks == 1 && expireAction == "RemoveStack", "AddIndependentStack requires InitialStacks 1 and RemoveStack");
            selections[independent] = "AddStack";
        }

        // The current form has no Stacking column, so it is derived: InitialStacks 0 makes a
        // window, TickEffects without AddIndependentStack make a shared duration, and the rest is
        // Independent. An empty InitialStacks counts as 1.
        return new StackPolicy
        {
            ExpireAction = expireAction,
            IsIndependent = independent >= 0,
            Reapply = Reapply(selections),
            Stacking = initialStacks == 0 ? "SharedWindow"
                : independent >= 0 || source.Cell("TickEffects").Length == 0 ? "Independent"
                : "SharedDuration",
        };
    }

    private void ApplyGroup(JsonObject row, string key, bool isFirstOfGroup)
    {
        var (status, speed) = _groups[key];
        if (status is not null)
            row[nameof(KivBuffData.RuntimeEffectType)] = status;
        // RowEffects may have put the speed on any row. It is taken off and given to the first row
        // alone, so the buff holds it once.
        row.Remove(nameof(KivBuffData.AnimationSpeedPercent));
        if (isFirstOfGroup && speed is not null)
            row[nameof(KivBuffData.AnimationSpeedPercent)] = speed;
        // Only a status with a time is scaled; at duration 0 the flag isn't set.
        if (HasStatus(row) && row[nameof(KivBuffData.Duration)]!.GetValue<float>() > 0f)
            row[nameof(KivBuffData.ScaleDebuffDuration)] = true;
    }

    /// <summary>The buff itself is only the time in which stacks can be collected.</summary>
    private void FinishWindow(JsonObject row, string key, List<JsonObject> stats, int cap)
    {
        Require(
            row[nameof(KivBuffData.Duration)]!.GetValue<float>() > 0f
            && !row.ContainsKey(nameof(KivBuffData.TickAttackKey)) && !row.ContainsKey(nameof(KivBuffData.TickValue)),
            "SharedWindow requires a timed nonperiodic envelope");
        Require(
            !row.ContainsKey(nameof(KivBuffData.AnimationSpeedPercent)) && !HasStatus(row)
            && stats.All(stat => stat.Cell(nameof(KivBuffData.CalculationType)) == "Additive"),
            "SharedWindow payloads must be additive stats or an empty progress marker");

        // Translate refuses written keys with this prefix, so the name can't clash with one. A
        // window "Rage" with cap 5 keeps MaxStacks 1 and points to "$Buff:Rage:Stacks", whose rows
        // have MaxStacks 5 and the stats.
        var stackKey = BuffTable.PrivatePrefix + key + ":Stacks";
        row[nameof(KivBuffData.StackBuffKey)] = stackKey;
        row[nameof(KivBuffData.MaxStacks)] = 1;
        Output.Add(row);
        // Without stats one empty entry still makes a private row, since the window's StackBuffKey
        // must find something.
        foreach (var stat in stats.DefaultIfEmpty([]))
            Output.Add(With(PrivateRow(stackKey, cap, refreshes: false), stat));
    }

    private void Finish(JsonObject row, string key, List<JsonObject> stats, StackPolicy policy, bool isFirstOfGroup)
    {
        var isPeriodicAttack = row.ContainsKey(nameof(KivBuffData.TickAttackKey));
        // One timer serves all doses: the attack row falls to MaxStacks 1 and the cap moves to the
        // private count row. With cap 5, "Venom" has MaxStacks 1 and "$Buff:Venom:Applications"
        // has 5.
        if (policy is { Stacking: "SharedDuration", Cap: not 1 })
        {
            Require(
                isPeriodicAttack && stats.Count == 0 && policy.Cap > 0
                && (policy.Reapply == "AddStackAndRefresh" || (Form == BuffTableForm.Current && policy.Reapply == "AddStack")),
                "SharedDuration multi-stack buffs currently require a capped periodic attack and AddStackAndRefresh");
            var countKey = BuffTable.PrivatePrefix + key + ":Applications";
            row[nameof(KivBuffData.ReapplyStackKey)] = countKey;
            row[nameof(KivBuffData.MaxStacks)] = 1;
            row[nameof(KivBuffData.AppliedStatusStacks)] = true;
            if (isFirstOfGroup)
                Output.Add(PrivateRow(countKey, policy.Cap, refreshes: true));
        }

        if (isPeriodicAttack)
        {
            Require(
                stats.Count == 0 && (policy.Stacking == "SharedDuration" || policy.IsIndependent),
                "Periodic attacks require no per-stack stat payload");
            // Doses with timers of their own don't get this flag; those that share their time do.
            if (!policy.IsIndependent)
                row[nameof(KivBuffData.QueryStacksOnTick)] = true;
        }

        // The first stat stays on the written row and each further one gets a copy with the same
        // key. ID 7 with three stats gives 7, -1 and -2 if no private ID was used before.
        Output.Add(stats.Count == 0 ? row : With(row, stats[0]));
        foreach (var stat in stats.Skip(1))
        {
            // The copy already holds the first stat's cells, and With writes the next stat over
            // them.
            var further = row.DeepClone().AsObject();
            further[nameof(KivBuffData.ID)] = --_privateID;
            further.Remove(nameof(KivBuffData.AnimationSpeedPercent));
            Output.Add(With(further, stat));
        }
    }

    private JsonObject PrivateRow(string key, int cap, bool refreshes) => new()
    {
        [nameof(KivBuffData.ID)] = --_privateID,
        [nameof(KivBuffData.Key)] = key,
        [nameof(KivBuffData.MaxStacks)] = cap,
        [nameof(KivBuffData.RuntimeEffectType)] = PlainEffect,
        [nameof(KivBuffData.RefreshDurationOnReapply)] = refreshes,
    };

    /// <summary>
    /// Changes the given row and returns it. Values are cloned because a JSON node can have only
    /// one parent; a null value would throw.
    /// </summary>
    private static JsonObject With(JsonObject row, JsonObject stat)
    {
        foreach (var (column, value) in stat)
            row[column] = value!.DeepClone();
        return row;
    }

    private static bool HasStatus(JsonObject row) => BuffTable.Statuses.Contains(row.Cell(nameof(KivBuffData.RuntimeEffectType)));

    /// <summary>How stacks of a buff come and go.</summary>
    private sealed record StackPolicy
    {
        /// <summary>0 is without end.</summary>
        public int Cap { get; init; }

        public string Stacking { get; init; } = "";
        public string Reapply { get; init; } = "";
        public string ExpireAction { get; init; } = "";
        /// <summary>
        /// Set by AddIndependentStack alone. Stacking can be "Independent" while this is false, as
        /// for a current buff without TickEffects.
        /// </summary>
        public bool IsIndependent { get; init; }
    }
}
