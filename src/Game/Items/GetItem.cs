namespace Velmoor.Game.Items;

/// <summary>One entry of a reward: what, and how much.</summary>
public sealed class GetItem
{
    public ItemType itemType;

    /// <summary>Never negative, so that no card or text promises to take something.</summary>
    public int value { get; set => field = Math.Max(0, value); }

    /// <summary>Levels of experience, where the reward counts in levels.</summary>
    public float levelValue = 1f;

    /// <summary>The row of the skill, piece, hero or material; -1 when it goes by key.</summary>
    public int itemID = -1;

    public string? itemKey;

    /// <summary>The rarity of a piece, from 0 to 10.</summary>
    public int tier;
}
