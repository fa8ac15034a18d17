using Velmoor.Game.Actors;
using Velmoor.Game.Levels.Spawns;
using static Velmoor.Game.DevTools.Autoplay.Glance;

namespace Velmoor.Game.DevTools.Autoplay.World;

/// <summary>How the test player finds foes and closes in on them. The hero strikes by himself.</summary>
internal sealed class Hunter(Walker walker)
{
    private const float HuntDistance = 14f;
    private const int CampsInRound = 3;
    private const float SecondsToKeepRound = 10f; // what it can reach changes

    private (Vector3 Near, string? FoeKey, float Until, List<Vector3> Camps) _round;
    private int _campsVisited;
    private Enemy? _prey;

    /// <summary>The nearest that the hero can get at.</summary>
    public Enemy? FindFoe(float within, Func<Enemy, bool> counts) => Scene.InPlay<Enemy>()
        .Where(foe => foe is { IsDead: false, IsRetreating: false } and not Dummy && counts(foe) && DistanceTo(foe) < within)
        .OrderBy(DistanceTo)
        .FirstOrDefault(foe => walker.WayTo(foe.Transform.Position) < within * 2f);

    public Enemy? FindPursuer() => FindFoe(HuntDistance, static foe => foe.isAlerted);

    public void Fight(Enemy foe)
    {
        var range = Hero.uniqueWeapon?.EquipmentData?.GetAttackRange() ?? 0f;
        if (GameActorContainer.GetDistanceToTargetEdge(Here, foe) > range * 0.9f)
            walker.WalkTo(foe.Transform.Position, $"fighting {foe.CharacterData!.Key}");
        else
            walker.Stand($"fighting {foe.CharacterData!.Key}");
    }

    /// <summary>Fights what it meets, and goes round the camps near a place, which fill again meanwhile.</summary>
    /// <param name="foeKey">Null hunts all ordinary foes. One that lives in no camp is looked for at the place itself.</param>
    /// <param name="camps">How many it goes round.</param>
    public void Hunt(Vector3 near, string? foeKey = null, int camps = CampsInRound)
    {
        // The way to a foe at the edge of sight may lead away from it at first.
        _prey = FindFoe(HuntDistance, IsPrey) ?? FindFoe(HuntDistance * 2f, foe => foe == _prey && IsPrey(foe));
        if (_prey is not null)
        {
            Fight(_prey);
            return;
        }

        var isNewHunt = _round.Near != near || _round.FoeKey != foeKey;
        if (isNewHunt)
            _campsVisited = 0; // the arrow moves to the camp that has come nearest: whoever makes for the second then turns back for ever
        if (isNewHunt || Time.UnscaledNow > _round.Until)
            _round = (near, foeKey, Time.UnscaledNow + SecondsToKeepRound, PlanRound(near, foeKey, camps));
        var next = _round.Camps[_campsVisited % _round.Camps.Count];
        if (Vector3.Distance(Here, next) < 2.5f)
            _campsVisited++;
        walker.WalkTo(next, $"hunting {foeKey ?? "anything"}");

        bool IsPrey(Enemy foe) => foeKey is null ? foe.CharacterData!.IsBoss == EnemyType.Normal : foe.CharacterData!.Key == foeKey;
    }

    /// <summary>Hunts ordinary foes where it has hunted last.</summary>
    public void HuntOn() => Hunt(_round.Near);

    /// <summary>Hunts in the whole area, for each kind of foe drops other materials.</summary>
    public void HuntEverywhere() => Hunt(_round.Near, camps: int.MaxValue);

    /// <summary>Forgets the camps of the last area.</summary>
    public void BeginHere() => _round = (Here, FoeKey: null, Until: 0f, Camps: []);

    private List<Vector3> PlanRound(Vector3 near, string? foeKey, int camps) =>
    [
        .. Scene.InPlay<EnemySpawnPoint_ProjectBase>()
            .Where(camp => foeKey is null || camp.SpawnsEnemy(foeKey))
            .Select(camp => camp.Transform.Position).Distinct()
            .OrderBy(camp => Vector3.Distance(camp, near))
            .Where(walker.CanReach)
            .Take(camps).DefaultIfEmpty(near),
    ];
}
