/*
 * Checks how ability rows turn text into calls and trigger types. Single strings go straight to
 * ParseCall, lists of effects come out of rows read as JSON, and triggers are set on rows built by
 * hand. Show flattens each call into one string, so an expected value covers the name, the order
 * of the parameters and the empty ones.
 */
using System.Text.Json;
using QV.Abilities;
using Velmoor.Engine.Json;

namespace QV.Tests.Abilities;

public class AbilityDataTests
{
    /// <summary>
    /// The first opening and the last closing bracket enclose the parameters, and separators count
    /// at any depth: Foo(Bar(1,2),3) yields Bar(1 then 2) then 3. Without such a pair the whole
    /// trimmed text is the name.
    /// </summary>
    [Theory]
    [InlineData("Foo", "Foo")]
    [InlineData("Foo( )", "Foo")]
    [InlineData(" Foo ( a ; b , c ) and more", "Foo|a|b|c")]
    [InlineData("Foo(a,,b)", "Foo|a||b")]
    [InlineData("Foo(a;)", "Foo|a|")]
    [InlineData("Foo(Bar(1,2),3)", "Foo|Bar(1|2)|3")]
    [InlineData("Foo(a", "Foo(a")]
    [InlineData("a)Foo(", "a)Foo(")]
    [InlineData(" ", "")]
    public void Any_text_gives_a_call(string text, string expected) => Assert.Equal(expected, Show(AbilityData.ParseCall(text)));

    [Theory]
    [InlineData("null", "")]
    [InlineData("""  " ; One(a;b) ; Two;"  """, "One|a|b Two")]
    [InlineData("""  "One(a),Two(b)"  """, "One|a)|Two(b")]
    [InlineData("""["", "Two(x)"]""", "Two|x")]
    [InlineData("""  "One; Two"  """, "One|7|8 Two")]
    [InlineData("""["", "Two"]""", "Two")] // only the very first entry takes the values
    public void Calls_come_as_a_list_or_as_one_text(string json, string expected)
    {
        // EffectValues fills in for a first call without parameters of its own, so One receives 7
        // and 8 while One(a;b) keeps a and b. A blank first entry uses up that place, though it
        // yields no call.
        var row = JsonFormat.Rows.Read<AbilityData>($$"""{ "Key": "A", "EffectValues": "7;8", "Effects": {{json}} }""")!;
        Assert.Equal(expected, string.Join(' ', row.GetEffectCalls().Select(Show)));
        // The list is built once and then handed out again, so callers share one instance.
        Assert.Same(row.GetEffectCalls(), row.GetEffectCalls());
    }

    [Fact]
    public void A_number_is_no_list_of_calls()
    {
        var failure = Assert.Throws<JsonException>(() => JsonFormat.Rows.Read<AbilityData>("""{ "Triggers": 5 }"""));
        Assert.Equal("AbilityData string-or-array field must be a string or array.", failure.Message);
    }

    [Theory]
    [InlineData("", AbilityTriggerType.OnUpdate)]
    [InlineData("Always", AbilityTriggerType.OnUpdate)]
    [InlineData("onkill(3)", AbilityTriggerType.OnKill)]
    public void The_first_trigger_names_the_type(string trigger, AbilityTriggerType expected) =>
        Assert.Equal(expected, new AbilityData { Triggers = [trigger] }.GetAbilityTriggerType());

    private static string Show(AbilityCall call) => string.Join('|', [call.Name, .. call.Parameters]);
}
