/*
 * Pins down the arithmetic, notification and lifetime rules of stats. The tests take a stat from a
 * CombatUnit or build one directly, change it through a StatModifier or its base value, and read
 * the result back. A modifier knows its own place, so moving and removing it go through the
 * modifier and not through the stat. Listeners run inside these calls, which lets two of the tests
 * watch or disturb a change halfway.
 */
using QV.GameActors;

namespace QV.Tests.GameActors;

public class StatTests
{
    /// <summary>
    /// The fourth row in steps: 50 + 10 + 5 = 65, times 150 % = 97.5, plus 20 - 10 = 10 % makes
    /// 107.25. Whole values round up, so that becomes 108 and -3.7 becomes -3.
    /// </summary>
    [Theory]
    [InlineData(10f, "", 10f, 10)]
    [InlineData(10.0001f, "", 10.0001f, 11)]
    [InlineData(-3.7f, "", -3.7f, -3)]
    [InlineData(50f, "+10 +5 *150 %20 %-10", 107.25f, 108)]
    [InlineData(100f, "%10", 110f, 110)] // a double would make 111 of it
    [InlineData(100f, "%20", 120.000008f, 121)]
    [InlineData(80f, "*0", 0f, 0)]
    public void A_stat_adds_then_multiplies_then_takes_percents(float baseValue, string modifiers, float expected, int whole)
    {
        var unit = new CombatUnit();
        var stat = unit.AddStat("Attack", baseValue);
        foreach (var text in modifiers.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            // '%' falls to the last arm. The rest is parsed with its sign, so "%-10" is a
            // percentage of -10.
            var type = text[0] switch { '+' => CalculationType.Additive, '*' => CalculationType.Multiply, _ => CalculationType.PercentIncrease };
            new StatModifier().AttachToCombatUnit(unit, "Attack", int.Parse(text[1..]), type);
        }

        Assert.Equal(expected, stat.GetFinalValueFloat());
        Assert.Equal(whole, stat.GetFinalValueInt());
        // GetValue gives the base value, which modifiers leave alone.
        Assert.Equal(baseValue, unit.GetValue("Attack"));
    }

    [Fact]
    public void A_modifier_is_always_in_one_place_and_tells_both_values_when_it_joins()
    {
        var (unit, other) = (new CombatUnit(), new CombatUnit());
        var heard = new List<float>();
        var stat = unit.GetStatByTag("Attack").SetBaseValue(100f);
        stat.Register(() => heard.Add(stat.GetFinalValueFloat()));
        var modifier = new StatModifier();

        modifier.AttachToCombatUnit(unit, "Attack", 50f, CalculationType.Additive);
        Assert.Equal([100f, 150f], heard); // the first call still sees the old value
        modifier.AttachToCombatUnit(unit, "Attack", 60f, CalculationType.Additive);
        Assert.Equal([100f, 150f, 160f], heard);

        // 60 % of 100 gives the same 160 as the 60 points before. Had the additive entry stayed as
        // well, the result would be 160 * 1.6 = 256.
        modifier.AttachToCombatUnit(unit, "Attack", 60f, CalculationType.PercentIncrease);
        Assert.Equal(160f, stat.GetFinalValueFloat());
        Assert.Single(stat.GetAllModifiers());

        modifier.AttachToCombatUnit(other, "Attack", 60f, CalculationType.Additive);
        Assert.Empty(stat.GetAllModifiers());
        Assert.Equal(60, other.GetStatByTag("Attack").GetFinalValue());

        modifier.RemoveFromCombatUnit();
        modifier.RemoveFromCombatUnit();
        Assert.Equal(0, other.GetStatByTag("Attack").GetFinalValue());
    }

    [Fact]
    public void A_listener_may_take_a_modifier_off_while_it_joins()
    {
        var unit = new CombatUnit();
        var stat = unit.GetStatByTag("Attack");
        var modifier = new StatModifier();
        // The removal runs inside AttachToCombatUnit, before that call has returned.
        stat.Register(modifier.RemoveFromCombatUnit);
        modifier.AttachToCombatUnit(unit, "Attack", 50f, CalculationType.Additive);
        Assert.Equal(0, stat.GetFinalValueInt());

        // With the listener still there, the modifier would be taken off again at once.
        stat.ClearEvent();
        modifier.AttachToCombatUnit(unit, "Attack", 50f, CalculationType.Additive);
        Assert.Equal(50, stat.GetFinalValueInt());
    }

    /// <summary>
    /// 98 + 5 is cut to 100 and 3 - 10 is raised to 0. In the last row 8 is first cut to 5 and then
    /// raised to 10.
    /// </summary>
    [Theory]
    [InlineData(98f, 5f, 100f, 0f, 100f)]
    [InlineData(3f, -10f, 100f, 0f, 0f)]
    [InlineData(7f, 1f, 5f, 10f, 10f)] // the lower bound wins
    public void A_base_value_stays_in_its_bounds(float from, float change, float max, float min, float expected) =>
        Assert.Equal(expected, new Stat("Mana", from).AddToBaseValue(change, max, min).GetBaseValue());

    [Fact]
    public void A_stat_is_made_when_it_is_first_asked_for_and_never_twice()
    {
        using var game = new GameHost();
        var warnings = 0;
        Log.Listen(line => warnings += line.Level == LogLevel.Warning ? 1 : 0);
        var unit = new CombatUnit();
        var added = 0;
        unit.OnStatsFieldAdded += _ => added++;

        var stat = unit.GetStatByTag("Mana");
        Assert.Same(stat, unit.GetStatByTag("Mana"));
        Assert.Equal((1, 0), (added, warnings));

        // AddStat on a name in use returns the existing stat and ignores the 30. It logs a warning
        // and still raises the event.
        Assert.Same(stat, unit.AddStat("Mana", 30f));
        Assert.Equal((2, 1, 0f), (added, warnings, stat.GetBaseValue()));
        // Unlike GetStatByTag, GetValue makes no stat, and it minds the case of the name.
        Assert.Throws<KeyNotFoundException>(() => unit.GetValue("mana"));
    }
}
