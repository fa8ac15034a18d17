using Velmoor.Engine.Ui;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Startup.Profile;

/// <summary>The player's corner of the HUD: their name, which a tap changes, and the skills.</summary>
public sealed class PlayerInfoView : Component
{
    private void ChangeName() => NameChangeView.Open();

    [Template("PlayerInfoView")]
    private static void Build(SceneObject root)
    {
        Box.Of(root).CoversWindow = true;
        var view = root.Add<PlayerInfoView>();
        var plate = root.AddChild("Player", new Panel { Look = Palette.Chip }).Sized(330f, 66f).At(Spot.TopLeft, 18f, -9f).Object;
        plate.Add(new TapButton { TargetGraphic = plate.Get<Panel>() }).OnClick.Wire(view.ChangeName);
        Kit.Icon(plate, "Icon", "Hero", 45f).At(Spot.Left, 15f);
        PlayerNameText.Show(Kit.Label(plate, "Name", "", Letters.Text with { Weight = 900 }, Palette.Cream).Filling(new Margins(72f, 0f, 18f, 0f)));
        // TODO(SkillPanel_Active): add it below this root
    }
}
