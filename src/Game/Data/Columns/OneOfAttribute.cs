namespace Velmoor.Game.Data.Columns;

/// <summary>The name of a member.</summary>
public sealed class OneOfAttribute(Type names) : ColumnAttribute
{
    public override string? Expect(string entry) => Enum.TryParse(names, entry, ignoreCase: true, out var value) && Enum.IsDefined(names, value)
        ? null
        : $"one of {string.Join(", ", Enum.GetNames(names))}";
}
