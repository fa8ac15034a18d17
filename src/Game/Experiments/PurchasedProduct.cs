namespace Velmoor.Game.Experiments;

/// <summary>What a store tells of a purchase that was paid with money.</summary>
public sealed record PurchasedProduct(string ProductId, decimal LocalizedPrice, string? CurrencyCode)
{
    public string? TransactionId { get; init; }
    public string? Receipt { get; init; }

    /// <summary>It was paid for earlier, and is only handed over again.</summary>
    public bool IsRestored { get; init; }

    internal string TransactionKey => ExperimentTrackingUtility.CreateTransactionKey(TransactionId, Receipt);
    internal long RevenueMicros => ExperimentTrackingUtility.ToRevenueMicros(LocalizedPrice);
    internal bool HasPrice => RevenueMicros > 0 && !string.IsNullOrWhiteSpace(CurrencyCode);
}
