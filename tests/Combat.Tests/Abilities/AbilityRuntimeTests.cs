/*
 * Checks how abilities run their effects and how names find their bindings. Fake conditions and
 * effects write each call into one shared diary, so the tests compare the order of calls as well
 * as their number. Execute covers effects that run at once, UpdateStatefulEffects those that last,
 * and the registry is tried by itself.
 */
using QV.Abilities;

namespace QV.Tests.Abilities;

public class AbilityRuntimeTests
{
    /// <summary>
    /// xUnit creates the class anew for each test case, so every case starts with an empty diary.
    /// </summary>
    private readonly List<string> _diary = [];

    [Theory]
    [InlineData("", "execute")]
    [InlineData("3 2", "ask ask execute execute")]
    [InlineData("3 0 2", "ask ask")]
    [InlineData("3 - 2", "ask")] // a missing condition never holds
    public void Effects_run_as_often_as_the_strictest_condition_allows(string conditions, string expected)
    {
        // Each condition is asked once, before any effect runs, and the smallest answer wins: 3
        // and 2 give two runs. A 0 or a missing condition ends the asking, so the 2 behind it is
        // never consumed. The null effect must be passed over.
        var runtime = new AbilityRuntime<int>(null, Conditions(conditions), [new Effect(_diary), null]);
        runtime.Execute(0);
        Assert.Equal(expected, string.Join(' ', _diary));
    }

    [Fact]
    public void Lasting_effects_begin_and_end_with_their_conditions()
    {
        var condition = new Condition(1, _diary);
        var runtime = new AbilityRuntime<int>(null, [condition], [new Effect(_diary) { IsStateful = true }]);
        // Only a change between zero and more matters: 1 enters, 2 changes nothing, 0 exits, the
        // second 0 changes nothing, and 1 enters again.
        foreach (var allowed in new[] { 1, 2, 0, 0, 1 })
        {
            condition.Allowed = allowed;
            runtime.UpdateStatefulEffects(0);
        }

        // Cleanup calls CleanupState without ExitState and forgets that the effect was active, so
        // the next update enters again while the condition still allows 1.
        runtime.Cleanup();
        runtime.UpdateStatefulEffects(0);
        Assert.Equal(["enter", "exit", "enter", "cleanup", "enter"], _diary.Where(line => line != "ask"));

        _diary.Clear();
        // With no stateful effect to update, the condition must not even be asked.
        new AbilityRuntime<int>(null, [condition], [new Effect(_diary)]).UpdateStatefulEffects(0);
        Assert.Empty(_diary); // asking may use a condition up
    }

    [Fact]
    public void Names_are_bound_to_the_letter_and_the_last_binding_counts()
    {
        var registry = new AbilityBindingRegistry<List<string>>();
        registry.Register("Heal", (diary, _) => diary.Add("old"));
        registry.Register("Heal", (diary, call) => diary.Add(call.Name));
        Assert.True(registry.TryConfigure("Heal", _diary, new AbilityCall("Heal", [])));
        Assert.False(registry.TryConfigure("heal", _diary, AbilityCall.Empty));
        Assert.False(registry.TryConfigure(null, _diary, AbilityCall.Empty));
        Assert.Equal(["Heal"], _diary);
    }

    /// <summary>
    /// Turns "3 - 2" into a condition allowing 3, a null and a condition allowing 2; an empty text
    /// gives no conditions.
    /// </summary>
    private Condition?[] Conditions(string numbers) => numbers
        .Split(' ', StringSplitOptions.RemoveEmptyEntries)
        .Select(number => number == "-" ? null : new Condition(int.Parse(number), _diary))
        .ToArray();

    private sealed class Condition(int allowed, List<string> diary) : IAbilityCondition<int>
    {
        public int Allowed { get; set; } = allowed;

        public int Consume(int context)
        {
            diary.Add("ask");
            return Allowed;
        }
    }

    private sealed class Effect(List<string> diary) : IAbilityEffect<int>
    {
        public bool IsStateful { get; init; }

        public void Execute(int context) => diary.Add("execute");
        public void EnterState(int context) => diary.Add("enter");
        public void ExitState(int context) => diary.Add("exit");
        public void CleanupState() => diary.Add("cleanup");
    }
}
