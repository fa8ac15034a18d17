using Velmoor.Game.Ui;

namespace Velmoor.Game.Shop.Views;

/// <summary>Makes a button open the shop, at one of its places if it names one.</summary>
public sealed class ShopViewPopupUIHandler : PopUpUIHandler
{
    public string ScrollTargetId { get; set; } = "";

    public void OpenShopView() => OpenPopUpView();

    public override SceneObject? OpenPopUpViewAndReturn() => ShopView.Open(ScrollTargetId)?.Object;
}
