namespace Velmoor.Game.Data.Columns;

/// <summary>The key of a row in one of these tables. What follows it in brackets is left aside.</summary>
public sealed class KeyOfAttribute(params Type[] rowTypes) : ColumnAttribute
{
    public override string? Expect(string entry)
    {
        var key = entry.Split('(')[0].Trim();
        return Array.Exists(rowTypes, rowType => GameDataManager.Instance.HasRow(rowType, key))
            ? null
            : $"a key of {string.Join(" or ", rowTypes.Select(rowType => rowType.Name))}";
    }
}
