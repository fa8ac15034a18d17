using Velmoor.Engine.Sound;
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;
using Velmoor.Game.Missions.Views;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Motion;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Hud.Unlocks;

/// <summary>Announces a new function, whose icon then flies to its button, or a new difficulty.</summary>
public sealed class PopUPMenuUI_NewFunctionUnlock : TimedPopupBase
{
    private const float Scale = 0.8f;
    private const float BelowHero = -245f; // above him are his health and the week's bar
    private const float IconFlyDurationSeconds = 0.4f;
    private const float IconFlyFadeDurationSeconds = 0.12f;
    private const float IconFlyEndScale = 0.15f;
    private const float TargetBounceDurationSeconds = 0.2f;
    private const float TargetBounceScaleMultiplier = 1.5f;

    [ThreadStatic] private static int _activePopupCount;

    private Box? _iconFlyTarget;
    private Vector3? _targetScaleBeforeBounce;

    public static bool IsOpen => _activePopupCount > 0;

    /// <summary>Stands beside what fades, so that it can fly on.</summary>
    public required Image ContentIcon { get; init; }
    public required Label ContentTitle { get; init; }
    public required SceneObject FunctionUnlockPanel { get; init; }
    public required SceneObject NightmareUnlockPanel { get; init; }
    public required SceneObject HellUnlockPanel { get; init; }

    public void Initialize(Sprite? icon, string? title, Box? flyTarget, int difficultyTier = -1)
    {
        var isFunction = difficultyTier is not (1 or 2);
        (FunctionUnlockPanel.Active, NightmareUnlockPanel.Active, HellUnlockPanel.Active) = (isFunction, difficultyTier == 1, difficultyTier == 2);
        (ContentIcon.Sprite, ContentIcon.Enabled) = (icon, isFunction && icon is not null);
        _iconFlyTarget = isFunction ? flyTarget : null;
        ContentTitle.Text = title ?? "";
    }

    protected override void OnFrameUpdate()
    {
        if (UIController.HasOpenUI()) // the menus take taps meanwhile, and it would lie across their screens
            CloseImmediately();
    }

    protected override void OnPopupOpened()
    {
        _activePopupCount++;
        UIPauseManager.AcquirePause(this); // whoever comes from behind it would bite the hero unseen
        Audio.Play("moments/NewFunction");
    }

    protected override void OnPopupDisabled()
    {
        _activePopupCount--;
        UIPauseManager.ReleasePause(this);
        RestoreTargetScale();
    }

    protected override IEnumerator<Wait> PlayExit()
    {
        UIPauseManager.ReleasePause(this);
        if (!ContentIcon.Enabled || _iconFlyTarget.OrNull() is not { } target)
        {
            yield return Wait.For(base.PlayExit());
            yield break;
        }

        ContentIcon.Get<CanvasGroup>().IgnoresParentGroups = true;
        Start(base.PlayExit());
        yield return Wait.For(FlyIconTo(target));
        yield return Wait.For(Bounce(target));
    }

    private IEnumerator<Wait> FlyIconTo(Box target)
    {
        var icon = ContentIcon.Transform;
        var (start, destination, scale) = (icon.Position, icon.Position, icon.LocalScale);
        for (var elapsed = 0f; elapsed < IconFlyDurationSeconds;)
        {
            elapsed = MathF.Min(elapsed + Time.UnscaledDelta, IconFlyDurationSeconds);
            if (target.Exists())
                destination = target.Transform.Position;
            var way = Ease.InQuad.At(elapsed / IconFlyDurationSeconds);
            icon.Position = Vector3.Lerp(start, destination, way);
            icon.LocalScale = scale * float.Lerp(1f, IconFlyEndScale, way);
            ContentIcon.Get<CanvasGroup>().Alpha = MathF.Min(1f, (IconFlyDurationSeconds - elapsed) / IconFlyFadeDurationSeconds);
            yield return Wait.Frame;
        }
    }

