using Velmoor.Game.Items;

namespace Velmoor.Game.Shop.Offers.Rules;

/// <summary>An offer that wants to pop up, and why.</summary>
/// <param name="Source">What logs and analytics call the reason.</param>
internal sealed record ContextualPopupRequest(PopupBundleData BundleData, string Source) : IComparable<ContextualPopupRequest>
{
    public PopupBundleContextualCondition Condition { get; init; }
    public CurrencyType? CurrencyType { get; init; }
    public string Detail { get; init; } = "";
    public int SelectionPriority => BundleData.ContextualPopupPriority;

    /// <summary>The experiment has counted it, however often it is presented.</summary>
    public bool FrequencyEligibilityTracked { get; set; }

    /// <summary>Whether the limits apply to it, and its popup counts towards them.</summary>
    public bool IsCounted { get; init; } = true;

    /// <summary>The dice are never rolled again for it.</summary>
    public bool PopupChancePassed { get; set; }

    public static ContextualPopupRequest For(PopupBundleData data, PopupBundleContextualCondition condition, string detail) =>
        new(data, string.IsNullOrWhiteSpace(detail) ? $"{condition}" : $"{condition}:{detail}") { Condition = condition, Detail = detail };

    public bool Matches(PopupBundleContextualCondition condition, string detail, CurrencyType? currency) =>
        (Condition, Detail, CurrencyType) == (condition, detail, currency);

    /// <summary>The one to show first is the smaller.</summary>
    public int CompareTo(ContextualPopupRequest? other)
    {
        if (other is null)
            return -1;

        var order = other.SelectionPriority.CompareTo(SelectionPriority);
        if (order == 0)
            order = string.CompareOrdinal(BundleData.Key, other.BundleData.Key);
        return order == 0 ? string.CompareOrdinal(Source, other.Source) : order;
    }
}
