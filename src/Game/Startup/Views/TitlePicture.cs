using Velmoor.Engine.Drawing.Cameras;
using Velmoor.Engine.Ui;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Startup.Views;

/// <summary>The game's name over a corner of its world, which stands far from every area and fills the window while it is in play.</summary>
public sealed class TitlePicture : Component
{
    private static readonly Vector3 FarFromEverybody = new(0f, 0f, -2000f);

    private SceneObject? _stage;

    protected override void OnActivated() => _stage = Template.Named("TitleStage").Instantiate(FarFromEverybody);

    protected override void OnDeactivated() => _stage.OrNull()?.Destroy();

    internal static void Add(SceneObject screen)
    {
        screen.Add<TitlePicture>();
        Kit.Label(screen, "Name", "Velmoor", Letters.Title with { Size = 220f, Wrap = false }, Palette.Gold, outline: 14f)
            .Sized(1000f, 280f).At(Spot.Top, up: -120f);
        Kit.Label(screen, "Motto", "Account/Welcome", Letters.Caption, Palette.Cream, outline: 4.5f).Sized(1000f, 70f).At(Spot.Top, up: -390f);
    }

    [Template("TitleStage")]
    private static void BuildStage(SceneObject root)
    {
        Template.Named("Meadow").Instantiate(root);
        var camera = root.AddChild("Camera", new Camera());
        camera.Transform.LocalPosition = new Vector3(0f, 6f, -9f);
        camera.Transform.LocalAngles = new Vector3(30f, 0f, 0f);
    }
}
