namespace Velmoor.Game.Data.Columns;

/// <summary>A number between two bounds, which belong to it.</summary>
public sealed class WithinAttribute(double least, double most = double.PositiveInfinity) : ColumnAttribute
{
    public override string? Expect(string entry)
    {
        var value = double.Parse(entry);
        if (value >= least && value <= most)
            return null;
        return double.IsPositiveInfinity(most) ? $"{least} or more" : $"{least} to {most}";
    }
}
