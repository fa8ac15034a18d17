using Velmoor.Engine.Sprites;
using Velmoor.Engine.Text;
using Velmoor.Engine.Ui;
using Velmoor.Game.EndlessDungeon;
using Velmoor.Game.EndlessDungeon.Views;
using Velmoor.Game.Hud;
using Velmoor.Game.Levels;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Views;

namespace Velmoor.Game.Actors.Bars;

/// <summary>A boss's bar. While there is one, the menus are hidden and it stands in their place.</summary>
public sealed class StatsBarBoss : StatsBar_Enemy
{
    [ThreadStatic] private static int _activeBossBarCount;
    [ThreadStatic] private static Component? _menuButtons;

    /// <summary>The first bar has come, or the last one has gone.</summary>
    [field: ThreadStatic]
    public static event Action? BossFightVisibilityChanged;

    public static bool IsBossFightActive => _activeBossBarCount > 0;

    public required Image PostureBarFill { get; init; }

    protected override bool ShowsGold => true; // it stands at the window's edge

    /// <summary>Lifts the bar in the endless dungeon, for a layout in which it would meet that mode's own HUD.</summary>
    public float EndlessDungeonYOffset { get; set; }

    protected override void OnActivated()
    {
        base.OnActivated();
        ApplyModeYOffset();
        _activeBossBarCount++;
        SetMenuButtonsVisible(false);
        if (_activeBossBarCount == 1)
            BossFightVisibilityChanged?.Invoke();
    }

    protected override void OnDeactivated()
    {
        base.OnDeactivated();
        if (--_activeBossBarCount > 0)
            return;

        RestoreMenuButtonsVisibility();
        BossFightVisibilityChanged?.Invoke();
    }

    /// <param name="menuButtons">On the HUD's root, whose children are hidden one by one.</param>
    public static void BindMenuButtons(Component? menuButtons)
    {
        _menuButtons = menuButtons;
        if (IsBossFightActive)
            SetMenuButtonsVisible(false);
    }

    public static Component? GetMenuButtonsManager() => _menuButtons.OrNull();

    /// <param name="stays">What is not hidden; left out, what a boss fight needs.</param>
    public static void SetMenuButtonsVisible(bool visible, Predicate<SceneObject>? stays = null)
    {
        foreach (var child in GetMenuButtonsManager()?.Object.Children ?? [])
        {
            if (!visible && (stays ?? ShouldRemainVisibleDuringBossFight)(child))
                continue;

            var group = child.GetOrAdd<CanvasGroup>();
            (group.Alpha, group.Interactable, group.BlocksPointer) = (visible ? 1f : 0f, visible, visible);
        }
    }

    public override void SetView()
    {
        if (IsBossFightActive)
            SetMenuButtonsVisible(false);
        base.SetView();
        PostureBarFill.Fill = new Fill(Share(Actor.OwnStat("Posture"), 100f));
    }

    private static bool ShouldRemainVisibleDuringBossFight(SceneObject child) =>
        (child.Find<MainMissionPanel>() is not null && Enemy.AreaMode != GameMode.TimedBoss)
        || MainObjectiveFeature.IsMainObjectiveMenuPanel(child.Transform)
        || child.Find<EndlessDungeonGameView>() is not null;

    /// <summary>In a boss's room they stay away until the hero has left it.</summary>
    private static void RestoreMenuButtonsVisibility()
    {
        if (Enemy.AreaMode != GameMode.TimedBoss)
            EndlessDungeonFeature.SyncRuntimeView();
    }

    private void ApplyModeYOffset() =>
        Box.Of(Body.Object).AnchoredPosition = Vector2.UnitY * (Enemy.AreaMode == GameMode.EndlessDungeon ? EndlessDungeonYOffset : 0f);

    [Template("StatsBarBoss")]
    private static void Build(SceneObject root)
    {
        var body = BarBody.Add(root, 760f, 46f, Red, letters: 36f);
        HudLayout.BossBar.Put(Box.Of(root));
        var posture = BarBody.AddFill(body.Object, "Posture", Color.Hex(0xFFC93E), 16f).Sized(700f, 10f).At(Spot.Bottom, 0f, -14f);
        var gold = AddGold(body, 30f).At(Spot.TopRight, 0f, 56f); // beside the name: on the bar it hid how much was left
        gold.Style = gold.Style with { Align = TextAlign.End };
        root.Add(new StatsBarBoss { Body = body, GoldEarnText = gold, PostureBarFill = posture, ShowName = true });
    }
}
