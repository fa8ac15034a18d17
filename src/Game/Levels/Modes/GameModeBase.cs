using Velmoor.Engine.Drawing;
using Velmoor.Engine.Sound;
using Velmoor.Engine.Ui;
using Velmoor.Game.Actors;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Levels.Spawns;

namespace Velmoor.Game.Levels.Modes;

/// <summary>Decides how the fight of an arena goes and when the player may leave. It lives as long as its area.</summary>
public abstract class GameModeBase : Component
{
    private const float WarningSeconds = 1.5f;
    private const float InnerRadius = 6f;
    private const float OuterRadius = 8f;

    private readonly List<Vector3> _enemySpawnPoints = [];
    private readonly List<SceneObject> _markers = [];

    /// <summary>Lies where a foe is about to appear.</summary>
    public Template? SpawnMarker { get; set; } = Template.Named("SpawnMarker");

    public Template? EnemySpawnPFX { get; set; } = Template.Named("LandFX");

    /// <summary>Tells the wave.</summary>
    public Label? MissionText { get; set; }

    /// <summary>Those that live, in the order in which they came.</summary>
    public List<Enemy> SpawnedEnemies { get; } = [];

    public bool QuestInProgress { get; protected set; }

    /// <summary>Won, with the way out open.</summary>
    public bool IsQuestResolved { get; protected set; }

    public int CurrentWaveTotalEnemyCount => _enemySpawnPoints.Count;

    /// <summary>The pack of the current wave.</summary>
    protected EnemyGroupData? CachedEnemyGroupData { get; private set; }

    protected static AreaData CurrentArea => LevelManager.Instance!.CurrentAreaData!;

    /// <summary>By weight; null for an empty list.</summary>
    public static Template? SelectEnemy(List<EnemySpawnData> spawnDatas) => EnemySpawner.Pick(spawnDatas);

    /// <summary>Places one foe of a pack in a ring around a point. The caller initializes it.</summary>
    public static Enemy? SpawnEnemy(List<EnemySpawnData> spawnDatas, Vector3 point, float minRadius, float maxRadius) =>
        EnemySpawner.PlaceInRing(spawnDatas, point, minRadius, maxRadius);

    protected override void OnStarted() => Start(StartOnceReady());

    protected override void OnTeardown() => ReturnMarkers(delay: 0f);

    protected virtual void QuestStart() => QuestInProgress = true;
    protected virtual void QuestFail() { }
    protected virtual void QuestComplete() { }
    protected virtual int GetLevel() => 0;
    protected virtual int GetMaxBioMass() => CachedEnemyGroupData!.MaxBioMass;

    /// <summary>Runs for every foe of a wave, after it is initialized.</summary>
    protected virtual void SetEnemyInitState(Enemy enemy) { }

    /// <summary>Warns, then spawns. Only number and places are planned: the kinds are drawn anew.</summary>
    protected IEnumerator<Wait> SpawnWave(EnemyGroupData group)
    {
        CachedEnemyGroupData = group;
        var spawnDatas = EnemyGroupData.GetSpawnDatas(group.EnemyGroup);
        PlanWave(group, spawnDatas);
        if (_enemySpawnPoints.Count == 0)
            yield break;

        Audio.Play("places/Warning");
        yield return Wait.Seconds(WarningSeconds);
        ReturnMarkers(delay: 1f);
        foreach (var point in _enemySpawnPoints)
        {
            var enemy = SpawnEnemy(spawnDatas, point, 0f, 0f)!;
            if (EnemySpawnPFX is not null)
                PoolingSystem.PlayEffect(EnemySpawnPFX, point, seconds: 0.5f);
            SpawnedEnemies.Add(enemy);
            enemy.InitializeOrStandIdle(GetLevel());
            enemy.SetToAlert(invokeOthers: false);
            SetEnemyInitState(enemy);
        }
    }

    /// <summary>The mode is made some frames before its ground and its hero.</summary>
    private IEnumerator<Wait> StartOnceReady()
    {
        while (LevelManager.Instance is not { IsReady: true })
            yield return Wait.Frame;
        QuestStart();
    }

    private void PlanWave(EnemyGroupData group, List<EnemySpawnData> spawnDatas)
    {
        _enemySpawnPoints.Clear();
        var currentBioMass = 0f;
        while (currentBioMass <= GetMaxBioMass() && SelectEnemy(spawnDatas) is { } template)
        {
            var bioMass = template.Sample.Get<Enemy>().CharacterData!.BioMass;
            if (bioMass <= 0)
            {
                EnemySpawner.ReportNoBioMass(group, this);
                return;
            }

            currentBioMass += bioMass;
            var point = EnemySpawner.OnGround(template, EnemySpawner.InRing(Vector3.Zero, InnerRadius, OuterRadius));
            _enemySpawnPoints.Add(point);
            if (SpawnMarker is null)
                continue;
            _markers.Add(PoolingSystem.Instance.GetObjectFromPool(SpawnMarker, childOfPoolingSystem: true));
            _markers[^1].Transform.Position = point;
        }
    }

    private void ReturnMarkers(float delay)
    {
        foreach (var marker in _markers.Where(marker => marker.ActiveInHierarchy))
            PoolingSystem.Instance.ReturnObjectToPool(marker, delay, childOfPoolingSystem: true);
        _markers.Clear();
    }

    /// <summary>Violet, since red on the ground means a blow.</summary>
    [Template("SpawnMarker")]
    private static void BuildMarker(SceneObject root)
    {
        root.Add(new GroundMark { Form = MarkForm.Spot, Radius = 1f, Color = Color.Hex(0x6B3FC4, 170) });
        Template.Named("SpawnWarningFX").Instantiate(root);
    }
}
