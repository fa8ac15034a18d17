/*
 * Moves the party's leader for the automation routines: waits until area and hero are there,
 * brings him back after a fall, walks, warps and attacks. The methods return waits that the
 * calling routine must yield before it asks for the next step. Walking works by a push of the
 * stick that lasts one frame, so a routine repeats DriveHero or Attack each frame, and
 * ReleaseUnlessDriven, called late in the frame, lets go once the pushes stop.
 */
using Velmoor.Game.Actors;
using Velmoor.Game.DevTools.Autoplay;
using Velmoor.Game.Heroes;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Views;
using static Velmoor.Game.DevTools.Automation.McpGameplayDebugDriver;

namespace Velmoor.Game.DevTools.Automation;

/// <summary>The leader in the automation driver's hands. Each step gives what to wait for before the next.</summary>
internal sealed class DrivenHero
{
    public const float InteractionWaitSeconds = 0.4f;

    private const float EnemyStopDistance = 1.75f;
    private const float AttackPollInterval = 0.2f;
    private const float PopupCloseWaitSeconds = 0.35f;
    private const float SceneReadyPollInterval = 0.25f;
    private const float SceneReadyTimeout = 8f;

    private readonly Legs _legs = new();
    /// <summary>
    /// The frame of the last push, or null once the stick has been let go.
    /// </summary>
    private int? _drivenInFrame;

    /// <summary>Another one after each change of area.</summary>
    public static HeroPlayer? Leader => PartyManager.Instance?.LeaderHeroPlayer;

    /// <summary>
    /// Without a leader everything is infinitely far, so tests for "near" fail and Attack below
    /// takes its walking branch.
    /// </summary>
    public static float DistanceTo(Vector3 place) =>
        Leader is { } hero ? Vector3.Distance(hero.Transform.Position, place) : float.PositiveInfinity;

    public static T? FindNearest<T>(Func<T, bool> filter) where T : Component =>
        Scene.InPlay<T>().OrderBy(thing => DistanceTo(thing.Transform.Position)).FirstOrDefault(filter);

    /// <summary>
    /// Waits in real seconds, so it goes on while the game's time stands still. After eight seconds
    /// it ends without an error, so callers can't take a leader for granted.
    /// </summary>
    public static IEnumerable<Wait> EnsureSceneReadyForMovement()
    {
        CloseBlockingMissionUi();
        yield return Wait.RealSeconds(PopupCloseWaitSeconds);
        for (var end = Time.UnscaledNow + SceneReadyTimeout; Time.UnscaledNow <= end;)
        {
            var (hasLevel, hasHero) = (LevelManager.Instance is { IsReady: true, IsAreaTransitionPending: false }, Leader is not null);
            DebugStatus = hasLevel && hasHero ? "scene ready" : $"scene ready? level={hasLevel} hero={hasHero}";
            if (hasLevel && hasHero)
                yield break;
            yield return Wait.RealSeconds(SceneReadyPollInterval);
        }
    }

    /// <summary>
    /// Does nothing for a hero who is up. With a game over view it respawns him there; otherwise a
    /// hero who is dead, inactive or missing goes back to the last waystone.
    /// </summary>
    public static IEnumerable<Wait> RecoverHeroIfNeeded()
    {
        var gameOver = Scene.Find<GameOverView>(includeInactive: true);
        if (gameOver is null && LevelManager.Instance is { IsAreaTransitionPending: true }) // he is on his way
        {
            foreach (var wait in EnsureSceneReadyForMovement())
                yield return wait;
        }

        // Tested after the wait above, since a change of area may have brought the hero back by
        // itself.
        if (gameOver is null && Leader is { IsDead: false, ActiveAndEnabled: true })
            yield break;

        DebugStatus = gameOver is null ? "recovering hero" : "respawning after game over";
        if (gameOver is null)
            LevelManager.Instance?.ReturnToLastWaystone();
        else
            gameOver.Respawn();
        yield return Wait.RealSeconds(InteractionWaitSeconds);
        foreach (var wait in EnsureSceneReadyForMovement())
            yield return wait;
    }

    public static Wait Warp(Vector3 place)
    {
        PartyManager.Instance!.WarpPartyToPosition(place);
        return Wait.RealSeconds(InteractionWaitSeconds);
    }

    /// <summary>The nearest foe may be a training dummy, or stand behind a hedge.</summary>
    public bool CanDefeat(Enemy foe) => foe is { IsDead: false } and not Dummy
        && Leader is { } hero && float.IsFinite(_legs.DistanceTo(hero, foe.Transform.Position, within: EnemyStopDistance));

    /// <summary>
    /// Pushes the stick for this frame only; without a leader it just lets the frame pass.
    /// </summary>
    public Wait DriveHero(Vector3 place)
    {
        _drivenInFrame = Time.Frame;
        if (Leader is { } hero)
            Legs.Steer(_legs.DirectionTo(hero, place));
        return Wait.Frame;
    }

    public Wait Attack(Enemy enemy)
    {
        // With no leader the distance is infinite and this returns, so Leader is not null in the
        // lines after it.
        if (DistanceTo(enemy.Transform.Position) > EnemyStopDistance)
            return DriveHero(enemy.Transform.Position);

        (Leader!.Target.OrNull() as Enemy)?.SetTargetRing(false);
        Leader.SetTarget(enemy);
        enemy.SetTargetRing(true);
        return Wait.RealSeconds(AttackPollInterval); // standing, he strikes by himself
    }

    /// <summary>The stick is held only from one step to the next, or the hero would run on through every wait.</summary>
    public void ReleaseUnlessDriven()
    {
        // Driven in frame 100, the stick is kept in that frame's late update and zeroed in that of
        // frame 101 if no new push came. It is zeroed once only, so that later input from
        // elsewhere isn't overwritten.
        if (_drivenInFrame is null || _drivenInFrame == Time.Frame)
            return;

        _drivenInFrame = null;
        Legs.Steer(Vector3.Zero);
    }
}
