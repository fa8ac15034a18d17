using Velmoor.Engine.Sprites;
using Velmoor.Engine.Text;

namespace Velmoor.Game.Items;

/// <summary>Something that is counted: owned, or given as a reward.</summary>
public abstract class GameItem
{
    public long amount;

    /// <summary>A sum that stops at the largest number, where a plain one would turn negative.</summary>
    protected static long Sum(long amount, long more) => long.CreateSaturating((Int128)amount + more);

    public abstract int GetItemRarity();

    /// <summary>As players read it; empty where a screen has its own words.</summary>
    public abstract string GetItemName();

    public abstract Sprite? GetSpriteIcon();
}
