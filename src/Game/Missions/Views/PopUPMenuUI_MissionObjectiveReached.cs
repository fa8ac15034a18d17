using Velmoor.Engine.Sound;
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;
using Velmoor.Game.Hud;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Missions.Views;

/// <summary>
/// Cheers for a moment when a main mission is reached, after the last words of whoever was beaten for it. It neither pauses the game nor
/// takes a touch.
/// </summary>
public sealed class PopUPMenuUI_MissionObjectiveReached : Singleton
{
    private const string TemplateName = "PopUPMenuUI_MissionObjectiveReached";
    private const float SlideDistance = 120f;
    private const float RiseDistance = 200f;

    public static bool IsOpen => Newest<PopUPMenuUI_MissionObjectiveReached>() is not null;

    public float VisibleDurationSeconds { get; set; } = 1f;
    public float FadeDurationSeconds { get; set; }
    public required CanvasGroup Group { get; set; }
    public required SceneObject Stage { get; set; }
    public required Box LeftIcon { get; set; }
    public required Box RightIcon { get; set; }
    public required Box MiddleIcon { get; set; }
    public required Box RewardIcon { get; set; }
    public required Box TitleText { get; set; }

    protected override void OnActivated() => Start(Cheer());

    /// <returns>False when there is no interface to show it on.</returns>
    public static bool Play()
    {
        if (UIController.GetRectTransformWithLayer(UILayers.Notices) is not { } layer)
        {
            Log.Warning("[MissionObjectiveReached] The top UI layer is missing, so the popup is not shown.");
            return false;
        }

        Newest<PopUPMenuUI_MissionObjectiveReached>()?.Object.Destroy();
        Template.Named(TemplateName).Instantiate(layer);
        return true;
    }

    private static Tween Slide(Box box, Vector2 from, Vector2 to, float seconds) =>
        Tween.Value(from, to, seconds, place => box.AnchoredPosition = place).With(Ease.OutQuad);

    private static Tween Shrink(Box box, float from, float seconds)
    {
        box.Transform.LocalScale = new Vector3(from);
        return box.Transform.ScaleTo(Vector3.One, seconds).With(Ease.OutQuad);
    }

    private void Begin()
    {
        Stage.Active = true;
        Audio.Play("moments/MissionDone");
        var rest = MiddleIcon.AnchoredPosition;
        new Sequence()
            .Insert(0.15f, Slide(LeftIcon, LeftIcon.AnchoredPosition, LeftIcon.AnchoredPosition - Vector2.UnitX * SlideDistance, 0.3f))
            .Insert(0.15f, Slide(RightIcon, RightIcon.AnchoredPosition, RightIcon.AnchoredPosition + Vector2.UnitX * SlideDistance, 0.3f))
            .Insert(0f, Shrink(RewardIcon, 1.5f, 0.3f))
            .Insert(0f, Shrink(MiddleIcon, 2f, 0.2f))
            .Insert(0f, Slide(MiddleIcon, rest - Vector2.UnitY * RiseDistance, rest, 0.5f))
            .Insert(0.2f, Shrink(TitleText, 1.5f, 0.5f))
            .Unscaled().On(this);
    }

    private IEnumerator<Wait> Cheer()
    {
        do
            yield return Wait.Frame;
        while (TutorialManager.HasActiveOrQueuedDialogue || CoverView.IsAnyOpen); // a crafted piece is looked at first

        Begin();
        yield return Wait.RealSeconds(VisibleDurationSeconds);
        for (var passed = 0f; passed < FadeDurationSeconds; passed += Time.UnscaledDelta)
        {
            Group.Alpha = 1f - passed / FadeDurationSeconds;
            yield return Wait.Frame;
        }

        Object.Destroy();
    }

    [Template(TemplateName)]
    private static void Build(SceneObject root)
    {
        var group = root.Add(new CanvasGroup { BlocksPointer = false, Interactable = false });
        var (height, scale) = Canvas.IsWindowWide ? (480f, 0.75f) : (560f, 1f); // off whoever still fights the hero
        var stage = root.AddChild("Stage", new Box()).Sized(0f, 0f).At(Spot.Center, 0f, height).Object;
        stage.Transform.LocalScale = new Vector3(scale);
        stage.Active = false;
        var rays = stage.AddChild("Rays", new Image { Sprite = Sprite.Glow, Color = Palette.Gold.WithAlpha(0.9f) }).Sized(620f, 620f);
        MissionSparks.Add(stage, playsAtOnce: true);
        var left = Kit.Icon(stage, "LeftStar", "GoldStar", 140f).At(Spot.Center, -50f, -10f);
        var right = Kit.Icon(stage, "RightStar", "GoldStar", 140f).At(Spot.Center, 50f, -10f);
        var middle = Kit.Icon(stage, "Star", "GoldStar", 230f).At(Spot.Center, 0f, 30f);
        var banner = stage.AddChild("Banner", new Panel { Look = Palette.Banner }).Sized(640f, 124f).At(Spot.Center, 0f, -130f);
        Kit.Label(banner.Object, "Title", "Missions/ObjectiveReached", Letters.Title with { Size = 64f }, Palette.Cream, outline: 5f)
            .Filling(12f);
        foreach (var piece in (Box[])[left.Box, right.Box, middle.Box, banner.Box])
            piece.Object.Add<HudPiece>(); // people may speak meanwhile
        root.Add(new PopUPMenuUI_MissionObjectiveReached
        {
            VisibleDurationSeconds = 1.2f,
            FadeDurationSeconds = 0.2f,
            Group = group,
            Stage = stage,
            LeftIcon = left.Box,
            RightIcon = right.Box,
            MiddleIcon = middle.Box,
            RewardIcon = rays.Box,
            TitleText = banner.Box,
        });
    }
}
