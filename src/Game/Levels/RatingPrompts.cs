using Velmoor.Game.Actors;
using Velmoor.Game.Data.Columns;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Missions;
using Velmoor.Game.Shop.Offers.Rounds;
using Velmoor.Game.Startup.Rating;

namespace Velmoor.Game.Levels;

/// <summary>Asks for a rating at two good moments, the first boss and the first new land, once the screen is free.</summary>
public sealed class RatingPrompts : Component
{
    private const string FirstBossRatingKey = "FirstBossDefeated";
    [KeyOf(typeof(AreaData))] private const string NorthernForestAreaKey = "NorthernForest";

    private Routine? _afterBoss;
    private Routine? _afterEntry;

    public float RatingEnterAreaDelaySeconds { get; set; } = 0.75f;
    public float RatingBossDefeatDelaySeconds { get; set; } = 0.3f;

    private LevelManager Level => Get<LevelManager>();

    private bool IsInNorthernForest => Level is { IsReady: true, CurrentAreaData.Key: NorthernForestAreaKey };

    private static bool IsPlayerBusy =>
        !QuietMoment.IsNow || PopUPMenuUI_IAPDailyReward.IsPendingOrOpen || MainObjectiveFeature.HasPendingOrActivePresentation();

    public static bool ShouldPromptAfterBossDefeat(bool isBossActor, EnemyType enemyType, GameMode gameMode, bool ratingAlreadyShown) =>
        (isBossActor || enemyType == EnemyType.Boss) && gameMode != GameMode.EndlessDungeon && !ratingAlreadyShown;

    public static bool ShouldPromptOnNorthernForestEntry(string? areaKey, bool ratingAlreadyShown) =>
        !ratingAlreadyShown && areaKey == NorthernForestAreaKey;

    /// <summary>A wanted poster comes first.</summary>
    public static void ShowRatingView(string situationKey)
    {
        if (!MainObjectiveFeature.TryDeferUntilPresentationComplete(() => ShowRatingView(situationKey)))
            RatingView.OpenIfDue(situationKey);
    }

    protected override void OnActivated()
    {
        Enemy.OnEnemyKilled += ScheduleAfterBoss;
        LevelManager.OnDungeonCreated += ScheduleAfterEntry;
    }

    protected override void OnDeactivated()
    {
        Enemy.OnEnemyKilled -= ScheduleAfterBoss;
        LevelManager.OnDungeonCreated -= ScheduleAfterEntry;
    }

    private void ScheduleAfterBoss(Enemy enemy)
    {
        if (_afterBoss is not { IsRunning: true } && Level.CurrentAreaData is not null
            && ShouldPromptAfterBossDefeat(enemy is Boss, enemy.CharacterData!.IsBoss, Level.CurrentGameMode, ratingAlreadyShown: false)
            && !RatingView.HasAnswered(FirstBossRatingKey))
        {
            _afterBoss = Start(PromptAfterBoss());
        }
    }

    private void ScheduleAfterEntry()
    {
        if (_afterEntry is not { IsRunning: true }
            && ShouldPromptOnNorthernForestEntry(Level.CurrentAreaData?.Key, RatingView.HasAnswered(NorthernForestAreaKey)))
        {
            _afterEntry = Start(PromptAfterEntry());
        }
    }

    private IEnumerator<Wait> PromptAfterBoss()
    {
        yield return Wait.Until(static () => !MainObjectiveFeature.HasPendingOrActivePresentation());
        yield return Wait.RealSeconds(RatingBossDefeatDelaySeconds);
        yield return Wait.Until(() => Level.IsReady && !IsPlayerBusy);
        if (Level.CurrentGameMode != GameMode.EndlessDungeon)
            ShowRatingView(FirstBossRatingKey);
    }

    private IEnumerator<Wait> PromptAfterEntry()
    {
        yield return Wait.RealSeconds(RatingEnterAreaDelaySeconds);
        yield return Wait.Until(() => !IsInNorthernForest || !IsPlayerBusy);
        if (IsInNorthernForest && !Level.IsAreaTransitionPending)
            ShowRatingView(NorthernForestAreaKey);
    }
}
