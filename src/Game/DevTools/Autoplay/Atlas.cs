using Velmoor.Engine.Areas;
using Velmoor.Engine.Assets;
using Velmoor.Game.Levels.Rows;

namespace Velmoor.Game.DevTools.Autoplay;

/// <summary>Which area leads to which, as a player remembers it: by passages, and by the portals after fights.</summary>
internal sealed class Atlas
{
    private readonly Dictionary<string, string[]> _neighbours = [];

    /// <summary>The first area on the shortest way, or null when there is none.</summary>
    public string? FindNextArea(string from, string to)
    {
        var firstStep = new Dictionary<string, string?> { [from] = null };
        var open = new Queue<string>([from]);
        while (open.TryDequeue(out var area) && area != to)
        {
            foreach (var next in NeighboursOf(area).Where(next => firstStep.TryAdd(next, firstStep[area] ?? next)))
                open.Enqueue(next);
        }

        return firstStep.GetValueOrDefault(to);
    }

    private string[] NeighboursOf(string key)
    {
        if (_neighbours.TryGetValue(key, out var known))
            return known;

        var row = AreaData.Find(key)!;
        var passages = from thing in DesignFile.Read<AreaFile>($"areas/{row.PrefabAddress}.json").Things
                       where thing.Set.ContainsKey("AreaSwitchTrigger.AreaKey")
                       select thing.Set["AreaSwitchTrigger.AreaKey"].GetString()!;
        return _neighbours[key] = [.. passages.Append(row.NextAreaKey).Where(next => AreaData.Find(next) is not null)];
    }
}
