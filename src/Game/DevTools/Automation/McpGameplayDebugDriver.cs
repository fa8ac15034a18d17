/*
 * Offers entry points that start, replace or stop one routine, which then plays on over many
 * frames. TryStart checks that the game runs, that automation is allowed and that there is a
 * leader, then hands the routine to a driver object that outlives scene loads. While the routine
 * runs, the frame update clears away panels that would hold the game, and the late update lets go
 * of the stick when no step pushed it. Instance, status and permission are thread-static, so all
 * calls belong on the game's thread.
 */
using Velmoor.Game.Actors;
using Velmoor.Game.DevTools.Autoplay;
using Velmoor.Game.DevTools.Autoplay.Screens;
using Velmoor.Game.Heroes.Views.Upgrades;
using Velmoor.Game.Items;
using Velmoor.Game.Items.RewardViews;
using Velmoor.Game.Levels.Props.Gates;
using Velmoor.Game.Missions.Tutorial.Dialogue;
using Velmoor.Game.Save;
using Velmoor.Game.Startup.Announcements;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Steering;

namespace Velmoor.Game.DevTools.Automation;

/// <summary>
/// Lets an outside tool play the game, with gifts of gold and warps. Each entry point answers at once; the work goes on as a
/// routine, and tells of itself in <see cref="DebugStatus"/>.
/// </summary>
public sealed class McpGameplayDebugDriver : Component
{
    private const string DriverObjectName = "[MCP Gameplay Debug Driver]";
    /// <summary>
    /// Real seconds that one walk to a foe or gate may take, counted after the wait for the scene.
    /// </summary>
    private const float MaxActionDuration = 20f;

    [ThreadStatic] private static McpGameplayDebugDriver? _instance;
    [ThreadStatic] private static string? _status;

    private readonly DrivenHero _hero = new();
    private readonly Hands _hands = new(secondsToStudy: 0f);
    /// <summary>
    /// The answer under way. It begins as completed, so that the first held frame can start one.
    /// </summary>
    private Task _answer = Task.CompletedTask;
    private Routine? _activeRoutine;

    /// <summary>Only <c>./play --automation</c> sets it. Without it nothing here acts.</summary>
    [field: ThreadStatic]
    public static bool IsAllowed { get; set; }

    public static string DebugStatus { get => _status ?? "idle"; internal set => _status = value; }

    /// <summary>Dialogues, rewards, offers and lessons hold the game until somebody taps them, and a tool can't.</summary>
    protected override void OnFrameUpdate()
    {
        // Without a routine the panels are left alone, for whoever is playing by hand.
        if (_activeRoutine is not { IsRunning: true })
            return;

        Glance.See<TutorialPanel>()?.Close();
        Glance.See<GetItemView>()?.NextButton.Click();
        // Zero delta means that something holds the game. Only one answer runs at a time, and the
        // upgrade view is spared because an upgrade mission works in it and closes it itself.
        if (Time.Delta == 0f && _answer.IsCompleted && Glance.See<UpgradeView>() is null)
            _answer = AnswerAsync();
    }

    /// <summary>
    /// Runs without a routine too, so the last push of one that was stopped or ran out is let go as
    /// well.
    /// </summary>
    protected override void OnLateFrameUpdate() => _hero.ReleaseUnlessDriven();

    /// <summary>
    /// Makes a new driver only when there is none in existence. It survives scene loads because
    /// missions change the area under a running routine.
    /// </summary>
    public static McpGameplayDebugDriver EnsureInstance() =>
        _instance = _instance.OrNull() ?? new SceneObject(DriverObjectName) { SurvivesSceneLoads = true }.Add<McpGameplayDebugDriver>();

    public static bool TryMoveHeroToNearestEnemy(out string message) => TryStart(
        driver => driver.PrepareAndMoveToEnemyRoutine(),
        "closing announcement if needed, then dragging hero toward the nearest enemy.", out message);

    public static bool TryMoveHeroToNearestGate(out string message) => TryStart(
        driver => driver.PrepareAndMoveToGateRoutine(),
        "closing announcement if needed, then dragging hero toward the nearest gate.", out message);

    /// <summary>
    /// True says that the routine was started, not that missions were done. A count of zero or less
    /// is refused later, by the routine itself, with a warning.
    /// </summary>
    public static bool TryRunMainMissionsOrganically(int missionCount, out string message)
    {
        var started = $"started organic automation for the next {missionCount} main missions.";
        if (!TryStart(driver => new MissionBatch(driver._hero).RunMainMissionsRoutine(missionCount), started, out message))
            return false;

        DebugStatus = $"start batch count={missionCount}";
        return true;
    }

