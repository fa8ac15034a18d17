using Velmoor.Engine.Sound;
using Velmoor.Engine.Ui;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.Heroes;
using Velmoor.Game.Hud;
using Velmoor.Game.Levels.BossRooms;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Levels.Spawns;

namespace Velmoor.Game.Levels.Modes;

/// <summary>One boss against the clock. When the time runs out the hero falls; a revival winds the clock up again.</summary>
public sealed class GameMode_TimedBoss : GameModeBase
{
    private const float ExitPortalDelaySeconds = 0.5f;
    private const float SecondsToLookRound = 3f;

    private readonly ExitPortal _exit;
    private bool _isAwaitingReviveAfterTimeout;
    private Vector3 _actualBossSpawnPosition;
    private int _encounterTier;

    /// <summary>The boss has fallen in time, and the hero stands.</summary>
    [field: ThreadStatic]
    public static event Action<Boss>? OnVictory;

    public float TimeLimit { get; set; } = 60f;
    public required GameModeTimer TimeUI { get; init; }

    public float TimeRemaining { get; private set; }
    public Boss? ClonedBoss { get; private set; }

    /// <summary>The hero has only just come in, or got up.</summary>
    public bool HasJustBegun => QuestInProgress && TimeLimit - TimeRemaining < SecondsToLookRound;

    private static HeroPlayer? Leader => PartyManager.Instance?.LeaderHeroPlayer;

    public GameMode_TimedBoss() => _exit = new ExitPortal(this);

    protected override void OnActivated() => HeroPlayer.OnHeroRevived += HandleHeroRevived;

    protected override void OnFrameUpdate()
    {
        if (!QuestInProgress)
            return;

        SetTime(MathF.Max(0f, TimeRemaining - Time.Delta));
        if (TimeRemaining == 0f)
            QuestFail();
    }

    protected override void OnDeactivated() => HeroPlayer.OnHeroRevived -= HandleHeroRevived;

    protected override void OnTeardown()
    {
        ClonedBoss?.OnDeathEvent.Remove(HandleBossDeathStarted);
        _exit.Dispose();
        base.OnTeardown();
    }

    protected override void QuestStart()
    {
        base.QuestStart();
        SetTime(TimeLimit);
        _encounterTier = DifficultySystem.CurrentTier;
        _exit.BeginLoadingExitPortal();
        Log.Info("QUEST START");
        if (!string.IsNullOrWhiteSpace(CurrentArea.BossKey))
            SpawnBoss(CurrentArea.BossKey);
    }

    protected override void QuestFail()
    {
        _isAwaitingReviveAfterTimeout = true;
        QuestInProgress = false;
        Leader?.KillGameActor(message: null);
    }

    /// <summary>A hero who was killed by the clock is not marked dead, only switched off.</summary>
    protected override void QuestComplete()
    {
        if (!QuestInProgress || ClonedBoss is not { IsDead: true } || Leader is not { ActiveAndEnabled: true, IsDead: false })
            return;

        BossRoomCooldown.RecordVictory(CurrentArea, _encounterTier);
        IsQuestResolved = true;
        QuestInProgress = false;
        TimeRemaining = 0f;
        ClonedBoss.OnDeathEvent.Remove(HandleBossDeathStarted);
        TimeUI.Object.Active = false;
        Audio.Play("moments/Victory");
        Start(SpawnExitPortal());
        OnVictory?.Invoke(ClonedBoss);
    }

    private void SpawnBoss(string key)
    {
        Log.Info("SPAWN BOSS");
        ClonedBoss = EnemySpawnPoint.DynamicSpawnEnemy(key, DifficultySystem.ApplyEnemyLevel(CurrentArea.AreaLevel), Vector3.Zero) as Boss;
        if (ClonedBoss is null)
        {
            Log.Error($"[GameMode_TimedBoss] Boss '{key}' could not be spawned.");
            return;
        }

        _actualBossSpawnPosition = ClonedBoss.Transform.Position;
        Audio.Play("moments/Boss");
        ClonedBoss.SetToAlert(invokeOthers: true);
        ClonedBoss.OnDeathEvent.Add(HandleBossDeathStarted);
    }

    private void HandleBossDeathStarted(AttackMessage? message) => QuestComplete();

    /// <summary>The boss stays as it is. One that fell while the hero lay there, by poison or an arrow on its way, is beaten now.</summary>
    private void HandleHeroRevived()
    {
        if (!QuestInProgress && !_isAwaitingReviveAfterTimeout)
            return;

        _isAwaitingReviveAfterTimeout = false;
        QuestInProgress = true;
        SetTime(TimeLimit);
        QuestComplete();
    }

    private void SetTime(float seconds)
    {
        TimeRemaining = seconds;
        TimeUI.UpdateTimeUI(seconds, TimeLimit);
    }

    private IEnumerator<Wait> SpawnExitPortal()
    {
        yield return Wait.Seconds(ExitPortalDelaySeconds);
        var key = CurrentArea.NextAreaKey;
        var next = AreaData.Find(key);
        if (next is null && !string.IsNullOrWhiteSpace(key))
            Log.Warning($"[GameMode_TimedBoss] Next area '{key}' was not found. Returning to last waystone instead.");
        yield return Wait.For(_exit.Open(_actualBossSpawnPosition, next, challengesBoss: false));
    }

    [Template("GameMode_TimedBoss")]
    private static void Build(SceneObject root)
    {
        HudLayout.BossClock.Put(root.Add(new Box()).Sized(600f, 78f));
        root.Add(new GameMode_TimedBoss { TimeLimit = 150f, TimeUI = GameModeTimer.Add(root) });
    }
}
