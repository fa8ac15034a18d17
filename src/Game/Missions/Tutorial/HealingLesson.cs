using Velmoor.Engine.Pathfinding;
using Velmoor.Game.Actors;
using Velmoor.Game.Heroes;
using Velmoor.Game.Hud;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Guidance;
using Velmoor.Game.Levels.Props.Waystones;
using Velmoor.Game.Missions.Records;

namespace Velmoor.Game.Missions.Tutorial;

/// <summary>
/// In the first missions rest heals nothing, and later little. When the hero is hurt and has to fight on, the arrow leads to the waystone, and
/// the first time somebody says why. Whoever goes on instead is led on, until he is badly hurt.
/// </summary>
internal sealed class HealingLesson(TutorialManager manager)
{
    private const string Words = "Hurt_1";
    private const int FirstMission = 1; // before, the village is shut
    private const int ToldByMission = 7; // whose letter says it too
    private const int LastWithoutRest = 7; // the next one's upgrades heal
    private const int LastMission = 30; // by then he knows
    private const float HurtWithoutRest = 0.6f;
    private const float BadlyHurt = 0.3f;
    private const float HealedFrom = 0.9f;
    private const float NearEnough = 60f;
    private const float WrongWay = 8f; // metres more to walk than he had left already
    private const float BesideStone = 5f; // the arrow has come to lie on it

    private readonly NavPath _way = new();
    private MapProp_Waystone? _stone;
    private float _least; // metres that he had left
    private float _leadsBelow = 1f; // less for who has gone on, until he is well again

    /// <summary>For every frame.</summary>
    public void Update()
    {
        if (PartyManager.Instance?.LeaderHeroPlayer is not { } hero)
            return;

        var health = hero.GetHealthRatio();
        if (health >= HealedFrom)
            _leadsBelow = 1f;
        if (_stone is not null)
            Follow(hero);
        else if (health < _leadsBelow && health < HurtBelow && IsFightAhead() && QuietMoment.IsNow && !HasMoreToHear())
            Begin(hero);
    }

    public void End()
    {
        if (_stone is { } stone) // perhaps gone with its area
            GpsManager.Instance?.ClearGuidanceOverride(stone.Transform);
        _stone = null;
    }

    private static float HurtBelow => MainMissionSaveData.CurrentMissionId switch
    {
        < FirstMission or > LastMission => 0f,
        <= LastWithoutRest => HurtWithoutRest,
        _ => BadlyHurt,
    };

    private static bool IsFightAhead() => MainMissionSaveData.GetSave()?.GetMissionData()?.GetMissionObjective()
        is MissionObjective.DefeatEnemy or MissionObjective.DefeatSpecificEnemy or MissionObjective.CollectRaw or MissionObjective.CollectGold;

    /// <summary>What a quest has to say comes first, and with it the way to its shop.</summary>
    private static bool HasMoreToHear() => TutorialManager.HasTalk(isUrgent: false) || MenuButtonsManager.HasLesson();

    private static float DistanceTo(MapProp_Waystone stone, HeroPlayer hero) => Vector3.Distance(stone.Transform.Position, hero.Transform.Position);

    private void Begin(HeroPlayer hero)
    {
        if (Scene.InPlay<MapProp_Waystone>() is not [var stone, ..] || DistanceTo(stone, hero) > NearEnough)
            return;

        if (MainMissionSaveData.CurrentMissionId < ToldByMission)
            manager.PlaySequenceByKey(Words); // once
        (_stone, _least) = (stone, float.PositiveInfinity);
        GpsManager.Instance?.SetGuidanceOverride(stone.Transform);
    }

    private void Follow(HeroPlayer hero)
    {
        if (_stone.Exists() && !hero.IsDead && DistanceTo(_stone, hero) < BesideStone)
            _stone.SaveWaystone(); // before he stops in its ring, which would open the map
        var health = hero.GetHealthRatio();
        var goesOn = !_stone.Exists() || TurnsAway(_stone, hero);
        if (goesOn)
            _leadsBelow = health < BadlyHurt ? 0f : BadlyHurt;
        if (goesOn || health >= HealedFrom)
            End();
    }

    /// <summary>Who has to go round a house gets nearer by the way, though not as the crow flies.</summary>
    private bool TurnsAway(MapProp_Waystone stone, HeroPlayer hero)
    {
        if (!hero.Agent.CalculatePath(stone.Transform.Position, _way))
            return false;

        var left = _way.Length + Vector3.Distance(_way.Corners[^1], stone.Transform.Position); // it may end at a closed gate
        _least = MathF.Min(_least, left);
        return left > _least + WrongWay;
    }
}
