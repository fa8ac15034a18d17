using Velmoor.Game.Actors;
using Velmoor.Game.Data.Columns;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Startup.Rating;

namespace Velmoor.Game.Levels;

/// <summary>Asks for a rating at two good moments, the first boss and the first new land.</summary>
public sealed class RatingPrompts : Singleton
{
    private const string FirstBossRatingKey = "FirstBossDefeated";
    [KeyOf(typeof(AreaData))] private const string NorthernForestAreaKey = "NorthernForest";

    private float? _askAboutBossAt; // in real time
    private float? _askAboutForestAt;

    public float RatingEnterAreaDelaySeconds { get; set; } = 0.75f;
    public float RatingBossDefeatDelaySeconds { get; set; } = 0.3f;

    private LevelManager Level => Get<LevelManager>();

    private string? Situation =>
        Time.RealNow >= _askAboutBossAt ? FirstBossRatingKey : Time.RealNow >= _askAboutForestAt ? NorthernForestAreaKey : null;

    public static bool ShouldPromptAfterBossDefeat(bool isBossActor, EnemyType enemyType, GameMode gameMode, bool ratingAlreadyShown) =>
        (isBossActor || enemyType == EnemyType.Boss) && gameMode != GameMode.EndlessDungeon && !ratingAlreadyShown;

    public static bool ShouldPromptOnNorthernForestEntry(string? areaKey, bool ratingAlreadyShown) =>
        !ratingAlreadyShown && areaKey == NorthernForestAreaKey;

    public static bool IsDue() => Newest<RatingPrompts>() is { Situation: not null };

    public static void Ask()
    {
        var prompts = Newest<RatingPrompts>()!;
        var situation = prompts.Situation!;
        (situation == FirstBossRatingKey ? ref prompts._askAboutBossAt : ref prompts._askAboutForestAt) = null;
        RatingView.OpenIfDue(situation);
    }

    protected override void OnActivated()
    {
        Enemy.OnEnemyKilled += AskAfterBoss;
        LevelManager.OnDungeonCreated += AskAfterEntry;
    }

    protected override void OnDeactivated()
    {
        Enemy.OnEnemyKilled -= AskAfterBoss;
        LevelManager.OnDungeonCreated -= AskAfterEntry;
    }

    private void AskAfterBoss(Enemy enemy)
    {
        if (Level.CurrentAreaData is not null
            && ShouldPromptAfterBossDefeat(enemy is Boss, enemy.CharacterData!.IsBoss, Level.CurrentGameMode, ratingAlreadyShown: false)
            && !RatingView.HasAnswered(FirstBossRatingKey))
        {
            _askAboutBossAt ??= Time.RealNow + RatingBossDefeatDelaySeconds;
        }
    }

    /// <summary>Whoever has left the forest meanwhile is asked when he comes back.</summary>
    private void AskAfterEntry()
    {
        var isDue = ShouldPromptOnNorthernForestEntry(Level.CurrentAreaData?.Key, RatingView.HasAnswered(NorthernForestAreaKey));
        _askAboutForestAt = isDue ? Time.RealNow + RatingEnterAreaDelaySeconds : null;
    }
}
