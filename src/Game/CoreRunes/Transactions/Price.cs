namespace Velmoor.Game.CoreRunes.Transactions;

/// <summary>Gold and materials, in the order in which the player is told what is short.</summary>
internal sealed class Price(params (string Key, long Amount)[] parts)
{
    public const string GoldKey = "Gold";

    public long Gold => parts.Where(static part => part.Key == GoldKey).Sum(static part => part.Amount);

    public Dictionary<string, int> Materials => parts
        .Where(static part => part is { Key: not GoldKey, Amount: > 0 })
        .ToDictionary(static part => part.Key, static part => (int)part.Amount);

    public List<CoreRuneResourceShortage> FindShortages(ICoreRuneInventoryGateway inventory) =>
        [.. Balances(inventory).Where(static balance => balance.AvailableAmount < balance.RequiredAmount)];

    public long CountAffordable(ICoreRuneInventoryGateway inventory) =>
        Balances(inventory).Min(static balance => balance.AvailableAmount / balance.RequiredAmount);

    public void EnsureAffordable(ICoreRuneInventoryGateway inventory)
    {
        if (FindShortages(inventory) is [var shortage, ..])
            throw new CoreRuneResourceShortageException(shortage);
    }

    private IEnumerable<CoreRuneResourceShortage> Balances(ICoreRuneInventoryGateway inventory) =>
        from part in parts
        where part.Amount > 0
        let owned = part.Key == GoldKey ? inventory.GetGold() : inventory.GetRawItemAmount(part.Key)
        select new CoreRuneResourceShortage(part.Key, part.Amount, owned);
}

/// <param name="ResourceKey">"Gold", or the key of a material.</param>
public sealed record CoreRuneResourceShortage(string ResourceKey, long RequiredAmount, long AvailableAmount);

/// <summary>The player cannot pay.</summary>
public sealed class CoreRuneResourceShortageException(CoreRuneResourceShortage shortage)
    : InvalidOperationException($"Not enough {shortage.ResourceKey}. Need {shortage.RequiredAmount}, have {shortage.AvailableAmount}.")
{
    public CoreRuneResourceShortage Shortage => shortage;
}
