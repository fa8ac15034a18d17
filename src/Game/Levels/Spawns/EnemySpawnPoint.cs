using Velmoor.Engine.Drawing.Cameras;
using Velmoor.Game.Actors;
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Heroes;
using Velmoor.Game.Levels.Props;
using Velmoor.Game.Levels.Rows;

namespace Velmoor.Game.Levels.Spawns;

/// <summary>Fills a ring around itself with a pack when it is asked to. It does nothing in the endless dungeon.</summary>
public class EnemySpawnPoint : MapPropBase
{
    private const float SpawnAllDistance = 30f;
    private const float TowardCamera = 180f;

    public float MinDonut { get; set; }

    /// <summary>0 puts every foe into the middle.</summary>
    public float MaxDonut { get; set; }

    /// <summary>Added to the area's level.</summary>
    public int AdditioanEnemyLevel { get; set; }

    /// <summary>Those of the current pack that stand in the world.</summary>
    public List<Enemy> Enemies { get; } = [];

    /// <summary>Its area can be played.</summary>
    protected bool IsAreaReady { get; private set; }

    protected Vector3 CenterPoint { get; private set; }
    protected int CurrentBioMass { get; set; }

    /// <summary>Brings one foe of the character table into the world.</summary>
    /// <param name="statsBarOverride">Its bar for this life; a boss keeps its own.</param>
    /// <returns>Null when the key names no foe.</returns>
    public static Enemy? DynamicSpawnEnemy(string key, int level, Vector3 spawnPoint, Template? statsBarOverride = null)
    {
        if (GameDataManager.Instance.GetGameDataWithKey<CharacterData>(key) is not { } row || Enemy.FindTemplate(row) is not { } template)
            return null;

        var enemy = EnemySpawner.Place(template, spawnPoint, TowardCamera);
        if (statsBarOverride is not null && enemy is not Boss)
            enemy.SetStatsBarPrefabForNextInitialization(statsBarOverride);
        enemy.InitializeOrStandIdle(level);
        return enemy;
    }

    public static bool IsDisabledForCurrentArea() => LevelManager.Instance?.CurrentGameMode == GameMode.EndlessDungeon;

    public static bool IsPositionInCameraView(Vector3 position) => EnemySpawnDirector.IsPositionInCameraView(Camera.Main, position, 0.2f);

    protected override void OnActivated()
    {
        base.OnActivated();
        IsAreaReady = LevelManager.Instance is { IsReady: true }; // it may be made or uncovered later than its area
        LevelManager.OnDungeonNavmeshCreated += SetToActivatedState;
    }

    protected override void OnStarted()
    {
        base.OnStarted();
        CenterPoint = Transform.Position + NavmeshUltility.RandomDirection() * Dice.Value;
    }

    protected override void OnDeactivated()
    {
        LevelManager.OnDungeonNavmeshCreated -= SetToActivatedState;
        base.OnDeactivated();
    }

    public int GetEnemyLevel() => EnemySpawner.LevelInCurrentArea(AdditioanEnemyLevel);

    /// <summary>Spawns a pack if the hero is near. For an area file to wire.</summary>
    public virtual void SpawnAll()
    {
        var hero = PartyManager.Instance?.LeaderHeroPlayer;
        if (hero is not null && Vector3.Distance(hero.Transform.Position, Transform.Position) < SpawnAllDistance)
            DoSpawn();
    }

    protected virtual void SetToActivatedState() => IsAreaReady = true;

    /// <summary>Runs for every foe that it spawns, after the foe is initialized.</summary>
    protected virtual void SetEnemyInitState(Enemy enemy) { }

    protected virtual void ReportNoBioMass(EnemyGroupData group) => EnemySpawner.ReportNoBioMass(group, this);

    /// <summary>Any of the packs that may appear in the area.</summary>
    protected virtual EnemyGroupData? GetEnemyGroupData()
    {
        var groups = EnemyGroupData.OfArea(LevelManager.Instance?.CurrentAreaData?.Key ?? "");
        if (groups.Count > 0)
            return Dice.Pick(groups);
        Log.Info("THERE ARE NO ENEMY GROUPS HERE.", this);
        return null;
    }

    /// <summary>A whole pack at once. Those of an earlier one stay in the world.</summary>
    protected void DoSpawn()
    {
        if (IsDisabledForCurrentArea())
            return;

        CurrentBioMass = 0;
        Enemies.Clear();
        if (GetEnemyGroupData() is not { } group)
            return;

        var spawnDatas = EnemyGroupData.GetSpawnDatas(group.EnemyGroup);
        var wantsMore = group.MaxBioMass >= 0;
        while (wantsMore)
            wantsMore = SpawnNextOf(group, spawnDatas);
    }

    /// <returns>Whether the pack wants another. The last one always crosses the budget.</returns>
    protected bool SpawnNextOf(EnemyGroupData group, List<EnemySpawnData> spawnDatas)
    {
        if (SpawnEnemy(spawnDatas, CenterPoint, MinDonut, MaxDonut) is not { } enemy)
            return false;

        if (enemy.CharacterData!.BioMass <= 0)
        {
            ReportNoBioMass(group);
            return false;
        }

        CurrentBioMass += enemy.CharacterData.BioMass;
        Enemies.Add(enemy);
        return CurrentBioMass <= group.MaxBioMass;
    }

    protected Enemy? SpawnEnemy(List<EnemySpawnData> spawnDatas, Vector3 point, float minRadius, float maxRadius)
    {
        if (EnemySpawner.PlaceInRing(spawnDatas, point, minRadius, maxRadius) is not { } enemy)
            return null;

        enemy.InitializeOrStandIdle(GetEnemyLevel());
        SetEnemyInitState(enemy);
        return enemy;
    }
}
