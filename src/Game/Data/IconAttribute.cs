using Velmoor.Engine.Text;
using Velmoor.Game.Data.Checks;

namespace Velmoor.Game.Data;

/// <summary>The name of an icon in this folder.</summary>
public sealed class IconAttribute(string folder = "") : ColumnAttribute
{
    public override string? Expect(string entry) =>
        Icons.Find(folder + entry) is null && !NotMadeYet.HasIcon(folder + entry) ? "the name of an icon" : null;
}