    private IEnumerator<Wait> Bounce(Box target)
    {
        if (!target.Exists() || !target.Object.ActiveInHierarchy)
            yield break;

        var scale = (_targetScaleBeforeBounce = target.Transform.LocalScale).Value;
        for (var elapsed = 0f; elapsed < TargetBounceDurationSeconds && target.Exists();)
        {
            elapsed = MathF.Min(elapsed + Time.UnscaledDelta, TargetBounceDurationSeconds);
            var swell = MathF.Sin(elapsed / TargetBounceDurationSeconds * MathF.PI);
            target.Transform.LocalScale = scale * float.Lerp(1f, TargetBounceScaleMultiplier, swell);
            yield return Wait.Frame;
        }

        RestoreTargetScale();
    }

    private void RestoreTargetScale()
    {
        if (_targetScaleBeforeBounce is { } scale)
            _iconFlyTarget.OrNull()?.Transform.LocalScale = scale;
        _targetScaleBeforeBounce = null;
    }

    [Template(nameof(PopUPMenuUI_NewFunctionUnlock))]
    private static void Build(SceneObject root)
    {
        var group = root.Add(new CanvasGroup());
        var stage = root.AddChild("Stage", new Image { Color = Color.Clear }).Sized(720f, 620f).At(Spot.Center, 0f, BelowHero).Object;
        stage.Transform.LocalScale = new Vector3(Scale);
        stage.Add(new UIPopupEntranceAnimation { StartScale = new Vector3(0.4f), StartPositionOffset = new Vector2(0f, -90f), MoveDuration = 0.3f });
        stage.AddChild("Glow", new Image { Sprite = Sprite.Glow, Color = Palette.Gold, CatchesPointer = false })
            .Sized(620f, 620f).At(Spot.Center, 0f, 60f);
        var rays = Kit.Icon(stage, "Rays", "Rays", 560f).At(Spot.Center, 0f, 60f);
        (rays.Color, rays.Shadow) = (Palette.Gold.WithAlpha(0.7f), Color.Clear);
        rays.Object.Add(new UIRotator { RotationSpeed = 24f });
        MissionSparks.Add(stage, playsAtOnce: true);

        var function = AddMedal(stage, "Function", Palette.Cards[4], "Hud/NewFunction", icon: null);
        var nightmare = AddMedal(stage, "Nightmare", Palette.Cards[3], "Hud/NewDifficulty", "EnemyIcon");
        var hell = AddMedal(stage, "Hell", Palette.Cards[5], "Hud/NewDifficulty", "EnemyIcon");
        var banner = stage.AddChild("Banner", new Panel { Look = Palette.Banner }).Sized(720f, 132f).At(Spot.Center, 0f, -150f);
        banner.Object.Add<HudPiece>();
        var title = Kit.Label(banner.Object, "Title", "", Letters.Title with { Size = 68f, Wrap = false }, Palette.Cream, outline: 5f);
        var icon = Kit.Icon(stage, "Icon", null, 210f).At(Spot.Center, 0f, 66f);
        icon.Object.Add(new CanvasGroup { BlocksPointer = false });
        root.Add(new PopUPMenuUI_NewFunctionUnlock
        {
            CanvasGroup = group,
            CloseButton = stage.Add(new Button()),
            ContentIcon = icon,
            ContentTitle = title.Filling(new Margins(30f, 9f)),
            FunctionUnlockPanel = function,
            NightmareUnlockPanel = nightmare,
            HellUnlockPanel = hell,
        });
    }

    private static SceneObject AddMedal(SceneObject stage, string name, PanelLook look, string heading, Sprite? icon)
    {
        var medal = stage.AddChild(name, new Panel { Look = look with { Radius = 72f, EdgeWidth = 7f } })
            .Sized(300f, 300f).At(Spot.Center, 0f, 60f).Object;
        Kit.Label(medal, "Heading", heading, Letters.Title with { Size = 64f, Wrap = false }, Palette.Gold, outline: 6f)
            .Sized(720f, 84f).At(Spot.Top, 0f, 96f);
        Kit.Icon(medal, "Emblem", icon, 210f);
        medal.Add<HudPiece>();
        return medal;
    }
}
