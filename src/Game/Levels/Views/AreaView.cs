using Velmoor.Engine.Areas;
using Velmoor.Engine.Drawing;
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;
using Velmoor.Game.Data;
using Velmoor.Game.Levels.BossRooms;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Startup.Views;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Motion;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Levels.Views;

/// <summary>
/// The map of one act, whose road runs up the page, or across it in a wide window. It fills its parent, and also covers the game
/// while an area loads.
/// </summary>
public sealed class AreaView : Component
{
    private const float RowHeight = 190f;
    private const float AcrossStretch = 1.26f; // at most, for names stand side by side there
    private const float LongestName = 330f;
    private const float IconReach = 130f; // from the middle of an area to the end of what tells of it
    private const float Swing = 220f; // of the road, to either side
    private const float PaperEdge = 12f;
    private const float IndicatorRoom = 150f; // below the paper: on it the indicator would cover a name
    private const float LingerSeconds = 0.25f; // a quick load must not make it blink
    private const float FadeSeconds = 0.35f;

    private float _stretch;
    private Box? _here; // where the hero is
    private Box? _goal;

    public required ScrollView Scroll { get; init; }
    public required SceneObject LoadingIndicatorRoot { get; init; }

    /// <summary>Hides the world beside the map.</summary>
    public required SceneObject Cover { get; init; }

    /// <summary>Empty for an act that has no map.</summary>
    public static string GetTemplateName(int act) => act switch
    {
        >= 0 and <= LevelManager.LastActID => $"AreaView_Act{act + 1}",
        LevelManager.EndGameAct => "AreaView_EndGame",
        _ => "",
    };

    protected override void OnActivated() => FollowWindow();

    protected override void OnFrameUpdate() => FollowWindow();

    /// <param name="scrollToAreaKey">An area to show, with the current one beside it if there is room for both.</param>
    public void SetView(int tierID, int actID, AreaData? current, bool centerOnCurrentArea, string? scrollToAreaKey = null)
    {
        _here = _goal = null;
        foreach (var icon in FindAllInChildren<AreaSelectButton>())
        {
            icon.SetView(tierID, actID, current);
            icon.Find<AreaViewBossCooldown>()?.SetView(tierID, actID, icon.SourceKey);
            if (icon.Arrow.Active)
                _here = icon.Get<Box>();
            if (icon.SourceKey == (scrollToAreaKey ?? current?.Key))
                _goal = icon.Get<Box>();
        }

        if (centerOnCurrentArea)
            CenterOnGoal();
    }

    /// <summary>From now on it is a picture: it covers the window, and fingers go through it.</summary>
    public void ShowLoadingAnimation()
    {
        Scroll.Filling(new Margins(PaperEdge, PaperEdge, PaperEdge, IndicatorRoom));
        Get<CanvasGroup>().BlocksPointer = false;
        Cover.Active = LoadingIndicatorRoot.Active = true;
    }

    public void HideLoadingAnimation() => LoadingIndicatorRoot.Active = false;

    public void FadeAway()
    {
        Cover.Get<WorldCover>().Enabled = false;
        var group = Get<CanvasGroup>();
        Tween.Value(1f, 0f, FadeSeconds, alpha => group.Alpha = alpha).After(LingerSeconds).Unscaled().On(this).OnEnd(Object.Destroy);
    }

    /// <summary>Across a wide page a whole act has room, and nothing scrolls.</summary>
    private void FollowWindow()
    {
        if (Scroll.Vertical != Canvas.IsWindowWide)
            return;

        Scroll.Vertical = !Canvas.IsWindowWide;
        Scroll.Content!.AnchoredPosition = Vector2.Zero;
        if (!Scroll.Vertical)
            _stretch = MathF.Min(AcrossStretch, (Scroll.Viewport!.Width - LongestName) / (Scroll.Content.Height - 2f * RowHeight));
        foreach (var thing in Scroll.Content.Object.Children)
        {
            var box = thing.Get<Box>();
            var (at, size) = (box.AnchoredPosition, box.SizeDelta);
            box.AnchoredPosition = Scroll.Vertical ? new Vector2(at.Y, at.X / _stretch) : new Vector2(at.Y * _stretch, at.X);
            box.Resize(size.Y, size.X); // a wash is longer than high
        }

        CenterOnGoal();
    }

