using Velmoor.Engine.Sprites;
using static Velmoor.Game.CoreRunes.CoreRuneFamily;

namespace Velmoor.Game.CoreRunes;

/// <summary>How the player tells the families apart, on cards and in a fight.</summary>
public static class CoreRuneFamilyLooks
{
    /// <summary>Three families have a picture of their own; the others share one.</summary>
    public static Sprite? GetFamilyIcon(this CoreRuneFamily family) => Icons.Find(family switch
    {
        Fire => "CoreRune_FireBuild",
        Ice => "CoreRune_IceBuild",
        Poison => "CoreRune_PoisonBuild",
        _ => "CoreRune_CommonBuild",
    });

    /// <summary>Only runes of one family merge, so those that share the grey picture dye it.</summary>
    public static Color GetIconTint(this CoreRuneFamily family) => family is None or Fire or Ice or Poison ? Color.White : family.GetColor();

    public static Color GetColor(this CoreRuneFamily family) => Color.Hex(family switch
    {
        Fire => 0xFF7A2E,
        Ice => 0x6CC8FF,
        Poison => 0x8CE04A,
        Lightning => 0xFFE45A,
        Physical => 0xFFB48A,
        Shadow => 0xC98CFF,
        Guardian => 0x7CFFE4,
        Summon => 0xFF9AD6,
        _ => 0xFFFFFF,
    });
}
