using Velmoor.Engine.Sprites;
using Velmoor.Engine.Text;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Items;

/// <summary>An amount of a currency in a list of rewards.</summary>
public sealed class CurrencyItem : GameItem
{
    public CurrencyType currencyType;

    public static string GoldTag => GetSpriteTag(CurrencyType.Gold);

    public static bool IsUpgradeMaterialCurrencyType(CurrencyType type) => type is >= CurrencyType.WeaponScroll and <= CurrencyType.GlovesScroll;

    /// <summary>The currency's icon, to stand in a text.</summary>
    public static string GetSpriteTag(CurrencyType type) => (type == CurrencyType.MagicKey ? "PurpleKey" : type.ToString()).AsSpriteTag();

    public override int GetItemRarity() => 0;

    public override string GetItemName() => Terms.Find($"Items/{currencyType}") ?? currencyType.ToString();

    public override Sprite? GetSpriteIcon() => Icons.Find($"CurrencyIcons/{currencyType}");
}
