/*
 * Runs the choice after the hero's fall while the game is paused. Init picks one of two pages: an
 * offer with a countdown, or the way back to the waystone. The offer leads to a rewarded show,
 * whose callbacks either raise the hero on the spot or resume the countdown; declining, or letting
 * the time run out, leads to the second page. The view ends through TryReviveInPlace or Respawn,
 * and its teardown lifts the pause. Since the game stands still, all timing here uses unscaled
 * time.
 */
using Velmoor.Engine.Input;
using Velmoor.Engine.Sound;
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;
using Velmoor.Game.Heroes;
using Velmoor.Game.Levels.BossRooms;
using Velmoor.Game.Levels.Modes;
using Velmoor.Game.Missions;
using Velmoor.Game.Shop.Shows;
using Velmoor.Game.Startup;
using Velmoor.Game.Startup.Records;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;
using Velmoor.Services.Reports;

namespace Velmoor.Game.Levels.Views;

/// <summary>The hero has fallen: up again on the spot for a show, once a day, or back to the last waystone.</summary>
public sealed class GameOverView : PopUpView, IUIBackNavigationGuard
{
    private const int RewardedReviveHealthPercent = 100;
    /// <summary>
    /// Deaths 1 to 3 trigger the dialogues "PlayerRespawn:1" to "PlayerRespawn:3"; a fourth
    /// triggers none.
    /// </summary>
    private const int MaxTrackedTutorialDeaths = 3;
    private const float DeclineAfterSeconds = 3f;

    /// <summary>
    /// Kept so that it can be stopped before a show, a decline or a new start.
    /// </summary>
    private Routine? _countdown;
    /// <summary>
    /// Seconds left on the offer. Only Init fills it up, so a failed show can't win the player more
    /// time.
    /// </summary>
    private float _timeRemaing;
    /// <summary>
    /// True from the start of a show until its callback. It blocks a second show and a decline in
    /// between, also by key, which a disabled button alone wouldn't.
    /// </summary>
    private bool _isShowingReviveAd;
    /// <summary>
    /// The UTC day on which the show began, compared with the day on which it ends.
    /// </summary>
    private int _dayOfRevival = PlayerSaveData.GetCurrentUtcDateKey();
    private float _keysRested; // so long they have been up since it came

    /// <summary>Tells how often the player has died, this time included. A revival is no death.</summary>
    [field: ThreadStatic]
    public static event Action<int>? OnGameOverViewRespawnButtonPressed;

    public required Label Title { get; init; }

    /// <summary>Explains a fall in full health: the boss's clock has run out.</summary>
    public required Label TooSlowNote { get; init; }

    /// <summary>What getting up on the spot brings.</summary>
    public required Label Offer { get; init; }

    public required SceneObject ReviveView { get; init; }
    public required SceneObject RespawnView { get; init; }
    public required Button AdButton { get; init; }
    public required Button DeclineReviveButton { get; init; }
    public required Image RingFill { get; init; }
    public required Label CountdownText { get; init; }
    public float TimerMaxTime { get; set; } = 10f;

    /// <summary>
    /// Without save data the revival counts as available.
    /// </summary>
    public static bool CanReviveToday => PlayerSaveData.GetPlayerSaveData()?.CanUseDailyAdRevive() ?? true;

    protected override void OnLateFrameUpdate()
    {
        // Must run in each frame, pressed or not, because it also measures how long the keys have
        // been up.
        var isConfirmed = TakeConfirmKey();
        if (isConfirmed && RespawnView.Active)
            Respawn();
        else if (isConfirmed)
            OnAdButtonClick();
        else if (Controls.WasReleased(Key.Escape) && DeclineReviveButton.ActiveAndEnabled)
            OnDeclineReviveButtonClick();
    }

    /// <summary>
    /// Tied to the teardown and not to a button, so that the pause ends whichever way the view
    /// goes.
    /// </summary>
    protected override void OnTeardown() => GameManager.Instance?.SetGamePauseState(false);

    /// <summary>Closing it would leave a game without a hero.</summary>
    public bool CanCloseWithBackNavigation() => false;

