using Velmoor.Engine.Drawing.Shapes;
using Velmoor.Engine.Sound;
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;
using Velmoor.Game.EndlessDungeon.Records;
using Velmoor.Game.EndlessDungeon.Runs;
using Velmoor.Game.Heroes;
using Velmoor.Game.Levels;
using Velmoor.Game.Startup.Records;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Motion;
using Velmoor.Game.Ui.Widgets;
using Velmoor.Services.Reports;

namespace Velmoor.Game.EndlessDungeon.Views;

/// <summary>The end of a run: how deep it went, whether that is a record, and the way out of the dungeon.</summary>
public sealed class EndlessDungeonRecordView : PopUpView, IUIBackNavigationGuard
{
    private const string TemplateName = nameof(EndlessDungeonRecordView);
    private const float CountSeconds = 0.6f;
    private const float PatienceSeconds = 8f;

    public enum ViewMode
    {
        Defeat,

        /// <summary>The player has chosen to leave.</summary>
        Settle,
    }

    public required Label TitleText { get; init; }
    public required Image Picture { get; init; }
    public required Label StageText { get; init; }
    public required SceneObject NewRecordPanel { get; init; }
    public required Label RankText { get; init; }
    public required SceneObject ChestText { get; init; }
    public required KitButton BackButton { get; init; }

    public static void Show(ViewMode mode)
    {
        // The hero may have fallen just as it asked, and there is nothing left to leave
        UIController.CloseUIImmediately(UIController.GetShowingUI(EndlessDungeonLeaveGameModeConfirmView.TemplateName));
        if (!UIController.IsShowing(TemplateName))
            UIController.PopupOverAll(Template.Named(TemplateName), UILayers.Screens, fadeOtherUIs: true)?.Get<EndlessDungeonRecordView>().Init(mode);
    }

    /// <summary>Closing it would leave the player in a run that is over.</summary>
    public bool CanCloseWithBackNavigation() => false;

    private static void RegisterDefeat()
    {
        EndlessDungeonFeature.HandleGameOver();
        PlayerSaveData.GetPlayerSaveData()?.RegisterDeath();
        PartyManager.Instance?.LeaderHeroPlayer?.StopMovement();
        if (LevelManager.Instance is { CurrentAreaData: { } area } level)
            level.EndSession(ProgressionStatus.Fail, $"Act_{level.CurrentAct}", area.Key);
    }

    private static async Task<string> DescribeRankAsync(bool hasOutlastedSeason)
    {
        var own = await EndlessDungeonFeature.Leaderboard.GetCurrentPlayerEntryAsync();
        return UnsentRuns.Load().Count > 0 ? Translate.T("Leaderboard/Record_Offline")
            : hasOutlastedSeason ? Translate.T("Leaderboard/Record_LastSeason")
            : own is not null ? Translate.T("Leaderboard/Record_Rank", own.Rank, own.ClearedRunLevel)
            : Translate.T("Leaderboard/Record_Offline");
    }

    /// <summary>A run that the player ends is sent only on the way out, so its rank is told at home.</summary>
    private static async Task AnnounceRankAsync(bool hasOutlastedSeason)
    {
        var read = DescribeRankAsync(hasOutlastedSeason);
        var rank = await read.EndsWithin(PatienceSeconds) ? await read : Translate.T("Leaderboard/Record_Offline");
        while (LevelManager.Instance is { IsAreaTransitionPending: true })
            await Time.RealDelay(0.1f);
        HintViewManager.PlayRawMessage(rank, displayDurationSeconds: 4f, expandToFit: true);
    }

    private void Init(ViewMode mode)
    {
        var cleared = EndlessDungeonFeature.CurrentRunState.HighestDefeatedEnemyLevel;
        var isRecord = cleared > EndlessDungeonLeaderboardBracketSaveData.GetStoredBestLevel(); // before the submission raises it
        var isDefeat = mode == ViewMode.Defeat;
        LocalizedText.Write(TitleText, isDefeat ? "Leaderboard/Record_Defeat" : "Leaderboard/Record_Settle");
        Picture.Sprite = isRecord ? "Trophy" : isDefeat ? "HeartEmpty" : "EndlessDungeon";
        NewRecordPanel.Active = isRecord;
        ChestText.Active = EndlessDungeonProgressSaveData.HasChestToClaim();
        RankText.Text = Translate.T(
            cleared == 0 ? "Leaderboard/Record_Unranked" : isDefeat ? "Leaderboard/Record_Sending" : "Leaderboard/Record_SentOnLeaving");
        Audio.Play(isRecord ? "moments/RareFind" : isDefeat ? "moments/Defeat" : "moments/Victory");
        CountUpTo(cleared);
        if (!isDefeat)
            return;

        RegisterDefeat();
        if (cleared > 0)
            ShowRankAsync().Forget();
    }

