namespace Velmoor.Game.Data.Checks;

/// <summary>
/// What tables name already and the game is still to get, by the beginning of the name. Whoever completes one of these
/// takes it off, and from then on a wrong name is a mistake.
/// </summary>
internal static class NotMadeYet
{
    public static readonly string[] Icons = ["AreaView/", "EnemyPortraits/", "EquipmentIcons/", "Portraits/", "RawItemIcons/"];

    public static readonly string[] Templates =
        ["Hero_", "Foe_", "Equipment/", "Skill_", "HitFX/", "BuffFX/", "Visitor", "ItemCards/", "PopUPMenuUI_"];
}
