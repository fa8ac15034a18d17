namespace Velmoor.Game.Data.Columns;

/// <summary>The name of a template.</summary>
public sealed class MadeFromAttribute : ColumnAttribute
{
    public override string? Expect(string entry) =>
        Template.Find(entry) is null ? "the name of a template" : null;
}
