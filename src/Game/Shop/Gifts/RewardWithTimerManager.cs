using Velmoor.Engine.Sound;
using Velmoor.Engine.Ui;
using Velmoor.Game.Actors;
using Velmoor.Game.DevTools.Buttons;
using Velmoor.Game.Levels;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Shop.Gifts;

/// <summary>Lets a kill bring up a gift on the HUD, at most once in a while. It also shows how long the hero has been in the area.</summary>
public sealed class RewardWithTimerManager : Component
{
    public const string GoldReward = "TimedReward_Gold";
    public const string GemReward = "TimedReward_Gems";
    public const string UniversalRawMaterialReward = "TimedReward_UniversalRawMaterial";

    private float _lastRewardedTime;
    private float _areaLoadedAt;
    private int _shownSeconds = -1;

    /// <summary>Where the gifts come up.</summary>
    public required SceneObject Container { get; init; }

    /// <summary>Out of reach while the HUD is hidden, as in a boss's room.</summary>
    public required CanvasGroup Row { get; init; }
    public required SceneObject PlayTimePanel { get; init; }
    public required Label PlayTimeText { get; init; }

    /// <summary>In seconds of game time.</summary>
    public float RewardInterval { get; set; } = 240f;

    public int WeightToGetGolds { get; set; } = 70;
    public int WeightToGetNothing { get; set; } = 10;
    public int WeightToGetGems { get; set; } = 12;
    public int WeightToGetUniversalRawMaterial { get; set; } = 8;

    protected override void OnActivated()
    {
        Enemy.OnEnemyKilled += OnEnemyKilled;
        LevelManager.OnDungeonCreated += RestartPlayTime;
    }

    protected override void OnFrameUpdate()
    {
        PlayTimePanel.Active = Canvas.IsWindowWide || Container.Children.Count == 0; // else a gift would push it under the area's sign
        var seconds = (int)(Time.Now - _areaLoadedAt);
        if (seconds == _shownSeconds)
            return;
        _shownSeconds = seconds;
        PlayTimeText.Text = StringExtension.GetDisplayTime(seconds);
    }

    protected override void OnDeactivated()
    {
        Enemy.OnEnemyKilled -= OnEnemyKilled;
        LevelManager.OnDungeonCreated -= RestartPlayTime;
    }

    /// <param name="hud">Gets the manager, which so goes on while <paramref name="row"/> is hidden.</param>
    public static void Add(SceneObject hud, SceneObject row)
    {
        var container = row.AddChild("Gifts", new RowLayout { Spacing = 12f }).Object;
        container.SiblingIndex = 0;
        var panel = row.AddChild("PlayTime", new Panel { Look = Palette.Chip with { Radius = 27f } }).Sized(height: 54f);
        var chip = panel.Object;
        chip.SiblingIndex = 0;
        chip.Add(new RowLayout { Spacing = 9f, Padding = new Margins(15f, 0f), Alignment = Spot.Center });
        chip.Add(new TapButton { TargetGraphic = panel }).OnClick.Add(static () => HintViewManager.PlayMessage("PlayTime"));
        var style = Letters.Caption with { Size = 28f, Wrap = false };
        Kit.Label(chip, "Here", "Hud/TimeHere", style, Palette.Gold).CatchesPointer = false;
        var time = Kit.Label(chip, "Time", "", style, Palette.Cream);
        time.CatchesPointer = false;
        hud.Add(new RewardWithTimerManager { Container = container, Row = row.GetOrAdd<CanvasGroup>(), PlayTimePanel = chip, PlayTimeText = time });
    }

    /// <summary>The template that a roll below the sum of the weights brings; null for none.</summary>
    public string? ResolveReward(int roll) =>
        roll < WeightToGetGolds ? GoldReward
        : roll < WeightToGetGolds + WeightToGetGems ? GemReward
        : roll < WeightToGetGolds + WeightToGetGems + WeightToGetUniversalRawMaterial ? UniversalRawMaterialReward
        : null;

    public void SpawnReward(string template)
    {
        Template.Named(template).Instantiate(Container);
        Audio.Play("interface/Notice");
    }

    [Button]
    public void SpawnGoldReward() => SpawnReward(GoldReward);

    [Button]
    public void SpawnGemReward() => SpawnReward(GemReward);

    [Button]
    public void SpawnUniversalRawMaterialReward() => SpawnReward(UniversalRawMaterialReward);

    private void RestartPlayTime() => _areaLoadedAt = Time.Now;

    private void OnEnemyKilled(Enemy enemy)
    {
        if (Time.Now <= _lastRewardedTime + RewardInterval || !Container.ActiveInHierarchy || !Row.Interactable)
            return;

        _lastRewardedTime = Time.Now;
        if (ResolveReward(Dice.Range(0, WeightToGetGolds + WeightToGetNothing + WeightToGetGems + WeightToGetUniversalRawMaterial)) is { } template)
            SpawnReward(template);
    }
}
