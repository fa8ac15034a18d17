using Velmoor.Engine.Drawing.Cameras;
using Velmoor.Engine.Input;
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Text;
using Velmoor.Engine.Ui;
using Velmoor.Game.Startup;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Shop.Shows;

/// <summary>Shows a short clip of the game's own world, above everything. Whoever watches it to its end has earned the reward.</summary>
public sealed class ClipView : Component
{
    private const float StageWidth = 1080f;
    private static readonly Color Sky = Color.Hex(0xA9D2E8);
    private static readonly PanelLook Fold = new(Shade.Across(Color.Hex(0xC9473F), Color.Hex(0x7A2028)), Color.Hex(0x7A2028))
    {
        Radius = 12f,
        EdgeWidth = 3f,
        HasShine = false,
    };

    private readonly TaskCompletionSource<bool> _end = new(TaskCreationOptions.RunContinuationsAsynchronously);
    private int _shownSeconds = -1;

    public required ClipStage Stage { get; init; }
    public required Bar Progress { get; init; }
    public required Label Left { get; init; }

    /// <returns>Whether the player saw all of it.</returns>
    public static Task<bool> ShowAsync() => Template.Named("ClipView").Instantiate().Get<ClipView>()._end.Task;

    protected override void OnActivated()
    {
        if (HostedServices.Ads.PausesGame)
            TimeScale.Hold(this, 0f);
        UIController.SetBackNavigationBlocked(this, blocked: true);
    }

    protected override void OnFrameUpdate()
    {
        if (Controls.WasReleased(Key.Escape))
        {
            Leave();
            return;
        }

        Progress.Value = Stage.Progress;
        if (Stage.Progress >= 1f)
        {
            End(isWatched: true);
            return;
        }

        var seconds = (int)MathF.Ceiling((1f - Stage.Progress) * ClipStage.Seconds);
        if (seconds == _shownSeconds)
            return;
        _shownSeconds = seconds;
        Left.Text = Translate.T("Shop/ClipLeft", seconds);
    }

    protected override void OnDeactivated()
    {
        TimeScale.Release(this);
        UIController.SetBackNavigationBlocked(this, blocked: false);
        _end.TrySetResult(false);
    }

    private void Leave() => End(isWatched: false);

    private void End(bool isWatched)
    {
        _end.TrySetResult(isWatched);
        Object.Destroy();
    }

    /// <summary>They hang on both sides of the stage, where only a wide window shows them.</summary>
    private static void AddCurtains(SceneObject screen)
    {
        const float foldWidth = 108f;
        const int foldsOnASide = 16;
        for (var i = -foldsOnASide; i < foldsOnASide; i++)
        {
            var left = i * foldWidth + (i < 0 ? -StageWidth / 2f : StageWidth / 2f);
            screen.AddChild("Fold", new Panel { Look = Fold, CatchesPointer = false })
                .Between(0.5f, 0f, 0.5f, 1f, new Margins(left, -30f, -left - foldWidth, -30f));
        }
    }

    [Template("ClipView", Labels = "Scene")]
    private static void Build(SceneObject root)
    {
        var picture = new CameraPicture(720, 1280);
        var stage = Template.Named("ClipStage").Instantiate(root).Get<ClipStage>();
        var camera = stage.Object.AddChild("Camera", new Camera { Picture = picture, FieldOfView = 38f }).Transform;
        (camera.LocalPosition, camera.LocalAngles) = (new Vector3(0f, 6f, -12f), new Vector3(22f, 0f, 0f));

        var screen = root.AddChild("Screen", new Canvas { Order = 100 }).Object; // above the black one that covers the game meanwhile
        screen.AddChild("Dark", new Image { Color = Palette.Dark }).Box.CoversWindow = true;
        AddCurtains(screen);
        screen = screen.AddChild("Stage", new Box { MaxWidth = StageWidth }).Object; // the picture is upright
        screen.AddChild("Sky", new Image { Color = Sky }).Filling(0f);
        screen.AddChild("Picture", new Image { Sprite = new CameraSprite(picture), CoversBox = true }).Filling(0f);
        var left = screen.AddChild("Left", new Panel { Look = Palette.Chip }).Sized(620f, 84f).At(Spot.Top, -60f, -48f);
        var bar = Kit.In(screen.AddChild("Foot", new Box()).Sized(900f, 54f).At(Spot.Bottom, 0f, 72f).Object).Bar("Progress");
        var view = root.Add(new ClipView
        {
            Stage = stage,
            Progress = bar,
            Left = Kit.Label(left.Object, "Text", "", Letters.Caption with { Size = 38f }, Palette.Cream, outline: 3f)
                .Filling(new Margins(24f, 0f)),
        });
        var close = Kit.Button(screen, "Close", "", Meaning.Danger, icon: "Close").Sized(96f, 99f).At(Spot.TopRight, -36f, -40f);
        close.OnClick.Wire(view.Leave);
    }
}
