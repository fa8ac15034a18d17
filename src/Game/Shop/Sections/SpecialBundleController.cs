using Velmoor.Game.Clock;
using Velmoor.Game.Data;
using Velmoor.Game.Shop.Products;
using Velmoor.Game.Shop.Rows;
using Velmoor.Game.Shop.Views;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Shop.Sections;

/// <summary>Shows one of its offers at a time, with arrows to the others. Withdrawn ones are passed over.</summary>
public class SpecialBundleController : Component
{
    private string? _shown;

    public required OfferCard Card { get; init; }
    public required SceneObject PrevButton { get; init; }
    public required SceneObject NextButton { get; init; }
    public List<string> IAPDataKeys { get; set; } = [];

    protected override void OnActivated()
    {
        GameTimerManager.OnTicked += RefreshPages;
        RefreshPages();
    }

    protected override void OnDeactivated() => GameTimerManager.OnTicked -= RefreshPages;

    public void RefreshPages() => MovePage(0);

    public void Prev() => MovePage(-1);

    public void Next() => MovePage(1);

    internal static void Add(Pane section, params string[] keys) => section.Object.Add(new SpecialBundleController
    {
        Card = OfferCard.AddWide(section, keys[0], rarity: 4),
        PrevButton = section.Object.PagingButton(isNext: false).Object,
        NextButton = section.Object.PagingButton(isNext: true).Object,
        IAPDataKeys = [.. keys],
    }).WireButtons();

    internal void WireButtons()
    {
        PrevButton.Get<KitButton>().OnClick.Wire(Prev);
        NextButton.Get<KitButton>().OnClick.Wire(Next);
    }

    protected virtual IEnumerable<string> GetUnlockedKeys() => IAPDataKeys;

    protected virtual void ShowAny(bool hasPages) => Card.Object.Active = hasPages;

    private void MovePage(int step)
    {
        var pages = GetUnlockedKeys().Select(GameDataManager.Instance.GetGameDataWithKey<IAPData>).OfType<IAPData>()
            .Where(static offer => offer.IsAvailable).ToList();
        var index = pages.FindIndex(offer => offer.Key == _shown);
        index = index < 0 ? pages.FindIndex(Checkout.CanTake) : index + step; // it opens at the first that can still be had
        index = Math.Clamp(index, 0, Math.Max(0, pages.Count - 1));
        PrevButton.Active = index > 0;
        NextButton.Active = index + 1 < pages.Count;
        ShowAny(pages.Count > 0);
        if (pages.Count == 0 || pages[index].Key == _shown)
            return;

        _shown = pages[index].Key;
        Card.Show(_shown);
    }
}
