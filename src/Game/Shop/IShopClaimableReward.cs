namespace Velmoor.Game.Shop;

/// <summary>Something in the shop that may have a reward waiting. Its page then carries a dot.</summary>
public interface IShopClaimableReward
{
    /// <summary>Also asked of things on pages that were never shown.</summary>
    bool HasClaimableReward { get; }
}
