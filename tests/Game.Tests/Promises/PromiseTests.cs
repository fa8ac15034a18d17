namespace Velmoor.Game.Tests.Promises;

/// <summary>
/// Puts everything that promises a number alone on a hero, reads the number as the player does, and compares it with what
/// happens. A new row needs nothing here, a new kind of effect its line in <see cref="Proofs"/>.
/// </summary>
public class PromiseTests
{
    public static TheoryData<string> Sure => [.. Promise.All.Where(promise => !Proofs.IsSlow(promise)).Select(promise => promise.Name)];

    /// <summary>The last row of each effect that needs many trials or seconds stands for the others.</summary>
    public static TheoryData<string> Samples => [.. Promise.All.Where(Proofs.IsSlow).GroupBy(promise => promise.Effect).Select(rows => rows.Last().Name)];

    public static TheoryData<string> Slow => [.. Promise.All.Where(Proofs.IsSlow).Select(promise => promise.Name)];

    [Theory]
    [MemberData(nameof(Sure))]
    public void What_a_text_promises_happens(string name) => Prove(name, chanceTrials: 1000);

    [Theory]
    [MemberData(nameof(Samples))]
    public void What_a_text_calls_likely_happens_as_often(string name) => Prove(name, chanceTrials: 1000);

    [Trait("Rows", "many")]
    [Theory(Explicit = true)] // minutes
    [MemberData(nameof(Slow))]
    public void Every_chance_is_as_good_as_its_text(string name) => Prove(name, chanceTrials: 10_000);

    private static void Prove(string name, int chanceTrials)
    {
        var promise = Promise.All.Single(promise => promise.Name == name);
        using var trial = new Trial(promise, Proofs.WeaponFor(promise.Effect), chanceTrials);
        if (trial.Said.Length == 0)
            return;

        var done = Proofs.Find(promise)?.Invoke(trial);
        Assert.True(done is not null, $"{nameof(Proofs)} has no line for {promise.Effect}: \"{promise.Text()}\"");
        var isTrue = done.Length == trial.Said.Length && done.Zip(trial.Said).All(pair => MathF.Abs(pair.First - pair.Second) <= trial.Margin(pair.Second));
        Assert.True(isTrue, $"\"{promise.Text()}\" promises {string.Join("; ", trial.Said)}, but {nameof(Proofs)} measured {string.Join("; ", done)}");
    }
}
