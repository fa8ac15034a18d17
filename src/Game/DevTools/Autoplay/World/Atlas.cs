using Velmoor.Engine.Areas;
using Velmoor.Engine.Assets;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Rows;

namespace Velmoor.Game.DevTools.Autoplay.World;

/// <summary>Which area leads to which, as a player remembers it.</summary>
internal sealed class Atlas
{
    private readonly Dictionary<string, string[]> _passages = [];

    /// <summary>The areas of the shortest way on foot, both ends included.</summary>
    /// <param name="isStart">Whether the way may begin in an area.</param>
    public List<string> FindWay(Func<string, bool> isStart, string to)
    {
        var onward = new Dictionary<string, string?> { [to] = null };
        var open = new Queue<string>([to]);
        while (open.TryDequeue(out var area))
        {
            if (isStart(area))
                return WayFrom(area);

            foreach (var before in PassagesOf(area).Where(before => onward.TryAdd(before, area))) // roads run both ways
                open.Enqueue(before);
        }

        return [];

        List<string> WayFrom(string? area) => area is null ? [] : [area, .. WayFrom(onward[area])];
    }

    private string[] PassagesOf(string key)
    {
        if (_passages.TryGetValue(key, out var known))
            return known;

        var file = DesignFile.Read<AreaFile>($"areas/{AreaData.Find(key)!.PrefabAddress}.json");
        var passages = from thing in file.Places.Concat(file.Things)
                       where thing.Set.ContainsKey("AreaSwitchTrigger.AreaKey")
                       select thing.Set["AreaSwitchTrigger.AreaKey"].GetString()!;
        return _passages[key] = [.. passages.Where(next => AreaData.Find(next)?.GetGameMode() == GameMode.None)];
    }
}
