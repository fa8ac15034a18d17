using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.CampCombat.Views;

/// <summary>How a camp shows itself: the Finders under a red lantern, the Keepers under a blue one.</summary>
/// <param name="Name">Begins its terms, and the name of its icon.</param>
/// <param name="Light">For letters on dark ground.</param>
internal sealed record CampLook(string Key, string Name, Color Color, Color Light, PanelLook Panel)
{
    public static readonly CampLook Red =
        new(CampCombatSeason.Red, "Red", Color.Hex(0xE63333), Color.Hex(0xFF9C8C), new(0xF2725E, 0xC93B35, 0x7A1F22));

    public static readonly CampLook Blue =
        new(CampCombatSeason.Blue, "Blue", Color.Hex(0x3380FF), Color.Hex(0x9CD0FF), new(0x5FB3F2, 0x2F6FC8, 0x1F3F7A));

    public string NameTerm => $"CampCombat/{Name}CampName";
    public string MottoTerm => $"CampCombat/{Name}CampMotto";
    public string Icon => Name + "Lantern";

    public static CampLook Of(string? camp) => camp == CampCombatSeason.Red ? Red : Blue;
}
