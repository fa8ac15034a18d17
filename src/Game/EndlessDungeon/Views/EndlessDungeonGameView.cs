using Velmoor.Engine.Sound;
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;
using Velmoor.Game.Hud;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.EndlessDungeon.Views;

/// <summary>What a run shows in place of the menus: its level, how much of the wave has fallen, and the way out.</summary>
public sealed class EndlessDungeonGameView : Component
{
    private (int Level, int Active) _shown;

    public required Label CurrentLevelText { get; init; }
    public required Label CurrentEnemyCountText { get; init; }

    protected override void OnActivated()
    {
        EndlessDungeonFeature.OnCurrentSeasonRecordChanged += CheerClearedLevel;
        _shown = default;
        RefreshView();
    }

    protected override void OnFrameUpdate() => RefreshView();

    protected override void OnDeactivated() => EndlessDungeonFeature.OnCurrentSeasonRecordChanged -= CheerClearedLevel;

    private void RefreshView()
    {
        var now = (Level: EndlessDungeonFeature.CurrentRunLevel, Active: EndlessDungeonFeature.GetActiveEnemyCount());
        if (now == _shown)
            return;

        _shown = now;
        var total = Math.Max(now.Active, EndlessDungeonFeature.GetCurrentWaveEnemyCount());
        CurrentLevelText.Text = $"Lv.{now.Level}";
        CurrentEnemyCountText.Text = now.Active > 0 ? $"<sprite name=\"EnemyIcon\"> {total - now.Active}/{total}" : "";
    }

    private void CheerClearedLevel()
    {
        var cleared = EndlessDungeonFeature.CurrentRunLevel;
        var isCheckpoint = EndlessDungeonFeature.GetCheckpointStartLevel() == cleared + 1; // a run of the last season earns none
        Audio.Play(isCheckpoint ? "moments/Victory" : "interface/Stamp");
        Tween.CompleteAll(CurrentLevelText.Transform);
        CurrentLevelText.Transform.PunchScale(new Vector3(0.4f, 0.4f, 0f), 0.5f, swings: 5).Unscaled();
        if (isCheckpoint)
            HintViewManager.PlayRawMessage(Translate.T("Leaderboard/Checkpoint", cleared + 1), displayDurationSeconds: 3f);
    }

    private void OpenLeaveConfirm() => EndlessDungeonLeaveGameModeConfirmView.Show();

    [Template(nameof(EndlessDungeonGameView))]
    private static void Build(SceneObject root)
    {
        HudLayout.Dungeon.Put(root.Add(new Panel { Look = Palette.Chip with { Radius = 39f, HasShadow = true } }).Sized(720f, 126f));
        Kit.Icon(root, "Icon", "EndlessDungeon", 78f).At(Spot.Left, 24f);
        var style = Letters.Title with { Wrap = false };
        Kit.Label(root, "Floor", "Leaderboard/Floor", style with { Size = Letters.Small.Size }, Palette.Cream, outline: 3f)
            .Sized(222f, 36f).At(Spot.TopLeft, 108f, -12f);
        var view = root.Add(new EndlessDungeonGameView
        {
            CurrentLevelText = Kit.Label(root, "Level", "", style, Palette.Gold, outline: 4f).Sized(222f, 72f).At(Spot.BottomLeft, 108f, 9f),
            CurrentEnemyCountText = Kit.Label(root, "Enemies", "", style with { Size = 46f }, Palette.Cream, outline: 3.5f)
                .Sized(246f, 90f).At(Spot.Left, 336f),
        });
        Kit.Button(root, "Exit", "", Meaning.Danger, icon: "Leave").Sized(108f, 102f).At(Spot.Right, -13f).OnClick.Wire(view.OpenLeaveConfirm);
    }
}
