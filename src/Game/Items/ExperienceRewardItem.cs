using Velmoor.Engine.Sprites;
using Velmoor.Engine.Text;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Items;

/// <summary>An amount of experience in a list of rewards.</summary>
public sealed class ExperienceRewardItem : GameItem
{
    public override int GetItemRarity() => 0;

    public override string GetItemName() => Translate.T("Items/Experience");

    public override Sprite? GetSpriteIcon() => Icons.Find("CurrencyIcons/Experience");
}
