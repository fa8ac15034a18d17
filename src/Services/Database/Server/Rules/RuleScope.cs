namespace Velmoor.Services.Database.Server.Rules;

/// <summary>What a rule can ask about: who sends the request, when, and what it does to the data.</summary>
internal sealed class RuleScope(string? uid, long now, IDataState before, IDataState after)
{
    public string? Uid => uid;
    public double Now => now;
    public IDataState Before => before;
    public IDataState After => after;

    /// <summary>The node whose rule is asked.</summary>
    public string Path { get; set; } = "";

    /// <summary>The keys that stand for <c>$guid</c> and the like on the way to that node.</summary>
    public Dictionary<string, string> Keys { get; } = [];
}

/// <summary>A place in the data, before or after the write.</summary>
internal sealed record DataPoint(IDataState State, string Path)
{
    public DataPoint Child(string path) => this with { Path = DataPath.Join(Path, path.Trim('/')) };

    public DataPoint Parent() => this with { Path = DataPath.Parent(Path) };

    public bool Exists() => State.Exists(Path);

    /// <summary>A node with children is a value too, equal to nothing else.</summary>
    public object? Value() => State.Leaf(Path) switch
    {
        long whole => (double)whole,
        null => Exists() ? this : null,
        var leaf => leaf,
    };
}

/// <summary>The sender, when signed in.</summary>
internal sealed record Sender(string Uid);

/// <summary>A rule asked something that has no answer, such as whether nothing is less than 3. It then refuses.</summary>
internal sealed class RuleException(string message) : Exception(message);
