/*
 * Builds a row with one panel for each camp and lights the mark on at most one of them. Add makes
 * both sides and keeps only their marks, since nothing else on them changes later. The leaderboard
 * calls BindPickedSide again with every refresh of its state.
 */
using Velmoor.Engine.Ui;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.CampCombat.Views;

/// <summary>The two camps side by side, with a mark on the player's.</summary>
public sealed class CampHeading : Component
{
    public required SceneObject RedPicked { get; init; }
    public required SceneObject BluePicked { get; init; }

    /// <summary>
    /// Sets both marks each time, so a change of camp leaves no old one lit. Null, for a player
    /// without a camp, equals neither key and puts both out.
    /// </summary>
    public void BindPickedSide(string? camp) => (RedPicked.Active, BluePicked.Active) = (camp == CampCombatSeason.Red, camp == CampCombatSeason.Blue);

    public static CampHeading Add(Pane parent)
    {
        var row = parent.Row("Heading");
        return row.Object.Add(new CampHeading { RedPicked = AddSide(row, CampLook.Red), BluePicked = AddSide(row, CampLook.Blue) });
    }

    /// <returns>Its mark.</returns>
    private static SceneObject AddSide(Pane row, CampLook look)
    {
        var side = row.Panel(look.Name, look.Panel with { HasShadow = true }, padding: 12f);
        (side.Box.PreferredWidth, side.Box.FlexibleWidth) = (400f, 1f);
        var line = side.Row(spacing: 9f).Object;
        Kit.Icon(line, "Lantern", look.Icon, 84f);
        Kit.Label(line, "Name", look.NameTerm, Letters.Caption with { Size = 48f }, Palette.Cream, outline: 4f);

        var mark = side.Object.AddChild("Picked", new Panel { Look = Palette.MarkedPanel with { Radius = 21f, HasShadow = true } });
        Kit.Label(mark.Sized(108f, 45f).At(Spot.TopLeft, 9f, 21f).Object, "Text", "CampCombat/You", Letters.Caption with { Size = 28f });
        return mark.Object;
    }
}
