using System.Collections.Concurrent;

namespace Velmoor.Engine.Behaviours;

/// <summary>
/// A text that says how somebody behaves, ready to be run by any number of <see cref="BehaviourTree"/>s:
/// <code>
/// tree("Root")
///     reactive selector           // the first branch that does not fail; asks again from the top at every tick
///         sequence                // one after the other, until one fails
///             HealthBelow(0.3)    // a task: a method of the object that the tree drives
///             Flee(4)
///         tree("Fight")           // indented, it calls the tree of that name
///
/// tree("Fight")
///     reactive sequence           // goes on only while all conditions above the running line still hold
///         not
///             IsTired()
///         repeat(3)               // without a number: until it fails
///             selector            // the first that succeeds; a running branch is left alone
///                 PlayAction("Bite", 2.5)
///                 Wait(0.5)
/// </code>
/// What stands deeper belongs to the line above it.
/// </summary>
public sealed class BehaviourScript
{
    /// <summary>Every enemy asks for its script at each of its births.</summary>
    [SharedByAllGames] private static readonly ConcurrentDictionary<(string, string, Type), BehaviourScript> Compiled = new();

    private readonly Dictionary<string, Node> _trees;

    /// <summary>What is wrong with it, each with file and line. A script with errors can't run.</summary>
    public IReadOnlyList<string> Errors { get; }

    internal string File { get; }
    internal Type TaskType { get; }

    private BehaviourScript(string file, string text, Type taskType)
    {
        File = file;
        TaskType = taskType;
        var compiler = new ScriptCompiler(file, taskType);
        _trees = compiler.Compile(text);
        Errors = compiler.Errors;
    }

    /// <summary>Compiles a text for objects of a type whose methods are its tasks. The same text is compiled once.</summary>
    public static BehaviourScript Compile(string file, string text, Type taskType) =>
        Compiled.GetOrAdd((file, text, taskType), static key => new BehaviourScript(key.Item1, key.Item2, key.Item3));

    internal Node Find(string tree) =>
        _trees.TryGetValue(tree, out var node) ? node : throw new ArgumentException($"{File} has no tree \"{tree}\"");
}