    public static void StopActiveRoutine()
    {
        // Asks the field and not EnsureInstance, so that stopping doesn't create a driver.
        if (!_instance.Exists())
            return;

        _instance._activeRoutine?.Stop();
        DebugStatus = "stopped";
    }

    public static void EnsureGoldReserve(long targetAmount)
    {
        if (!IsAllowed || !SaveHandler.IsInitialized)
            return;

        // Adds the difference: with 1,200 held and 5,000 asked for, 3,800.
        Wallet.Add(CurrencyType.Gold, targetAmount - Wallet.Amount(CurrencyType.Gold));
    }

    public static void CloseBlockingMissionUi()
    {
        CloseUiIfVisible<AnnouncementView>();
        CloseUiIfVisible<UpgradeView>();
    }

    internal static void Warn(string text) => Log.Warning($"McpGameplayDebugDriver: {text}");

    private async Task AnswerAsync()
    {
        // Closing the screen is the fallback, for when there was no interruption to answer.
        if (!await _hands.AnswerInterruptionAsync())
            await _hands.CloseScreenAsync();
    }

    /// <summary>
    /// Looks among inactive objects too, so a view that is present but hidden is closed as well.
    /// </summary>
    private static void CloseUiIfVisible<T>() where T : Component
    {
        if (Scene.Find<T>(includeInactive: true) is { } view)
            UIController.TryCloseUIImmediately(view.Object, UICleanupPolicy.Light);
    }

    /// <summary>
    /// Takes a function and not a finished routine, because the routine has to use the driver's own
    /// DrivenHero; that is the one whose stick the late update lets go.
    /// </summary>
    private static bool TryStart(Func<McpGameplayDebugDriver, IEnumerator<Wait>> routine, string started, out string message)
    {
        if (!TryGetHero(out message))
            return false;

        message = $"McpGameplayDebugDriver: {started}";
        var driver = EnsureInstance();
        // Two routines would push the same stick, so the old one stops before the new one starts.
        driver._activeRoutine?.Stop();
        driver._activeRoutine = driver.Start(routine(driver));
        return true;
    }

    private static bool TryGetHero(out string message)
    {
        // The first reason that holds is the one told.
        var refusal = !GameHost.IsRunning ? "enter Play Mode before using drag automation."
            : !IsAllowed ? "start the game with --automation before using drag automation."
            : DrivenHero.Leader is null ? "PartyManager.instance.LeaderHeroPlayer is null."
            : null;
        message = refusal is null ? "" : $"McpGameplayDebugDriver: {refusal}";
        if (refusal is not null)
            return false;

        // Only on success does the leader get the controls; without this the pushes might go to
        // another object or to none.
        InputManager.Instance?.SetIControllable(DrivenHero.Leader!.Object);
        InputManager.Instance?.SetControlReady(true);
        return true;
    }

    private IEnumerator<Wait> PrepareAndMoveToEnemyRoutine()
    {
        foreach (var wait in DrivenHero.EnsureSceneReadyForMovement())
            yield return wait;
        // Chosen once, among foes not dead, training dummies included. The routine ends with this
        // foe and doesn't look for another.
        if (DrivenHero.FindNearest<Enemy>(static enemy => !enemy.IsDead) is not { } enemy)
        {
            Warn("no active enemy was found after closing popups and waiting for the scene.");
            yield break;
        }

        var end = Time.UnscaledNow + MaxActionDuration;
        while (enemy is { ActiveAndEnabled: true, IsDead: false } && Time.UnscaledNow <= end)
            yield return _hero.Attack(enemy);
    }

    private IEnumerator<Wait> PrepareAndMoveToGateRoutine()
    {
        foreach (var wait in DrivenHero.EnsureSceneReadyForMovement())
            yield return wait;
        if (DrivenHero.FindNearest<MapProp_Gate>(static _ => true) is not { } gate)
        {
            Warn("no active gate was found after closing popups and waiting for the scene.");
            yield break;
        }

        // There is no test for arrival: the hero keeps pressing toward the gate until it is no
        // longer active or the time is up.
        for (var end = Time.UnscaledNow + MaxActionDuration; gate.ActiveAndEnabled && Time.UnscaledNow <= end;)
            yield return _hero.DriveHero(gate.Transform.Position);
    }
}
