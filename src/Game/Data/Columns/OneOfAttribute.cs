namespace Velmoor.Game.Data.Columns;

/// <summary>The name of a member.</summary>
public sealed class OneOfAttribute(Type names) : ColumnAttribute
{
    /// <summary>What a member was called before, if the game still reads that.</summary>
    public string OldName { get; init; } = "";

    public override string? Expect(string entry) =>
        (Enum.TryParse(names, entry, ignoreCase: true, out var value) && Enum.IsDefined(names, value))
        || entry.Equals(OldName, StringComparison.OrdinalIgnoreCase)
            ? null
            : $"one of {string.Join(", ", Enum.GetNames(names))}";
}
