using Velmoor.Engine.Sprites;

namespace Velmoor.Game.Data.Columns;

/// <summary>The name of an icon in this folder.</summary>
public sealed class IconAttribute(string folder = "") : ColumnAttribute
{
    public override string? Expect(string entry) => Icons.Find(folder + entry) is null ? "the name of an icon" : null;
}
