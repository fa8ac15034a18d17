using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Levels.Rows;

namespace Velmoor.Game.Items.Inventory;

/// <summary>Finds where a material comes from: the workbench first, then its areas with their foes.</summary>
public static class ItemDropSourceResolver
{
    public static List<ItemDropSource> Resolve(RawItemData item, IReadOnlyList<AreaData> areaRows, IReadOnlyList<CharacterData> characterRows)
    {
        var dropFrom = Tokens(item.DropFrom);
        var droppers = dropFrom.SelectMany(token => characterRows.Where(character => character.Key == token)).ToList();
        if (droppers.Count == 0)
            droppers = [.. characterRows.Where(character => character.GetRawItemDropList().Contains(item.Key))];

        var sources = new List<ItemDropSource>();
        if (dropFrom.Contains("Crafting", StringComparer.OrdinalIgnoreCase))
            sources.Add(new ItemDropSource(IsCrafting: true, "", [], []));

        // Areas that share an icon are one source.
        var areas = Tokens(item.AvailableArea).Distinct().SelectMany(key => areaRows.Where(area => area.Key == key));
        foreach (var group in areas.GroupBy(static area => string.IsNullOrWhiteSpace(area.IconPath) ? "Area:" + area.Key : "Icon:" + area.IconPath))
        {
            var foes = group.SelectMany(area => droppers.Where(foe => Tokens(foe.AppearArea).Contains(area.Key))).Select(static foe => foe.Key);
            sources.Add(new ItemDropSource(
                IsCrafting: false, group.First().IconPath, [.. group.Select(static area => area.Key)], [.. foes.Distinct()]));
        }

        return sources;
    }

    private static List<string> Tokens(string text) => DelimitedStringParser.SplitNames(text.ReplaceLineEndings(";"));
}

public sealed record ItemDropSource(bool IsCrafting, string IconPath, IReadOnlyList<string> AreaKeys, IReadOnlyList<string> CharacterKeys);
