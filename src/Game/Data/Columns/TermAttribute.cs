using Velmoor.Game.Ui;

namespace Velmoor.Game.Data.Columns;

/// <summary>A term, or what makes one between these two texts.</summary>
public sealed class TermAttribute(string before = "", string after = "") : ColumnAttribute
{
    public override string? Expect(string entry) => Terms.Find(before + entry + after) is null ? $"a text for {before}{entry}{after}" : null;
}
