using Velmoor.Engine.Behaviours;
using Velmoor.Engine.Hosting;

namespace Velmoor.Engine.Tests.Behaviours;

public class BehaviourTreeTests
{
    /// <summary>Its tasks note what they do; a test sets what holds in each tick.</summary>
    private class Dog
    {
        private readonly List<string> _done = [];
        private BehaviourTree? _first;
        private BehaviourTree? _second;

        public readonly BehaviourTree Tree;
        public string Holds = "";

        public Dog(string script)
        {
            Tree = new BehaviourTree(BehaviourScript.Compile("Dog.txt", script, typeof(Dog)), this);
        }

        /// <summary>What it did in one tick, with a "!" at each start and the end of the tree.</summary>
        public string Tick()
        {
            _done.Clear();
            var status = Tree.Tick();
            return string.Join(' ', _done) + (status == BehaviourStatus.Running ? "" : $" {status}");
        }

        [ScriptTask]
        public bool If(string condition) => Holds.Contains(condition);

        [ScriptTask]
        public bool Note(string name)
        {
            _done.Add(name);
            return true;
        }

        [ScriptTask]
        public void Do(string name, int ticks = 2)
        {
            var ticksLeft = Tree.IsStarting ? ticks : (int)Tree.Data!;
            _done.Add(Tree.IsStarting ? name + "!" : name);
            Tree.Data = --ticksLeft;
            if (ticksLeft == 0)
                Tree.Complete(true);
        }

        [ScriptTask]
        public void Race(string first, string second)
        {
            if (Tree.IsStarting)
            {
                (_first ??= Tree.Subtree(first)).Reset();
                (_second ??= Tree.Subtree(second)).Reset();
            }

            _first!.Tick();
            var winner = _first.Status == BehaviourStatus.Running ? _second! : _first;
            if (winner == _second)
                winner.Tick();
            if (winner.Status != BehaviourStatus.Running)
                Tree.Complete(winner.Status == BehaviourStatus.Succeeded);
        }

        [ScriptTask]
        public bool Die()
        {
            Tree.Reset();
            return true;
        }

        [ScriptTask]
        public void Throw() => throw new NotSupportedException();

        [ScriptTask]
        public bool Kinds(int a, float b, string c, bool d) => Note($"{a + 1} {b / 2} {c} {!d}");

        [ScriptTask]
        public bool Range(float distance, float? most = null) => Note($"{distance}-{most}");

        [ScriptTask]
        public bool Range(float distance, string column) => Note($"{distance} {column}");
    }

    [Theory]
    [InlineData("one after the other, without losing a tick", "sequence;  Note('a');  Do('b');  Do('c',1)", "|||", "a b!|b c! Succeeded|a b!|b c! Succeeded")]
    [InlineData("a failure ends a sequence", "sequence;  Note('a');  If('x');  Note('b')", "|x", "a Failed|a b Succeeded")]
    [InlineData("a selector leaves a running branch alone", "selector;  sequence;    If('x');    Note('a');  Do('b')", "|x|x", "b!|b Succeeded|a Succeeded")]
    [InlineData("a reactive selector does not", "reactive selector;  sequence;    If('x');    Do('a');  Do('b',9)", "||x||x", "b!|b|a!|a Succeeded|a!")]
    [InlineData("an earlier branch that takes over ends the later one", "reactive selector;  sequence;    If('x');    Note('a');  Do('b',9)", "||x|", "b!|b|a Succeeded|b!")]
    [InlineData("a reactive sequence goes on only while it may", "reactive sequence;  If('x');  Do('a',9)", "x|x||x", "a!|a| Failed|a!")]
    [InlineData("not", "sequence;  not;    If('x');  Note('a')", "x|", " Failed|a Succeeded")]
    [InlineData("repeat a number of times", "sequence;  repeat(2);    Do('a');  Note('b')", "||||", "a!|a|a!|a b Succeeded|a!")]
    [InlineData("repeat until it fails", "repeat;  sequence;    If('x');    Note('a')", "x|x|", "a|a| Failed")]
    [InlineData("each call of a tree has its own place", "reactive selector;  sequence;    If('x');    tree('T');  tree 'T'&tree('T');  sequence;    Do('a',1);    Do('b',3)", "||x|x|", "a! b!|b|a! b!|b|b Succeeded")]
    [InlineData("a task runs trees of its own", "sequence;  Race('A','B');  Note('end')&tree('A');  Do('a',3)&tree('B');  sequence;    Do('b',2);    If('x')", "|x||", "a! b!|a b end Succeeded|a! b!|a b Failed")]
    [InlineData("arguments", "sequence;  Kinds(-1, 3, 'x, \\' // (y)', false) // note;  Range(1);  Range(1, 2.5);  Range(1,'Far')", "", "0 1.5 x, \" // (y) True 1- 1-2.5 1 Far Succeeded")]
    [InlineData("nothing more is called after a reset", "sequence;  Do('a',2);  Die();  Note('b')", "||", "a!|a|a!")]
    public void A_script_runs(string what, string script, string holds, string expected)
    {
        var dog = new Dog(Write(script));

        var done = holds.Split('|').Select(now =>
        {
            dog.Holds = now;
            return dog.Tick();
        });

        Assert.True(expected == string.Join('|', done), what + ": " + string.Join('|', done));
    }

