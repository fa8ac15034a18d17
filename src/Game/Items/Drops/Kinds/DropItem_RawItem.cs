using Velmoor.Engine.Drawing.Models;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Items.Drops.Kinds;

/// <summary>Some of a raw material.</summary>
public sealed class DropItem_RawItem : DropItem
{
    public RawItemData? RawItemData { get; private set; }
    public int Amount { get; private set; } = 1;

    protected override (string Key, int Amount)? Loot => RawItemData is null ? null : (ItemSystem.KeyOf(RawItemData.ID), Amount);

    /// <summary>Comes before <see cref="Initialize"/>.</summary>
    public void Bind(RawItemData rawItemData)
    {
        RawItemData = rawItemData;
        Look.IconSprite = rawItemData.GetIcon();
        Look.TextColor = rawItemData.Rarity == 0 ? Palette.Cream : RarityPaint.Of(rawItemData.Rarity);
    }

    public override void Initialize(string prefix, int amount)
    {
        Amount = Math.Max(1, amount);
        base.Initialize(prefix, amount: 0);
    }

    protected override void Give()
    {
        if (RawItemData is not null)
            ItemSystem.GetRawItem(RawItemData.ID, Amount);
    }

    protected override void Collect()
    {
        Look.FlyToInventory();
        base.Collect();
    }
}
