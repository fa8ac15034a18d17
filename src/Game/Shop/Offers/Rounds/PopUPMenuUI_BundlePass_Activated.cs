using Velmoor.Engine.Sprites;
using Velmoor.Engine.Ui;
using Velmoor.Game.Shop.Rows;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Shop.Offers.Rounds;

/// <summary>Tells that a ticket or a round, which put nothing into the bag, counts from now on.</summary>
public sealed class PopUPMenuUI_BundlePass_Activated : TimedPopupBase
{
    [ThreadStatic] private static PopUPMenuUI_BundlePass_Activated? _activePopup;

    public static bool IsOpen => _activePopup.Exists();

    public required RoundNotice Notice { get; init; }

    /// <returns>False for every other kind of offer.</returns>
    public static bool ShowForProduct(IAPData product)
    {
        if (product.GetContentType() is not (ContentType.RemoveAds or ContentType.MonthlyPass))
            return false;

        if (UIController.GetRectTransformWithLayer(UILayers.Notices) is not { } layer)
        {
            Log.Warning($"[BundlePassActivated] Popup prefab or UI layer is missing for {product.Key}.");
            return false;
        }

        if (Icons.Find(product.Key) is null)
        {
            Log.Warning($"[BundlePassActivated] No valid icon mapping for {product.Key}.");
            return false;
        }

        _activePopup.OrNull()?.CloseImmediately();
        _activePopup = InstantiatePopup<PopUPMenuUI_BundlePass_Activated>(Template.Named(nameof(PopUPMenuUI_BundlePass_Activated)), layer);
        _activePopup?.Notice.Show(product, Translate.T("Offers/Activated"), product.GetTitle());
        return IsOpen;
    }

    [Template(nameof(PopUPMenuUI_BundlePass_Activated))]
    private static void Build(SceneObject root)
    {
        var notice = RoundNotice.Add(root);
        root.Add(new PopUPMenuUI_BundlePass_Activated
        {
            VisibleDurationSeconds = 2f,
            CanvasGroup = root.Add(new CanvasGroup()),
            CloseButton = notice.CloseButton,
            Notice = notice,
        });
    }
}
