namespace Velmoor.Game.Data.Columns;

/// <summary>
/// Says what the cells of a column may hold, or a constant that names a row. <c>./play --check</c> goes through all of them.
/// </summary>
[AttributeUsage(AttributeTargets.Property | AttributeTargets.Field, AllowMultiple = true)]
public abstract class ColumnAttribute : Attribute
{
    /// <summary>The cell holds several, such as "Fire; MATK", and each is looked at.</summary>
    public bool IsList { get; init; }

    /// <summary>The same for plain names, which "|" may part, too.</summary>
    public bool IsNameList { get; init; }

    /// <summary>All that stands in a cell, one by one.</summary>
    public IReadOnlyList<string> EntriesOf(string cell) =>
        IsNameList ? DelimitedStringParser.SplitNames(cell) : IsList ? DelimitedStringParser.SplitEntries(cell) : [cell];

    /// <summary>What should stand there instead; null when all is well.</summary>
    public abstract string? Expect(string entry);
}