    private void CountUpTo(int cleared) => new Tween(CountSeconds, part => StageText.Text = $"{MathF.Round(cleared * part)}").Unscaled().On(this)
        .OnEnd(() => StageText.Transform.PunchScale(new Vector3(0.25f, 0.25f, 0f), 0.4f, swings: 5).Unscaled());

    private async Task ShowRankAsync()
    {
        var read = DescribeRankAsync(EndlessDungeonFeature.CurrentRunState.HasOutlastedSeason);
        if (!await read.EndsWithin(PatienceSeconds) && this.Exists())
            RankText.Text = Translate.T("Leaderboard/Record_Offline"); // until the answer comes, if it does
        var rank = await read;
        if (this.Exists())
            RankText.Text = rank;
    }

    private void HandleBackClicked() => LeaveAsync().Forget();

    /// <summary>It stays until the way home has begun: its pause keeps the foes off a hero who waits for the board.</summary>
    private async Task LeaveAsync()
    {
        if (!BackButton.Interactable)
            return;

        BackButton.Interactable = false;
        LocalizedText.Write(BackButton.Caption!, "Leaderboard/Record_Leaving");
        var isRankUntold = EndlessDungeonFeature.Tracker.IsFighting && EndlessDungeonFeature.CurrentRunState.HighestDefeatedEnemyLevel > 0;
        var hasOutlastedSeason = EndlessDungeonFeature.CurrentRunState.HasOutlastedSeason;
        await EndlessDungeonFeature.LeaveCurrentRunAsync();
        UIController.CloseUIImmediately(Object);
        if (isRankUntold)
            await AnnounceRankAsync(hasOutlastedSeason);
    }

    [Template(TemplateName)]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "");
        window.Close.Object.Active = false;
        var result = window.Panel("ResultPanel", Palette.Slate, padding: 30f);
        var rays = result.Object.AddChild("Light", new Mask { Shape = new PanelSprite(30f) }).Filling(6f).Object
            .AddChild("Rays", new Image { Sprite = "Sunburst", Color = Palette.Gold.WithAlpha(0.12f), CatchesPointer = false })
            .Sized(1300f, 1300f).At(Spot.Center);
        rays.Object.Add(new UIRotator { RotationSpeed = -12f });
        var picture = Kit.Icon(result.Object, "Picture", null, 150f);
        picture.Color = Palette.Gold;
        result.Text("Leaderboard/Record_Cleared", "ContentText", Letters.Caption, Palette.Cream);
        var stage = Kit.Label(result.Object, "NewPlayerRecord", "0", Letters.Title with { Size = 168f, Wrap = false }, Palette.Gold, outline: 7f);
        var badge = result.Row("NewRecordPanel").Panel("Badge", Palette.Banner, padding: 18f);
        badge.Box.MinWidth = 420f;
        Kit.Label(badge.Object, "Text", "Leaderboard/Record_New", Letters.Caption, Palette.Cream, outline: 3.5f);
        badge.Object.Add(new UIPopupEntranceAnimation { StartScale = Vector3.Zero, ScaleDelay = CountSeconds, MoveDuration = 0f });
        var rank = window.Text("", "Rank", Letters.Centered with { Size = 38f, Weight = 900 });
        var chest = window.Text("Leaderboard/Record_Chest", "Chest", Letters.Centered);
        SeasonTimeLeft.Add(window);
        var view = window.AsPopup(new EndlessDungeonRecordView
        {
            TitleText = window.Title,
            Picture = picture,
            StageText = stage,
            NewRecordPanel = badge.Object.Parent!,
            RankText = rank,
            ChestText = chest.Object,
            BackButton = window.Button("Back", "Leaderboard/Record_Back", Meaning.Go, icon: "Home"),
        });
        view.BackButton.OnClick.Wire(view.HandleBackClicked);
    }
}
