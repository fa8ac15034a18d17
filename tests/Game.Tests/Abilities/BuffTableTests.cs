/*
 * Checks how BuffTable.Parse turns JSON rows into KivBuffData rows, or refuses them with an
 * ArgumentException whose text is compared word for word. The tests hand it literal tables and
 * read the result, with no bout running. Rows with the same key form one buff: settings of the
 * whole buff are shared among them, and a disagreement is an error. Parse can also add rows of its
 * own, with ID -1, to hold stacks or a further stat.
 */
using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Abilities.Tables;

namespace Velmoor.Game.Tests.Abilities;

public class BuffTableTests
{
    /// <summary>
    /// JSON cells without braces: the full policy of a single-stack buff of eight seconds. They are
    /// spliced in between other cells, so the text must not begin or end with a comma.
    /// </summary>
    private const string Timed = "\"Duration\":8,\"MaxStacks\":1,\"OnDurationExpired\":\"RemoveBuff\",\"OnReApply\":\"Refresh\"";

    [Fact]
    public void Rows_of_one_key_share_what_concerns_the_whole_buff()
    {
        // The first row has no policy and the second no icon. Duration, refresh, status effect and
        // IconPath appear in both results, whichever row set them, while StatTag, Value and
        // AnimationSpeedPercent stay with their own row.
        var rows = BuffTable.Parse(
            $$"""
            [{"ID":1,"Key":"Song","StatTag":"Attack","CalculationType":"Additive","Value":3,"AnimationSpeedPercent":110,"IconPath":"x","Display":"Icon"},
             {"ID":2,"Key":"Song",{{Timed}},"StatTag":"Armor","CalculationType":"Additive","Value":"{Data(Song:Value)}","StatusEffect":"Chill"}]
            """);

        // The double space in the second text is the empty AnimationSpeedPercent of the Armor row.
        Assert.Equal(["Attack 3 8 Chill True 110 x", "Armor {Data(Song:Value)} 8 Chill True  x"], rows.Select(row =>
            $"{row.StatTag} {row.Value} {row.Duration} {row.RuntimeEffectType} {row.RefreshDurationOnReapply} {row.AnimationSpeedPercent} {row.IconPath}"));
        Assert.All(rows, row => Assert.True(row.ScaleDebuffDuration));
    }

    /// <summary>
    /// The expected text lists the parsed rows as Describe writes them, joined by |, or holds an
    /// error message without its prefix. In the first case the private row takes the cap of 3, row
    /// 1 is left with MaxStacks 1 and points to that row by key, and a TickInterval of 0.5 seconds
    /// becomes 500 milliseconds. In the Stun case the second stat gets a row with ID -1, but under
    /// the public key.
    /// </summary>
    [Theory]
    // doses that share their time are counted in a private row
    [InlineData(
        "\"Duration\":4,\"MaxStacks\":3,\"OnDurationExpired\":\"RemoveBuff\",\"OnReApply\":\"Refresh, AddStack\",\"StatusEffect\":\"Bleed\",\"TickInterval\":0.5,\"TickEffects\":\"Attack(Cut)\"",
        "-1 $Buff:K:Applications 3 0   ConsumerBoundEffect|1 K 1 500 Cut $Buff:K:Applications Bleed")]
    // doses with a time of their own need none
    [InlineData(
        "\"Duration\":4,\"MaxStacks\":3,\"OnDurationExpired\":\"RemoveStack\",\"OnReApply\":\"AddIndependentStack\",\"StatusEffect\":\"Poison\",\"TickInterval\":1,\"TickEffects\":\"Attack(Cut)\"",
        "1 K 3 1000 Cut  Poison")]
    // a window collects its stacks in a private row, also when they change nothing
    [InlineData(
        "\"Duration\":4,\"MaxStacks\":5,\"OnDurationExpired\":\"RemoveBuff\",\"OnReApply\":\"None\",\"InitialStacks\":0",
        "1 K 1 0  $Buff:K:Stacks ConsumerBoundEffect|-1 $Buff:K:Stacks 5 0   ConsumerBoundEffect")]
    [InlineData(
        "\"Duration\":-1,\"MaxStacks\":-1,\"OnDurationExpired\":\"RemoveBuff\",\"OnReApply\":\"AddStack\",\"TickInterval\":2,\"TickEffects\":\"Heal({Data(K:Value)})\",\"StatTag\":\"\"",
        "SharedDuration multi-stack buffs currently require a capped periodic attack and AddStackAndRefresh")]
    // earlier forms
    [InlineData("\"Duration\":\"DebuffDuration(3;Bonus)\",\"MaxStacks\":1,\"Stacking\":\"Independent\",\"Reapply\":\"Refresh\",\"Effects\":\"Stun();Stat(Armor;-5;Additive);Stat(Attack;1;Additive)\"",
        "1 K 1 0   Stun|-1 K 1 0   Stun")]
    [InlineData("\"Duration\":3,\"MaxStacks\":1,\"Stacking\":\"Independent\",\"OnReApply\":\"Refresh\",\"Effects\":\"Status\",\"EffectValue\":\"Slow\"", "1 K 1 0   Slow")]
    [InlineData("\"MaxStacks\":7,\"StackBuffKey\":\"Own\"", "1 K 7 0  Own ")]
    public void Stacks_are_kept_as_the_policy_asks(string cells, string expected)
    {
        string found;
        // Join walks the rows inside the try, so an error raised while they are enumerated is
        // caught too.
        try
        {
            found = string.Join('|', BuffTable.Parse($$"""[{"ID":1,"Key":"K",{{cells}}}]""").Select(Describe));
        }
        catch (ArgumentException exception)
        {
            // Cuts off the 14 characters of the prefix without checking that they are the prefix.
            found = exception.Message["BuffData 'K': ".Length..];
        }

        Assert.Equal(expected, found);

        // The two stack keys are joined without a separator, so the text does not tell which of
        // them was set.
        static string Describe(KivBuffData row) =>
            $"{row.ID} {row.Key} {row.MaxStacks} {row.TickInterval} {row.TickAttackKey} {row.ReapplyStackKey + row.StackBuffKey} {row.RuntimeEffectType}";
    }

