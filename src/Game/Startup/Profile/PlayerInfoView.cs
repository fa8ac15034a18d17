/*
 * Builds the player's corner of the HUD from a template. Build spreads the root over the window,
 * then places the player's plate and the skill panel by HudLayout. The whole plate is one button
 * that opens NameChangeView, and its label and bar are left to PlayerNameText and PlayerLevelBar.
 */
using Velmoor.Engine.Ui;
using Velmoor.Game.Heroes.Views;
using Velmoor.Game.Heroes.Views.Skills;
using Velmoor.Game.Hud;
using Velmoor.Game.Items.FlyOuts;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Startup.Profile;

/// <summary>The player's corner of the HUD: their name, which a tap changes, their level, and the skills.</summary>
public static class PlayerInfoView
{
    [Template("PlayerInfoView")]
    private static void Build(SceneObject root)
    {
        Box.Of(root).CoversWindow = true;
        root.Add<LevelUpCheer>();
        root.Add<SkillSlotNews>();
        var panel = root.AddChild("Player", new Panel { Look = Palette.Chip with { HasShadow = true } }).Sized(351f, 114f);
        var plate = HudLayout.Player.Put(panel).Object;
        plate.Add(new TapButton { TargetGraphic = panel }).OnClick.Wire(NameChangeView.Open);
        var style = Letters.Text with { Weight = 900, Wrap = false };
        PlayerNameText.Show(Kit.Label(plate, "Name", "", style, Palette.Cream).Filling(new Margins(21f, 6f, 54f, 60f)));
        Kit.Icon(plate, "Edit", "Edit", 30f).At(Spot.TopRight, -18f, -15f).Color = Palette.Cream.WithAlpha(0.55f);
        // Registering the bar makes it the place that bursts of experience fly to.
        CoinBurstTargetRegistry.Add(PlayerLevelBar.Add(plate, 330f).At(Spot.Bottom, 0f, 9f).Object, CoinBurstDestinationId.Experience);
        // The skills hang from the root, not the plate, so they are no part of its tap button.
        StepBackInFight.AddTo(HudLayout.Skills.Put(SkillPanel_Active.Add(root)).Object);
    }
}