    /// <summary>In the middle between the goal and the hero, or as near to it as the goal stays in the picture.</summary>
    private void CenterOnGoal()
    {
        if (!Scroll.Vertical || _goal is null)
            return;

        var place = _goal.AnchoredPosition.Y;
        var companion = (_here ?? _goal).AnchoredPosition.Y;
        var window = Scroll.Viewport!.Height;
        var farthest = MathF.Max(0f, window / 2f - IconReach);
        var middle = Math.Clamp((place + companion) / 2f, place - farthest, place + farthest);
        var range = Scroll.Content!.Height - window;
        Scroll.StopMovement();
        Scroll.VerticalPosition = range <= 0f ? 0.5f : Math.Clamp(0.5f + middle / range, 0f, 1f);
    }

    [TemplateFamily]
    private static IEnumerable<Template> All() =>
        from act in LevelManager.Acts
        select new Template(GetTemplateName(act), root => Build(root, act));

    private static void Build(SceneObject root, int act)
    {
        root.Add(new CanvasGroup()).Filling();
        var cover = root.AddChild("Cover", new Image { Sprite = TitleCurtain.BlurredTitle, CoversBox = true, CatchesPointer = false });
        cover.Box.CoversWindow = true;
        cover.Object.Add<WorldCover>();
        cover.Object.Active = false;

        var paper = root.AddChild("Map", new Panel { Look = Palette.Paper }).Filling(PaperEdge).Object;
        var viewport = paper.AddChild("Viewport", new Image { Color = Color.Clear }).Filling(12f);
        viewport.Object.Add(new Mask());
        var areas = ShippedTables.RowsOf<AreaData>("AreaData")
            .Where(area => area.Act == act && area.Key != LevelManager.CampSelectionAreaKey)
            .OrderBy(area => area.Key != LevelManager.TutorialAreaKey)
            .ToList();

        // As wide as the paper, to keep the road in its middle.
        var content = viewport.Object.AddChild("Content", new Box()).Between(0f, 0.5f, 1f, 0.5f);
        content.SizeDelta = new Vector2(0f, (areas.Count + 1) * RowHeight);
        AddRoad(content.Object, areas);

        root.Add(new AreaView
        {
            Scroll = paper.Add(new ScrollView { Viewport = viewport.Box, Content = content }),
            Cover = cover.Object,
            LoadingIndicatorRoot = AddIndicator(root.AddChild("SafeArea", new Box()).Filling().Object),
        });
    }

    private static void AddRoad(SceneObject content, List<AreaData> areas)
    {
        const int StepsBetween = 13;
        var looks = areas.ConvertAll(area => Land.Of(area.PrefabAddress).Map);
        foreach (var (index, look) in looks.Index())
            MapScenery.AddWash(content, look, PlaceOf(index));

        for (var step = 0; step < (areas.Count - 1) * StepsBetween; step++)
        {
            var at = PlaceOf((float)step / StepsBetween);
            content.AddChild("Step", new Image { Sprite = new PanelSprite(9f), Color = Palette.Paper.Edge, CatchesPointer = false })
                .Sized(18f, 18f).At(Spot.Center, at.X, at.Y);
        }

        foreach (var (index, look) in looks.Index()) // below all icons, whose arrow they would hide
            MapScenery.AddDrawings(content, look, PlaceOf(index));

        foreach (var (index, area) in areas.Index())
        {
            var at = PlaceOf(index);
            var icon = AreaSelectButton.Add(content, area).At(Spot.Center, at.X, at.Y);
            if (area.GetGameMode() == GameMode.TimedBoss)
                AreaViewBossCooldown.Add(icon.Object, area.Key);
        }

        Vector2 PlaceOf(float row) => new(-Swing * MathF.Cos(row * MathF.PI), (row - (areas.Count - 1) / 2f) * RowHeight);
    }

    private static SceneObject AddIndicator(SceneObject parent)
    {
        var chip = parent.AddChild("LoadingIndicatorRoot", new Panel { Look = Palette.Toast })
            .Sized(height: 96f).At(Spot.Bottom, 0f, 27f).Object;
        chip.Add(new RowLayout { Padding = new Margins(30f, 0f, 39f, 0f), Spacing = 18f, Alignment = Spot.Center });
        Kit.Icon(chip, "Wheel", "Refresh", 54f).Object.Add(new UIRotator { RotationSpeed = -300f });
        Kit.Label(chip, "Text", "Levels/Loading", Letters.Heading with { Wrap = false }, Palette.Cream);
        chip.Active = false;
        return chip;
    }
}
