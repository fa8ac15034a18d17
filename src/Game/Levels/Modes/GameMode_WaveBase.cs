using Velmoor.Engine.Tweens;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Levels.Modes;

/// <summary>A mode whose waves are the packs of the area, in the order of their table.</summary>
public abstract class GameMode_WaveBase : GameModeBase
{
    /// <summary>From 0.</summary>
    public int CurrentWave { get; protected set; }

    protected List<EnemyGroupData> WaveGroupDatas { get; set; } = [];

    protected override void OnTeardown()
    {
        foreach (var enemy in SpawnedEnemies)
            enemy.OnDeathEvent.Remove(OnEnemyDeath); // the pool brings them back in other areas
        base.OnTeardown();
    }

    protected override void QuestStart()
    {
        base.QuestStart();
        CurrentWave = 0;
        WaveGroupDatas = EnemyGroupData.OfArea(CurrentArea.Key);
        if (ShouldAutoStartWaveOnQuestStart())
            StartWave();
    }

    protected virtual bool ShouldAutoStartWaveOnQuestStart() => true;

    protected virtual void StartWave()
    {
        MissionText?.Text = $"{CurrentWave + 1}/{WaveGroupDatas.Count} {Translate.T("InGameBattle_Wave")}";
        MissionText?.Transform.PunchScale(new Vector3(0.3f, 0.3f, 0f), 0.4f, swings: 5);
        Start(SpawnWave(WaveGroupDatas[CurrentWave]));
    }

    /// <summary>The level of the area does not count here.</summary>
    protected override int GetLevel() => DifficultySystem.ApplyEnemyLevel(WaveGroupDatas[CurrentWave].AdditionalEnemyLevel);

    protected override void SetEnemyInitState(Enemy enemy)
    {
        enemy.OnDeathEvent.Remove(OnEnemyDeath);
        enemy.OnDeathEvent.Add(OnEnemyDeath);
    }

    /// <summary>Finds the dead by looking: a foe can be killed without a message.</summary>
    protected virtual void OnEnemyDeath(AttackMessage? message)
    {
        foreach (var enemy in SpawnedEnemies.FindAll(enemy => enemy.IsDead))
        {
            enemy.OnDeathEvent.Remove(OnEnemyDeath);
            SpawnedEnemies.Remove(enemy);
        }
    }
}
