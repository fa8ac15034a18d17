using Velmoor.Game.Data;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Gear.Cards;

/// <summary>Which of the palette's colours a piece or a skill has, by its rarity.</summary>
public static class EquipmentColorManager
{
    // Tags that open a colour, and the one that closes it
    public const string WhiteText = "<color=#FFFFFF>";
    public const string YellowText = "<color=#FFCD54>";
    public const string Red = "<color=#B43D3D>";
    public const string Color = "</color>";

    // Bare digits
    public const string Blue = "348EFF";
    public const string LightningDamage = "FFF862";
    public const string ColdDamage = "62D0FF";
    public const string FireDamage = "FF6800";

    public static string ColorizeText(string text, string colorKey) => colorKey + text + Color;

    /// <param name="index">The rarity, from 0 for common to 5 for mythic.</param>
    public static PanelLook GetItemFrameColor(int index)
    {
        var clamped = Math.Clamp(index, 0, Palette.Cards.Count - 1);
        if (clamped != index)
            Log.Error($"[GetItemGradient] Gradient index {index} is out of range. Clamping to {clamped}.");
        return Palette.Cards[clamped];
    }

    /// <summary>No skill is grey.</summary>
    public static PanelLook GetSkillItemFrameColor(int index) => GetItemFrameColor(index + 1);

    public static EquipmentUISetting GetUISetting(int tier)
    {
        var rarity = GameValue.ConvertTierToRarityIndex(tier);
        return new EquipmentUISetting(Palette.RarityInk(rarity), GetItemFrameColor(rarity));
    }
}

/// <summary>The colours of one tier: its name on paper, and its cards.</summary>
public readonly record struct EquipmentUISetting(Color NameTextColor, PanelLook InventoryCardFrameColor);
