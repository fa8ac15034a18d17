using Velmoor.Engine.Assets;
using Velmoor.Game.Actors;
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Heroes;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Rows;
using Velmoor.Game.Startup;

namespace Velmoor.Game.DevTools.WaysIn;

/// <summary>
/// <c>./play --scene fight:KEY</c>: the real game with the hero of that part of the road, against one foe or one group of
/// EnemyGroupData. A boss that has a room is met there; everybody else comes to where the hero begins.
/// </summary>
public sealed class FightScene : Component
{
    private const float Distance = 7f;

    private bool _isOnTheWay;

    /// <summary>Empty until the fight has begun.</summary>
    public List<Enemy> Foes { get; } = [];

    public required string Key { get; init; }
    public required int FoeLevel { get; init; }

    private static IEnumerable<CharacterData> Characters => ShippedTables.RowsOf<CharacterData>("CharacterData");
    private static IEnumerable<EnemyGroupData> Groups => ShippedTables.RowsOf<EnemyGroupData>("EnemyGroupData");
    private static IEnumerable<AreaData> Areas => ShippedTables.RowsOf<AreaData>("AreaData");

    protected override void OnFrameUpdate()
    {
        if (!MissionScene.IsPlaying)
            return;

        if (Areas.FirstOrDefault(area => area.BossKey == Key) is not { } room)
        {
            Foes.AddRange(Cast().Select(Summon));
        }
        else if (LevelManager.Instance!.CurrentAreaData!.Key == room.Key)
        {
            Foes.AddRange(GameActorContainer.AllGameActors.OfType<Boss>());
        }
        else if (!_isOnTheWay)
        {
            _isOnTheWay = true;
            LevelManager.Instance.BuildArea(AreaData.Find(room.Key)!);
        }

        Enabled = Foes.Count == 0;
    }

    /// <summary>A group is filled as a camp is: by weight, until it is over its mass.</summary>
    private List<CharacterData> Cast()
    {
        if (Groups.FirstOrDefault(group => group.Key == Key) is not { } pack)
            return [RowOf(Key)];

        var members = EnemyGroupData.GetSpawnDatas(pack.EnemyGroup).SelectMany(entry => Enumerable.Repeat(RowOf(entry.Enemy.Sample.Get<Enemy>().SourceKey), (int)entry.Weight)).ToList();
        var cast = new List<CharacterData>();
        while (cast.Sum(foe => foe.BioMass) <= pack.MaxBioMass)
            cast.Add(members[cast.Count % members.Count]);
        return cast;
    }

    private Enemy Summon(CharacterData row)
    {
        var ahead = PartyManager.Instance!.LeaderHeroPlayer!.Transform.Position + Vector3.UnitZ * Distance;
        var foe = GameActorContainer.SpawnEnemy(row.ID, FoeLevel, ahead, 0f, 2f, parent: null);
        foe.SetEliteStatus(row.IsBoss == EnemyType.MidBoss);
        foe.SetToAlert(invokeOthers: false);
        return foe;
    }

    private static CharacterData RowOf(string key) => Characters.First(row => row.Key == key);

    /// <summary>The one that asks for this foe on Normal, else one of those in its area, else the last of all.</summary>
    private static int FindMission(List<MissionData> missions, string key, string areas)
    {
        var nearby = missions.FindAll(mission => DelimitedStringParser.SplitEntries(areas).Contains(mission.AreaKey));
        return (missions.Find(mission => mission.DataID == key && Purse.At(mission.ID).Tier == 0) ?? nearby.Take(3).LastOrDefault() ?? missions[^1]).ID;
    }

    private static void Build(SceneObject root, string key)
    {
        var areas = Groups.FirstOrDefault(pack => pack.Key == key)?.Areas ?? RowOf(key).AppearArea;
        var missions = ShippedTables.RowsOf<MissionData>("MissionData").Where(MainMissionSequence.IsMainMission).OrderBy(row => row.ID).ToList();
        var met = Math.Max(FindMission(missions, key, areas), 1);
        var start = missions.FindLast(mission => mission.ID <= met && IsQuiet(mission))!;
        MissionScene.Build(root, start.ID);
        root.Add(new FightScene { Key = key, FoeLevel = Purse.At(start.ID).FoeLevel });
    }

    /// <summary>No lesson, wave or boss of its own gets in the way.</summary>
    private static bool IsQuiet(MissionData mission) =>
        mission.ID is not (AccountAtMission.UpgradeLesson or AccountAtMission.SkillLesson or AccountAtMission.EquipmentLesson)
        && Areas.FirstOrDefault(area => area.Key == mission.AreaKey)?.GetGameMode() is null or GameMode.None;

    // Foes go by their files: a broken table of characters must not take all templates with it.
    [TemplateFamily]
    private static IEnumerable<Template> All() =>
        from key in Content.List("foes", ".json").Select(file => Path.GetFileNameWithoutExtension(file)).Union(Groups.Select(pack => pack.Key))
        select new Template($"fight:{key}", root => Build(root, key), "Scene", BootScene.Label);
}