    /// <summary>
    /// To be called once after the view opens, with TimerMaxTime set before, as the countdown is
    /// filled from it here.
    /// </summary>
    public void Init(bool canRevive)
    {
        GameManager.Instance?.SetGamePauseState(true);
        PartyManager.Instance?.LeaderHeroPlayer?.StopMovement();
        if (LevelManager.Instance is { CurrentAreaData: { } area } level)
            level.EndSession(ProgressionStatus.Fail, $"Act_{level.CurrentAct}", area.Key);
        Audio.Play("moments/Defeat");
        TooSlowNote.Object.Active = false;
        // Only a boss fight still undecided changes the texts. The note then depends on the clock
        // standing at exactly 0; with time left, it was an ordinary fall.
        if (Scene.Find<GameMode_TimedBoss>() is { IsQuestResolved: false } fight)
        {
            LocalizedText.Write(Offer, "GameOver/ReviveBeforeBoss");
            TooSlowNote.Object.Active = fight.TimeRemaining == 0f;
        }

        if (TooSlowNote.Object.Active)
        {
            LocalizedText.Write(Title, "GameOver/TimeUp");
            LocalizedText.Write(TooSlowNote, TooSlowAdvice.FindTerm());
        }

        _timeRemaing = TimerMaxTime;
        if (canRevive)
            ShowReviveView();
        else
            ShowRespawnView();
    }

    public void OnAdWatched()
    {
        if (!this.Exists())
            return; // the hero stands again already, and the day's revival is still to be had

        _isShowingReviveAd = false;
        // Without a leader to revive, the player goes back to the waystone, and the day's revival
        // isn't used up.
        if (!TryReviveInPlace())
            Respawn();
        else if (_dayOfRevival == PlayerSaveData.GetCurrentUtcDateKey()) // else midnight has passed, and it was yesterday's
            PlayerSaveData.GetPlayerSaveData()?.MarkDailyAdReviveUsed();
    }

    /// <summary>The countdown goes on with the time that was left.</summary>
    public void OnAdFailed()
    {
        if (!ActiveAndEnabled) // the game is being closed during the show
            return;

        // Cleared before the offer returns, or the player could neither start another show nor
        // decline.
        _isShowingReviveAd = false;
        ShowReviveView();
        HintViewManager.PlayMessage("AdFail");
    }

    /// <summary>A key still held or hammered from a dialogue before, or from one that lies over the offer, takes nothing here.</summary>
    private bool TakeConfirmKey()
    {
        const float leastRest = 0.3f;
        // The offer counts only while its button can be touched, so a dialogue lying over it keeps
        // the key from starting a show.
        var isOnTop = RespawnView.Active || (ReviveView.Active && Taps.IsTouchable(AdButton.Object));
        var isDown = Controls.WasConfirmPressed || Controls.IsConfirmHeld;
        // Read before the next line resets the counter, since the press itself counts as down.
        // After 0.4 seconds of rest a press is taken and the counter falls to 0; a second press
        // 0.1 seconds later does nothing.
        var hasRested = _keysRested >= leastRest;
        _keysRested = isOnTop && !isDown ? _keysRested + Time.UnscaledDelta : 0f;
        return Controls.WasConfirmPressed && isOnTop && hasRested;
    }

    private void ShowReviveView()
    {
        ReviveView.Active = true;
        RespawnView.Active = false;
        AdButton.Interactable = true;
        // Two countdowns at once would both take from the same remaining time.
        _countdown?.Stop();
        _countdown = Start(ReviveCountdownRealtime());
    }

    private void ShowRespawnView()
    {
        ReviveView.Active = false;
        RespawnView.Active = true;
        // A press meant for the offer may come just as the page changes; the new page asks for its
        // own rest first.
        _keysRested = 0f;
        if (LevelManager.Instance?.CurrentAreaData is { } area)
            BossRoomTelemetry.TrackGameOver(area.Key, area.BossKey);
    }

    private IEnumerator<Wait> ReviveCountdownRealtime()
    {
        // Counted from the time left at this start: with 10 seconds the button comes at 7, and
        // with 8 left after a failed show it comes at 5. Once visible, it stays.
        var declineAt = _timeRemaing - DeclineAfterSeconds;
        // The clock stands still while the player is away, so the offer can't run out unseen.
        for (; _timeRemaing > 0f; _timeRemaing -= Controls.IsPlayerAway ? 0f : Time.UnscaledDelta)
        {
            UpdateRingFill();
            if (_timeRemaing <= declineAt && !DeclineReviveButton.Object.Active)
                FadeInDeclineButton();
            yield return Wait.Frame;
        }

        ShowRespawnView();
    }

    private void UpdateRingFill()
    {
        RingFill.Fill = RingFill.Fill with { Amount = _timeRemaing / TimerMaxTime };
        // Rounded up, so 9.2 shows as 10, and the last second reads 1 and not 0.
        CountdownText.Text = $"{MathF.Ceiling(_timeRemaing)}";
    }

    private void FadeInDeclineButton()
    {
        DeclineReviveButton.Object.Active = true;
        var group = DeclineReviveButton.Get<CanvasGroup>();
        Tween.Value(0f, 1f, 0.25f, alpha => group.Alpha = alpha).Unscaled().On(group);
    }

