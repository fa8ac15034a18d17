using Velmoor.Engine.Sound;
using Velmoor.Engine.Ui;
using Velmoor.Game.Attacks;
using Velmoor.Game.Hud;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Levels.Modes;

/// <summary>Wave after wave; behind the last a portal opens in the middle.</summary>
public sealed class GameMode_ClearWaves : GameMode_WaveBase
{
    private readonly ExitPortal _exit;

    public GameMode_ClearWaves() => _exit = new ExitPortal(this);

    protected override void OnTeardown()
    {
        _exit.Dispose();
        base.OnTeardown();
    }

    protected override void QuestStart()
    {
        _exit.BeginLoadingExitPortal();
        base.QuestStart();
    }

    protected override void StartWave()
    {
        if (WaveGroupDatas.Count == 0)
            Log.Error($"[GameMode_ClearWaves] Area '{CurrentArea.Key}' has no enemy group. The exit opens at once.");
        if (CurrentWave < WaveGroupDatas.Count)
            base.StartWave();
        else
            QuestComplete();
    }

    protected override void OnEnemyDeath(AttackMessage? message)
    {
        base.OnEnemyDeath(message);
        if (SpawnedEnemies.Count > 0 || !QuestInProgress)
            return;

        var cleared = WaveGroupDatas[CurrentWave++];
        TutorialWaveTelemetry.TrackCompletedTutorialWave(CurrentArea.Key, CurrentWave);
        OrcStrongholdWaveTelemetry.TrackClearedOrcStrongholdWave(CurrentArea.Key, cleared.Key, CurrentWave);
        StartWave();
    }

    protected override void QuestComplete()
    {
        IsQuestResolved = true;
        QuestInProgress = false;
        MissionText?.Text = Translate.T("Levels/WavesCleared");
        Audio.Play("moments/Victory");
        var next = AreaData.Find(CurrentArea.NextAreaKey);
        Start(_exit.Open(Vector3.Zero, next, challengesBoss: next?.GetGameMode() == GameMode.TimedBoss));
    }

    [Template("GameMode_ClearWaves")]
    private static void Build(SceneObject root)
    {
        HudLayout.Waves.Put(root.Add(new Panel { Look = Palette.Chip, CatchesPointer = false }).Sized(330f, 78f));
        var wave = Kit.Label(root, "Wave", "", Letters.Caption with { Wrap = false }, Palette.Cream, outline: 3f);
        root.Add(new GameMode_ClearWaves { MissionText = wave });
    }
}
