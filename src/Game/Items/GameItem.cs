using Velmoor.Engine.Sprites;
using Velmoor.Engine.Text;

namespace Velmoor.Game.Items;

/// <summary>Something that is counted: owned, or given as a reward.</summary>
public abstract class GameItem
{
    public long amount;

    public abstract int GetItemRarity();

    /// <summary>As players read it; empty where a screen has its own words.</summary>
    public abstract string GetItemName();

    public abstract Sprite? GetSpriteIcon();
}
