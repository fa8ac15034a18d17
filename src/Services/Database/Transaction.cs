namespace Velmoor.Services.Database;

/// <summary>What a transaction makes of the value it was shown: another value (null deletes the node), or nothing.</summary>
public readonly record struct Transaction(bool Commits, object? Value)
{
    public static readonly Transaction Abort;

    public static Transaction Commit(object? value) => new(true, value);
}
