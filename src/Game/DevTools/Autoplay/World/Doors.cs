using Velmoor.Game.Levels;
using Velmoor.Game.Levels.BossRooms;
using Velmoor.Game.Levels.Props;
using Velmoor.Game.Levels.Props.Tasks;
using static Velmoor.Game.DevTools.Autoplay.Glance;

namespace Velmoor.Game.DevTools.Autoplay.World;

/// <summary>For a player who goes where it is open, whatever the mission says: through each door and into each boss's ring, once in each difficulty.</summary>
internal sealed class Doors(Walker walker)
{
    private const float HealthToGoOn = 0.8f;
    private const int MostSteps = 1500; // something on the way may hold it up for ever

    private readonly Dictionary<(int Tier, string Place), int> _steps = [];

    public bool IsCurious { get; set; }

    /// <summary>A ring that has called its boss counts as tried, however the fight goes.</summary>
    public void Look()
    {
        foreach (var ring in Scene.InPlay<MapProp_SpawnKillReward>())
        {
            if (ring.IsBusy)
                Remember(ring.EnemyGroupSourceKey);
        }
    }

    /// <returns>Whether it is on the way to one.</returns>
    public bool TryGoOn()
    {
        if (!IsCurious || Hero.GetHealthRemainRatio() < HealthToGoOn)
            return false;

        var next = FindOpen().Where(door => _steps.GetValueOrDefault((Level.CurrentTier, door.Key)) < MostSteps)
            .OrderBy(door => Vector3.Distance(door.At, Here))
            .FirstOrDefault(door => walker.CanReach(door.At));
        if (next.Key is null)
            return false;

        _steps[(Level.CurrentTier, next.Key)] = _steps.GetValueOrDefault((Level.CurrentTier, next.Key)) + 1;
        walker.WalkTo(next.At, $"trying {next.Key}");
        return true;
    }

    public void Remember(Doors before)
    {
        foreach (var (door, steps) in before._steps)
            _steps[door] = steps;
    }

    public void Remember(string place) => _steps[(Level.CurrentTier, place)] = MostSteps;

    private static IEnumerable<(string Key, Vector3 At)> FindOpen()
    {
        foreach (var passage in Scene.InPlay<AreaSwitchTrigger>())
        {
            if (ClosedPlaces.FindReason(passage.AreaKey, Level.CurrentTier) is null)
                yield return (passage.AreaKey, passage.Transform.Position);
        }

        foreach (var ring in Scene.InPlay<MapProp_SpawnKillReward>())
        {
            if (ring.FindInParents<BossRing>() is not null && !ring.IsBusy)
                yield return (ring.EnemyGroupSourceKey, ring.Transform.Position);
        }
    }
}
