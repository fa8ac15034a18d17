using Velmoor.Engine.Assets;
using Velmoor.Game.Actors;
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Missions.Rows;
using Velmoor.Game.Startup.Entry;

namespace Velmoor.Game.DevTools.CombatTest;

/// <summary>
/// <c>./play --scene fight:KEY</c>: the hero of that part of the road against one foe or one group of EnemyGroupData. A boss that
/// has a room is met there, everybody else in the combat lab.
/// </summary>
[HookOrder(1)] // after the bootstrap, which loads the tables and prepares the foes
public sealed class FightScene : Component
{
    private const float Distance = 7f;
    private const float PackRadius = 1.5f;

    public required string Key { get; init; }
    public required SceneObject Container { get; init; }
    public List<Enemy> Foes { get; } = [];

    private static IEnumerable<CharacterData> Characters => ShippedTables.RowsOf<CharacterData>("CharacterData");
    private static IEnumerable<EnemyGroupData> Groups => ShippedTables.RowsOf<EnemyGroupData>("EnemyGroupData");

    private static List<MissionData> Missions =>
        [.. ShippedTables.RowsOf<MissionData>("MissionData").Where(MainMissionSequence.IsMainMission).OrderBy(row => row.ID)];

    protected override void OnCreated()
    {
        var cast = Cast(Key);
        foreach (var (i, row) in cast.Index())
        {
            var foe = Template.Named(row.PrefabPath).Instantiate(Container).Get<Enemy>();
            var aside = Vector3.UnitZ * (cast.Count > 1 ? PackRadius : 0f);
            foe.Transform.Place(Vector3.Transform(aside, Angle.AroundUp(i * 360f / cast.Count)), Angle.AroundUp(180f));
            Foes.Add(foe);
        }
    }

    protected override void OnStarted() => Foes.ForEach(static foe => foe.SetEliteStatus(foe.CharacterData!.IsBoss == EnemyType.MidBoss));

    private static CharacterData RowOf(string key) => Characters.First(row => row.Key == key);

    /// <summary>A group is filled as a camp is: by weight, until it is over its mass.</summary>
    private static List<CharacterData> Cast(string key)
    {
        if (Groups.FirstOrDefault(group => group.Key == key) is not { } pack)
            return [RowOf(key)];

        var members = EnemyGroupData.GetSpawnDatas(pack.EnemyGroup)
            .SelectMany(entry => Enumerable.Repeat(RowOf(entry.Enemy.Sample.Get<Enemy>().SourceKey), (int)entry.Weight)).ToList();
        var cast = new List<CharacterData>();
        while (cast.Sum(foe => foe.BioMass) <= pack.MaxBioMass)
            cast.Add(members[cast.Count % members.Count]);
        return cast;
    }

    /// <summary>The one that asks for this foe on Normal, else one of those in its area or behind its ring, else the last of all.</summary>
    private static int FindMission(string key)
    {
        var areas = DelimitedStringParser.SplitNames(Groups.FirstOrDefault(pack => pack.Key == key)?.Areas ?? RowOf(key).AppearArea);
        var asking = Missions.Find(mission => mission.DataID == key && mission.GetTier() == 0);
        var behind = RoomOf(key)?.NextAreaKey;
        var nearby = Missions.Where(mission => areas.Contains(mission.AreaKey) || mission.AreaKey == behind).Take(3).LastOrDefault();
        return Math.Max((asking ?? nearby ?? Missions[^1]).ID, 1);
    }

    private static AreaData? RoomOf(string key) => ShippedTables.RowsOf<AreaData>("AreaData").FirstOrDefault(area => area.BossKey == key);

    private static void GiveBelongings(int missionID)
    {
        MainMissionSaveData.GetSave()!.Edit(mission => mission.ID = missionID); // it opens the slots for skills
        HeroSaveData.EquipDefaultStarterSkills(NewSave.DefaultHeroID);
        BelongingsAtMission.Write(Missions, missionID);
    }

    private static void Build(SceneObject root, string key)
    {
        var missionID = FindMission(key);
        var room = RoomOf(key);
        var container = root.AddChild("EnemyContainer");
        container.Active = false;
        root.Add(new CharacterCombatTestBootstrap
        {
            Area = room?.PrefabAddress ?? "CombatLab",
            HeroId = NewSave.DefaultHeroID,
            HeroSpawnPosition = Vector3.UnitZ * -Distance,
            SeedMore = () => GiveBelongings(missionID),
            EnemyLevel = room?.AreaLevel ?? Purse.At(missionID).FoeLevel,
        });
        root.Add(new FightScene { Key = key, Container = container });
    }

    // Foes go by their files: a broken table of characters must not take all templates with it.
    [TemplateFamily]
    private static IEnumerable<Template> All() =>
        from key in Content.NamesIn("foes", ".json").Union(Groups.Select(pack => pack.Key))
        select new Template($"fight:{key}", root => Build(root, key), "Scene");
}
