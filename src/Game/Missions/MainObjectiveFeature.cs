using Velmoor.Game.Actors;
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Clock;
using Velmoor.Game.Levels;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Missions.Wanted;
using Velmoor.Game.Save;
using Velmoor.Game.Startup;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Missions;

/// <summary>Follows the hunt for the wanted foes, and stamps their posters. The list itself is <see cref="WantedList"/>.</summary>
public sealed class MainObjectiveFeature : Singleton
{
    private MainObjectiveView? _activeView;
    private float _pendingDefeatPopupReadyAt;

    [field: ThreadStatic]
    public static event Action? ProgressChanged;

    public required WantedButton MenuPanel { get; set; }
    public float DefeatPopupDelaySeconds { get; set; } = 1.5f;

    private static MainObjectiveFeature? Instance => Newest<MainObjectiveFeature>();
    private static GameMode? CurrentMode => LevelManager.Instance is { CurrentAreaData: not null } level ? level.CurrentGameMode : null;

    protected override void OnActivated()
    {
        Enemy.OnEnemyHit += HandleEnemyHit;
        Enemy.OnEnemyKilled += HandleEnemyKilled;
        LevelManager.OnDungeonCreated += MenuPanel.RefreshMenu;
        GameManager.OnAllSaveLoadedCompleted += MenuPanel.RefreshMenu;
        MenuPanel.RefreshMenu();
    }

    protected override void OnDeactivated()
    {
        Enemy.OnEnemyHit -= HandleEnemyHit;
        Enemy.OnEnemyKilled -= HandleEnemyKilled;
        LevelManager.OnDungeonCreated -= MenuPanel.RefreshMenu;
        GameManager.OnAllSaveLoadedCompleted -= MenuPanel.RefreshMenu;
    }

    /// <summary>One has fallen, and his poster is not stamped yet.</summary>
    public static bool HasPosterToStamp() => Instance is not null && WantedList.HasPendingPresentation;

    public static bool CanStamp() =>
        QuietMoment.IsNow && CanPresentInCurrentMode() && Time.UnscaledNow >= Instance!._pendingDefeatPopupReadyAt;

    public static void StampPosters() => Instance!.OpenView(WantedList.GetPendingPresentationObjectives());

    public static bool IsMainObjectiveMenuPanel(Transform transform) => Instance?.MenuPanel.Transform == transform;

    public static bool ShouldTrackGameMode(GameMode mode) => mode != GameMode.EndlessDungeon;

    public static bool CanTrackCurrentMode() => CurrentMode is { } mode && ShouldTrackGameMode(mode);

    /// <summary>No poster interrupts waves or a boss fight.</summary>
    public static bool CanPresentInCurrentMode() => CurrentMode == GameMode.None;

    /// <summary>Lets the player look through the posters.</summary>
    public void HandleMenuButtonClicked() => OpenView(presented: []);

    private static CharacterData? FindHunted(Enemy enemy) =>
        enemy.CharacterData is { } row && WantedList.IsWanted(row) && CanTrackCurrentMode() ? row : null;

    private void HandleEnemyHit(Enemy enemy)
    {
        if (FindHunted(enemy) is not { } foe || WantedList.GetOrCreateProgress(foe) is not { Encountered: false } progress)
            return;
        progress.Encountered = true;
        SaveHandler.Set(progress);
        NotifyProgressChanged(bounceMenuIcon: foe == WantedList.GetCurrentObjective());
    }

    private void HandleEnemyKilled(Enemy enemy)
    {
        if (FindHunted(enemy) is not { } foe || WantedList.GetOrCreateProgress(foe) is not { Defeated: false } progress)
            return;

        var wasCurrentTarget = foe == WantedList.GetCurrentObjective();
        progress.Encountered = progress.Defeated = true;
        progress.DefeatPresentationSeen = false;
        progress.DefeatedAtUnix = GameTimeUtlity.ToTimeStamp(Time.UtcNow) / 1000;
        SaveHandler.Set(progress);
        _pendingDefeatPopupReadyAt = Time.UnscaledNow + DefeatPopupDelaySeconds;
        if (CanPresentInCurrentMode())
            WantedList.ClaimReward(foe);
        NotifyProgressChanged(bounceMenuIcon: wasCurrentTarget && progress.RewardClaimed);
    }

    private void NotifyProgressChanged(bool bounceMenuIcon)
    {
        MenuPanel.RefreshMenu();
        if (bounceMenuIcon)
            MenuPanel.PlayMenuIconBounce();
        ProgressChanged?.Invoke();
    }

    /// <param name="presented">Whose posters get their stamp. With any, the view closes by itself.</param>
    private void OpenView(CharacterData[] presented)
    {
        if (_activeView is not null || UIController.PopupUI(Template.Named(MainObjectiveView.TemplateName), UILayers.Splash) is not { } popup)
            return;
        _activeView = popup.Get<MainObjectiveView>();
        Array.ForEach(presented, WantedList.ClaimReward);
        _activeView.Initialize(presented, HandleViewClosed);
    }

    private void HandleViewClosed(CharacterData[] presented)
    {
        _activeView = null;
        if (!ActiveAndEnabled) // the game is being closed: the stamp is shown again next time
            return;

        foreach (var progress in presented.Select(WantedList.GetProgress).OfType<MainObjectiveProgressSaveData>())
        {
            progress.DefeatPresentationSeen = true;
            SaveHandler.Set(progress);
        }

        NotifyProgressChanged(bounceMenuIcon: false);
    }
}