    private void OnAdButtonClick()
    {
        if (_isShowingReviveAd)
            return;

        _countdown?.Stop();
        // Asked again at the tap, because Init only knew what its caller passed in.
        if (!CanReviveToday)
        {
            ShowRespawnView();
            return;
        }

        // Set before Show, so that a callback that came at once would find the state complete and
        // its own changes wouldn't be overwritten.
        _isShowingReviveAd = true;
        _dayOfRevival = PlayerSaveData.GetCurrentUtcDateKey();
        AdButton.Interactable = false;
        RewardVideoManager.Show("GameOverView_Revive", OnAdWatched, OnAdFailed);
    }

    private void OnDeclineReviveButtonClick()
    {
        if (_isShowingReviveAd)
            return;

        _countdown?.Stop();
        ShowRespawnView();
    }

    private bool TryReviveInPlace()
    {
        // Checked before the view closes: on false it is still open, and Respawn can take over.
        if (PartyManager.Instance?.LeaderHeroPlayer is not { } hero)
            return false;

        UIController.CloseUIImmediately(Object);
        hero.Revive(RewardedReviveHealthPercent);
        if (LevelManager.Instance?.CurrentAreaData is { } area)
            BossRoomTelemetry.TrackRevived(area.Key, area.BossKey);
        return true;
    }

    /// <summary>
    /// Reached by the button, by the confirm key, and after a show when no hero could be revived.
    /// Only here is a death registered, so a revival leaves the count alone.
    /// </summary>
    internal void Respawn()
    {
        // 0 when there is no save data, which also keeps the tutorial dialogue below from playing.
        var deaths = PlayerSaveData.GetPlayerSaveData()?.RegisterDeath() ?? 0;
        OnGameOverViewRespawnButtonPressed?.Invoke(deaths);
        UIController.CloseUIImmediately(Object);
        LevelManager.Instance?.ReturnToLastWaystone();
        if (deaths is >= 1 and <= MaxTrackedTutorialDeaths)
            TutorialManager.Instance?.PlayDialogueByTriggerKey($"PlayerRespawn:{deaths}");
    }

    [Template("GameOverView")]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "GameOver/Title");
        window.Close.Object.Active = false;
        var tooSlow = window.Text("GameOver/TooSlow", "TooSlow", Letters.Centered, Palette.Banner.Body.TopLeft);

        var revive = window.Column("Revive", spacing: 24f);
        var circle = new PanelSprite(120f, Line: 24f);
        var dial = revive.Object.AddChild("Dial", new Image { Sprite = circle, Color = Palette.Hollow.Body.TopLeft }).Sized(240f, 240f);
        var ring = dial.Object.AddChild("Ring", new Image { Sprite = circle, Color = Palette.Banner.Body.TopLeft });
        ring.Fill = new Fill(1f, FillSide.Top, IsRound: true);
        var seconds = Kit.Label(dial.Object, "Seconds", "", Letters.Title with { Size = 108f });
        var offer = revive.Text("GameOver/ReviveText", style: Letters.Centered);
        var watch = revive.Button("Watch", "GameOver/Revive", Meaning.Spend, icon: "Ad");

        // The room is kept from the start, so that nothing moves when the button comes.
        var room = revive.Object.AddChild("Later", new Box()).Sized(height: 108f).Flexible(width: 1f);
        var decline = Kit.Button(room.Object, "Decline", "GameOver/Decline", Meaning.Plain).Sized(420f, 108f);
        // Transparent and inactive at first; FadeInDeclineButton switches it on and raises the
        // alpha.
        decline.Object.Add(new CanvasGroup { Alpha = 0f });
        decline.Object.Active = false;

        var respawn = window.Column("Respawn", spacing: 24f);
        respawn.Icon("HeartEmpty", 180f);
        respawn.Text("GameOver/RespawnText", style: Letters.Centered);
        var goBack = respawn.Button("GoBack", "GameOver/Respawn", Meaning.Go);
        // Both pages share the window, and Init decides which of them stays active.
        revive.Object.Active = false;

        var view = window.AsPopup(new GameOverView
        {
            Title = window.Title,
            TooSlowNote = tooSlow,
            Offer = offer,
            ReviveView = revive.Object,
            RespawnView = respawn.Object,
            AdButton = watch,
            DeclineReviveButton = decline,
            RingFill = ring,
            CountdownText = seconds,
        });
        watch.OnClick.Wire(view.OnAdButtonClick);
        decline.OnClick.Wire(view.OnDeclineReviveButtonClick);
        goBack.OnClick.Wire(view.Respawn);
    }
}
