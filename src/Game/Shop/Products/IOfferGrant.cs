using Velmoor.Game.Shop.Rows;

namespace Velmoor.Game.Shop.Products;

/// <summary>A screen that gives the content of its offer by itself. The product buttons in it then only take the price.</summary>
public interface IOfferGrant
{
    void GrantOffer(IAPData offer);
}
