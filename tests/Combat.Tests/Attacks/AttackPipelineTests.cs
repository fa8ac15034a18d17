/*
 * Sends a scripted hit through AttackPipeline.Resolve and compares the order of its calls, written
 * as words, with an expected road. Diary plays the bindings: it notes a word for each call and
 * answers from the story, so the story decides where a hit is dodged, blocked or stopped. Numbers
 * in a road are phases cast to int, and an exclamation mark shows that the blow was already
 * absorbed by then. A second test walks AttackBatch over plain strings.
 */
using QV.Attacks;

namespace QV.Tests.Attacks;

public class AttackPipelineTests
{
    /// <summary>Each letter is a question or a phase; capitals are those of the pipeline itself, ? asks whether to go on.</summary>
    [Theory]
    [InlineData("lands", "begin 0 ? 1 create dodge take ? block evade 2 ? 3 4 ? shield? damage ? after 5 6 ? 7 ? 8 ? 9", true)]
    [InlineData("lands owner", "begin 0 ? 1 ? create dodge take ? block evade 2 ? 3 ? 4 ? shield? damage ? after 5 ? 6 ? 7 ? 8 ? 9", true)]
    [InlineData("shield", "begin 0 ? 1 create dodge take ? block evade 2 ? 3 4 ? shield? absorb ? absorbed! 5! 6! ? 7! ? 8! ? 9!", true)]
    [InlineData("dodge", "begin 0 ? 1 create dodge", true)]
    [InlineData("block", "begin 0 ? 1 create dodge take ? block ? 9", true)]
    [InlineData("block stop2", "begin 0 ? 1 create dodge take ? block ?", true)]
    [InlineData("evade", "begin 0 ? 1 create dodge take ? block evade", true)]
    [InlineData("stop1", "begin 0 ? 1 create dodge take ?", false)]
    [InlineData("stop3", "begin 0 ? 1 create dodge take ? block evade 2 ? 3 4 ?", false)]
    [InlineData("stop4", "begin 0 ? 1 create dodge take ? block evade 2 ? 3 4 ? shield? damage ?", true)]
    [InlineData("shield stop4", "begin 0 ? 1 create dodge take ? block evade 2 ? 3 4 ? shield? absorb ?", true)]
    public void Every_hit_takes_the_same_road_and_ends_where_it_is_stopped(string story, string road, bool hasMessage)
    {
        // A stop at question 1 or 3 gives no message. At 2 after a block, or at 4 after damage or
        // shield, the created one is handed back, as it is for a dodge or an evade.
        var hit = new Diary(story);
        var message = AttackPipeline.Resolve(new Blow(), hit);
        Assert.Equal(road, string.Join(' ', hit.Lines));
        Assert.Equal(hasMessage, message is not null);
    }

    [Fact]
    public void A_batch_ends_when_told_and_keeps_its_last_message()
    {
        string[] targets = ["rat", "wall", "wolf", "bear"];
        var hits = 0;
        // The rat makes hits 1 and the walk goes on, the wall is filtered out without a hit, and
        // the wolf makes it 2, which ends the walk before the bear.
        var walkedAll = AttackBatch.TryResolve(targets, null, target => target != "wall", target => target + " hit", () => ++hits < 2, out var last);
        Assert.Equal((false, "wolf hit"), (walkedAll, last));
        // An empty batch counts as walked to its end, even with a second argument that answers
        // false, and last, still "wolf hit", is overwritten with null.
        Assert.True(AttackBatch.TryResolve(Array.Empty<string>(), () => false, null, target => target, null, out last));
        Assert.Null(last);
    }

    private record struct Blow(bool IsAbsorbed);

    private sealed class Diary(string story) : IAttackHitBindings<Blow, string>
    {
        /// <summary>
        /// Counts the questions from 0, so "stop2" refuses the third one.
        /// </summary>
        private int _asked;

        public List<string> Lines { get; } = [];

        public bool CanBegin(Blow context) => Write("begin");

        public bool CanContinue(Blow context)
        {
            Lines.Add("?");
            return !story.Contains($"stop{_asked++}");
        }

        public string CreateMessage(Blow context) => Write("create") ? "message" : "";
        public bool TryDodge(Blow context, string message) => Write("dodge") && story.Contains("dodge");
        public void TakeHit(Blow context, string message) => Write("take");
        public bool TryBlock(Blow context, string message) => Write("block") && story.Contains("block");
        public bool TryEvade(Blow context, string message) => Write("evade") && story.Contains("evade");
        public bool HasShield(Blow context) => Write("shield?") && story.Contains("shield");

        /// <summary>
        /// The struct comes by ref here, so the mark set on it has to show in what the pipeline
        /// passes on afterwards.
        /// </summary>
        public void TakeShieldDamage(ref Blow context, string message)
        {
            Write("absorb");
            context.IsAbsorbed = true;
        }

        public void AfterShieldDamage(Blow context, string message) => Write(context.IsAbsorbed ? "absorbed!" : "absorbed");
        public void TakeDamage(Blow context, string message) => Write("damage");
        public void AfterDamage(Blow context, string message) => Write("after");

        public bool Dispatch(Blow context, string? message, AttackHitPhase phase)
        {
            Write($"{(int)phase}{(context.IsAbsorbed ? "!" : "")}");
            // Phases 0 and 1 come before the message is created and must carry null; later ones
            // must carry it.
            Assert.Equal(phase > AttackHitPhase.OwnerBeforeCreate, message is not null);
            // An owner's phase answers false unless the story has an owner, and the pipeline then
            // goes on without a question: "1 create" against "1 ? create".
            var isOwnersPhase = phase is AttackHitPhase.OwnerBeforeCreate or AttackHitPhase.OwnerBeforeHit or AttackHitPhase.OwnerAfterHit;
            return !isOwnersPhase || story.Contains("owner");
        }

        /// <summary>
        /// Returns true so that it can stand before &amp;&amp; and log the call whatever the story
        /// answers.
        /// </summary>
        private bool Write(string line)
        {
            Lines.Add(line);
            return true;
        }
    }
}
