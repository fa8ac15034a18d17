using Velmoor.Engine.Drawing.Cameras;
using Velmoor.Game.Actors;
using Velmoor.Game.Heroes;
using Velmoor.Game.Levels.Spawns;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Rows;

namespace Velmoor.Game.Levels.Guidance;

/// <summary>
/// The camp to which a hunt leads: the mission's own, then always the nearest with a pack, a new one sooner than one that is back, and when all
/// are empty the one whose pack is back first. It stays the same until its pack is beaten, the hero has gone elsewhere, another pack fights
/// him, or he sees a new one that is much nearer. Who is about to fight another pack is led to that one meanwhile.
/// </summary>
internal sealed class HuntingGround(GpsWay way)
{
    private const float GoneElsewhere = 25f; // metres farther off than he was already
    private const float DetourToNewPack = 15f; // metres, or he would turn back on his way
    private const float MuchNearer = 10f; // metres: the arrow turns back only after as many

    private MissionData? _mission;
    private EnemySpawnPoint_ProjectBase? _camp;
    private float _nearest;

    /// <returns>The mission's own place where there is no better one.</returns>
    public Transform Find(MissionData mission, Transform place)
    {
        var task = mission.GetMissionObjective();
        if (task is not (MissionObjective.DefeatEnemy or MissionObjective.DefeatSpecificEnemy or MissionObjective.CollectGold or MissionObjective.CollectRaw)
            || CampAt(place) is not { } own || PartyManager.Instance?.LeaderHeroPlayer is not { ActiveAndEnabled: true } hero)
            return place;

        if (mission != _mission || !_camp.Exists())
            (_mission, _camp, _nearest) = (mission, own, float.PositiveInfinity);

        var camps = Scene.InPlay<EnemySpawnPoint_ProjectBase>()
            .Where(camp => task != MissionObjective.DefeatSpecificEnemy || camp.SpawnsEnemy(mission.DataID))
            .OrderBy(static camp => camp.SecondsEmpty)
            .ThenBy(camp => DistanceTo(camp, hero) + (camp.WasBeaten ? DetourToNewPack : 0f))
            .ToList();
        if (!_camp.IsFighting && camps.Find(static camp => camp.IsFighting) is { } opponent)
            LeadTo(opponent, hero);
        if (_camp.IsEmptied || HasLeft(_camp, hero))
            LeadTo(camps.Find(camp => way.IsWithin(float.PositiveInfinity, hero, camp.Transform.Position)) ?? own, hero);
        else if (!_camp.IsFighting && camps.Find(camp => IsSeenMuchNearer(camp, hero)) is { } nearer)
            LeadTo(nearer, hero);
        return (_camp.IsFighting ? _camp : camps.Find(static camp => camp.IsNoticingHero) ?? _camp).Transform;
    }

    /// <summary>Whom a lesson has led away, such as to a waystone, hasn't gone elsewhere: he goes on where he was.</summary>
    public void TakeBack() => _nearest = float.PositiveInfinity;

    public static EnemySpawnPoint_ProjectBase? CampAt(Transform? place) => place?.Object.Find<EnemySpawnPoint_ProjectBase>();

    private static float DistanceTo(EnemySpawnPoint_ProjectBase camp, HeroPlayer hero) =>
        Vector3.Distance(hero.Transform.Position, camp.Transform.Position);

    private bool IsSeenMuchNearer(EnemySpawnPoint_ProjectBase camp, HeroPlayer hero) =>
        !camp.WasBeaten && EnemySpawnDirector.IsPositionInCameraView(Camera.Main, camp.Transform.Position, viewportMargin: 0f)
        && way.IsWithin(DistanceTo(_camp!, hero) - MuchNearer, hero, camp.Transform.Position);

    private void LeadTo(EnemySpawnPoint_ProjectBase camp, HeroPlayer hero)
    {
        if (camp != _camp)
            (_camp, _nearest) = (camp, DistanceTo(camp, hero));
    }

    private bool HasLeft(EnemySpawnPoint_ProjectBase camp, HeroPlayer hero)
    {
        var distance = DistanceTo(camp, hero);
        var hasLeft = distance > _nearest + GoneElsewhere;
        _nearest = hasLeft ? distance : MathF.Min(_nearest, distance);
        return hasLeft;
    }
}
