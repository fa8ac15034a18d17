/*
 * Checks how ability rows are read and how they are matched with buffs and attacks.
 * AbilityTable.Parse sorts a table into one of two forms, rows of steps or rows of calls, and the
 * calls go on with the parsed buffs to CombatTableValidation. Broken input is expected to throw,
 * and the tests compare the exact message.
 */
using Velmoor.Game.Abilities;
using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Abilities.Tables;
using Velmoor.Game.Attacks.Rows;

namespace Velmoor.Game.Tests.Abilities;

public class AbilityTableTests
{
    /// <summary>
    /// Rows of steps may share ID and key, which rows of calls may not. A leading "!" is split from
    /// the condition's value and returned as true, and a function name in the wrong case gives
    /// None.
    /// </summary>
    [Fact]
    public void Rows_of_steps_read_as_before()
    {
        var (steps, calls) = AbilityTable.Parse(
            """[{"ID":1,"Key":"Rage","Trigger":"OnKillTarget","Condition":"DistanceTraveled","ConditionValue":"!2000","AbilityFunction":"SetStatModifier"},{"ID":1,"Key":"Rage"}]""");

        Assert.Empty(calls);
        Assert.Equal(2, steps.Length);
        Assert.Equal(Trigger.OnKillTarget, steps[0].GetStartTrigger());
        Assert.Equal(Condition.DistanceTraveled, AbilityData.GetCondition(steps[0].Condition));
        Assert.Equal((true, "2000"), AbilityData.GetConditionValue(steps[0].ConditionValue));
        Assert.Equal(AbilityFunction.None, AbilityData.GetDynamicFunctionType("setstatmodifier"));
    }

    /// <summary>
    /// One column such as Triggers, Conditions or Effects in a single row, even with null in it,
    /// holds the whole table to the rules for calls. Names of calls must match in case, so "onhit"
    /// fails beside "OnHit".
    /// </summary>
    [Theory]
    [InlineData("""[{"ID":1,"Key":"a"},5]""", "AbilityData entries must be objects.")]
    [InlineData("""[{"ID":1,"Key":"a","Conditions":null},{"ID":2,"Key":"b","Value":1}]""", "Canonical AbilityData has unexpected column Value")]
    [InlineData("""[{"Key":"a","Effects":""}]""", "Canonical AbilityData is missing ID")]
    [InlineData("""[{"ID":1,"Key":null,"Effects":""}]""", "Canonical AbilityData is missing Key")]
    [InlineData("""[{"ID":1,"Key":"a","Effects":""},{"ID":2,"Key":"a"}]""", "Canonical AbilityData requires unique IDs and nonempty unique keys.")]
    [InlineData("""[{"ID":1,"Key":"a","Triggers":"OnHit;onhit"}]""", "Unsupported canonical ability call onhit in a")]
    public void A_broken_row_of_calls_stops_the_table(string json, string expected) =>
        Assert.Equal(expected, Assert.ThrowsAny<Exception>(() => AbilityTable.Parse(json)).Message);

    /// <summary>
    /// The key of the buff is pasted into JSON as it stands. A value such as
    /// Glow","TickAttackKey":"Cut therefore closes the key and adds a second column to the row.
    /// </summary>
    [Theory]
    [InlineData("GrantBuff(Glow)", "", "Glow", "")]
    [InlineData("GrantBuff(Gloom)", "", "Glow", "a references missing BuffData: Gloom")]
    [InlineData("ApplyStatus(Stun;Target)", "", "Glow", "a references missing status definition: Stun")]
    [InlineData("EndBuff", "WhileBuffActive(Glow)", "Glow", "")]
    [InlineData("EndBuff", "WhileBuffActive(Gloom)", "Glow", "a references missing lifetime BuffData: Gloom")]
    [InlineData("EndBuff", "WhileBuffActive(Glow);WhileBuffActive(Glow)", "Glow", "Ability requires one nonempty WhileBuffActive scope: a")]
    [InlineData("EndBuff;AddBuffStack", "WhileBuffActive(Glow)", "Glow", "A terminating Buff effect must be last.")]
    [InlineData("Heal(5)", "WhileBuffActive(Glow)", "Glow", "Unsupported bound Buff effect: Heal")]
    [InlineData("Heal(5)", "", "Glow\",\"TickAttackKey\":\"Cut", "")]
    [InlineData("Heal(5)", "", "Glow\",\"TickAttackKey\":\"Bite", "Glow references missing tick AttackData: Bite")]
    [InlineData("Heal(5)", "", "Glow\",\"StackBuffKey\":\"Glow", "Glow references missing AbilityData lifetime rule for stack BuffData: Glow")]
    [InlineData("Heal(5)", "", "Glow\",\"ReapplyStackKey\":\"Glow", "Cyclic private Buff stack reference: Glow")]
    public void Abilities_buffs_and_attacks_must_fit(string effects, string conditions, string buff, string expected)
    {
        var abilities = AbilityTable.Parse($$"""[{"ID":1,"Key":"a","Triggers":"OnHit","Conditions":"{{conditions}}","Effects":"{{effects}}"}]""").Canonical;
        var buffs = BuffTable.Parse($$"""[{"ID":1,"RuntimeEffectType":"ConsumerBoundEffect","Key":"{{buff}}"}]""");

        // Cut is the one attack that exists here, so a tick attack named Bite must be reported. No
        // exception becomes an empty text, which is what the fitting rows expect.
        var error = Record.Exception(() => CombatTableValidation.Validate([], abilities, buffs, [new AttackData { Key = "Cut" }]));
        Assert.Equal(expected, error?.Message ?? "");
    }
}