    [Theory]
    [InlineData("sequence", 2, "needs deeper lines")]
    [InlineData("Jump()", 2, "no task Jump")]
    [InlineData("ToString()", 2, "no task ToString")]
    [InlineData("Do(1)", 2, "Do does not take these arguments, but (name, optional ticks)")]
    [InlineData("Do('a', 1.5)", 2, "does not take")]
    [InlineData("Do('a', )", 2, "is no number")]
    [InlineData("Do('a', Infinity)", 2, "'Infinity' is no number")]
    [InlineData("Do", 2, "neither a keyword nor a task")]
    [InlineData("repeat(0);  Note('a')", 2, "above 0")]
    [InlineData("not;  Note('a');  Note('b')", 2, "exactly one line")]
    [InlineData("Note('a');  Note('b')", 3, "nothing can stand below")]
    [InlineData("sequence;    Note('a');  Note('b')", 4, "indentation")]
    [InlineData("tree('A')", 2, "no tree \"A\"")]
    [InlineData("tree('A')&tree('A');  not;    tree('Root')", 2, "call itself")]
    [InlineData("Note('a')&tree('Root');  Note('a')", 3, "already")]
    [InlineData("Note('a')&sequence", 3, "left edge")]
    public void A_mistake_is_reported_with_its_line(string script, int line, string mistake)
    {
        var errors = BehaviourScript.Compile("Dog.txt", Write(script), typeof(Dog)).Errors;

        Assert.Contains(errors, error => error.StartsWith($"Dog.txt line {line}: ") && error.Contains(mistake));
    }

    [Fact]
    public void An_exception_of_a_task_reaches_whoever_ticks_and_harms_nothing()
    {
        var dog = new Dog(Write("sequence;  Note('a');  Race('A','A')&tree('A');  selector;    If('x');    Throw()"));

        Assert.Throws<NotSupportedException>(dog.Tick);
        Assert.Throws<InvalidOperationException>(() => dog.Tree.IsStarting);
        dog.Holds = "x";

        Assert.Equal(" Succeeded", dog.Tick());
    }

    [Fact]
    public void A_wait_lasts_in_game_time()
    {
        using var game = new GameHost();
        var dog = new Dog(Write("sequence;  Wait(0.5);  Note('a')"));

        dog.Tick();
        game.Run(0.4f);
        Assert.Equal("", dog.Tick());
        game.Run(0.2f);
        Assert.Equal("a Succeeded", dog.Tick());
    }

    [Fact]
    public void Not_even_the_first_tick_allocates()
    {
        var script = Write("reactive selector;  sequence;    If('x');    Note('a');  tree('T')&tree('T');  repeat;    not;      If('x')");
        new Dog(script).Tree.Tick(); // the process's first call of each task
        var dog = new Dog(script);

        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < 1000; i++)
            dog.Tree.Tick();

        Assert.Equal(before, GC.GetAllocatedBytesForCurrentThread());
    }

    /// <summary>In the tables ";" ends a line of the root, "&amp;" ends a line before the left edge, and "'" is a quote.</summary>
    private static string Write(string script) =>
        "tree(\"Root\")\n  " + script.Replace("&", "\n").Replace(";", "\n  ").Replace('\'', '"');
}