    [Theory]
    [InlineData("\"Duration\":0", "Use a positive Duration or -1")]
    [InlineData("\"Duration\":\"5;A;B\"", "Duration must be seconds, -1, or seconds;DurationStat")]
    [InlineData("\"MaxStacks\":0", "Use -1 or a positive MaxStacks")]
    [InlineData("\"MaxStacks\":2", "Ignore/Refresh requires MaxStacks 1; use AddStack policies for multiple stacks")]
    [InlineData("\"InitialStacks\":2", "InitialStacks must be 0 or 1")]
    [InlineData("\"OnDurationExpired\":\"Explode\"", "OnDurationExpired must select exactly one of RemoveBuff or RemoveStack")]
    [InlineData("\"OnReApply\":\"None;Refresh\"", "OnReApply None cannot be combined with other selections")]
    [InlineData("\"OnReApply\":\"Refresh;Refresh\"", "OnReApply accepts None, AddStack, Refresh")]
    [InlineData("\"OnReApply\":\"AddIndependentStack\"", "AddIndependentStack requires InitialStacks 1 and RemoveStack")]
    [InlineData("\"StatusEffect\":\"Tickled\"", "Requires at most one recognized status effect")]
    [InlineData("\"StatTag\":\"Attack\"", "StatTag, CalculationType and Value must be specified together")]
    [InlineData("\"StatTag\":\"Attack\",\"Value\":1,\"CalculationType\":\"additive\"", "Invalid stat calculation")]
    [InlineData("\"TickInterval\":1", "TickEffects requires exactly one Attack or Heal call")]
    [InlineData("\"TickInterval\":1.0005,\"TickEffects\":\"Heal(1)\"", "TickInterval must have millisecond precision")]
    [InlineData("\"TickInterval\":1,\"TickEffects\":\"Attack(Cut)\"", "Periodic attack needs an explicit Status effect")]
    [InlineData("\"TickInterval\":1,\"TickEffects\":\"Heal\"", "Expected Name(arguments): Heal")]
    [InlineData("\"Display\":\"Icon\"", "Display Icon requires IconPath")]
    [InlineData("\"Display\":\"Hidden;Stacks\"", "Hidden cannot be combined with other Display options")]
    [InlineData("\"Visuals\":\"Start(a;Knee)\"", "Invalid Start visual")]
    [InlineData("\"Visuals\":\"Start(a;Head);ReplayOnStack()\"", "ReplayOnStack requires InitialStacks 0")]
    [InlineData("\"Visuals\":\"Start(a;(Head)\"", "Unbalanced expression")]
    [InlineData("\"Size\":1", "unexpected column Size", "BuffData 'K': ")]
    [InlineData("\"Stacking\":\"Independent\"", "Cannot mix OnDurationExpired with historical Stacking/Reapply/Effects columns", "")]
    [InlineData("\"Key\":\"$Buff:K\"", "Requires a nonempty public Key (previous-format keys must be unique)", "BuffData '$Buff:K': ")]
    public void A_broken_row_says_what_is_wrong_with_it(string cells, string expected, string prefix = "BuffData 'K': ")
    {
        var cellsByName = new Dictionary<string, string> { ["ID"] = "1", ["Key"] = "\"K\"" };
        // A later cell replaces an earlier one of the same name: "MaxStacks":0 takes the place of
        // the 1 in Timed, and the JSON gets no duplicate names. Splitting at comma plus quote
        // leaves other commas inside a value alone, but takes the opening quote from the pieces
        // after the first, which TrimStart evens out.
        foreach (var cell in $"{Timed},{cells}".Split(",\""))
            cellsByName[cell.TrimStart('"')[..cell.TrimStart('"').IndexOf('"')]] = cell[(cell.IndexOf(':') + 1)..];
        var json = $"[{{{string.Join(',', cellsByName.Select(cell => $"\"{cell.Key}\":{cell.Value}"))}}}]";

        // Throws wants ArgumentException itself and fails on a derived type, which the catch in
        // the stack test would accept.
        var error = Assert.Throws<ArgumentException>(() => BuffTable.Parse(json));
        Assert.Equal(prefix + expected, error.Message);
    }

    [Fact]
    public void Settings_of_a_buff_must_agree()
    {
        // The text "8.0" agrees with the number 8, so settings are not compared as raw text.
        var rows = BuffTable.Parse($$"""[{"ID":1,"Key":"K",{{Timed}}},{"ID":2,"Key":"K","Duration":"8.0","TickInterval":""}]""");
        Assert.All(rows, row => Assert.Equal(8f, row.Duration));

        var error = Assert.Throws<ArgumentException>(() => BuffTable.Parse($$"""[{"ID":1,"Key":"K",{{Timed}}},{"ID":2,"Key":"K","Duration":9}]"""));
        Assert.Equal("BuffData 'K': Conflicting group setting Duration", error.Message);
    }
}
