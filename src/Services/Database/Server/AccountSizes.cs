namespace Velmoor.Services.Database.Server;

/// <summary>
/// Holds every account to a size, far above that of one who has walked the whole road: 8,000 values. To count one takes long, so it is only done
/// when all that was written since the last count could have brought it over.
/// </summary>
internal sealed class AccountSizes
{
    private static readonly DataSize Most = new(200_000, 8 << 20);

    private readonly Dictionary<string, DataSize> _atMost = [];

    /// <exception cref="RefusalException">The account would grow too large.</exception>
    public void Check(IEnumerable<Change> changes, StoredData data)
    {
        foreach (var change in changes.Where(change => change.Value is not null))
        {
            if (change.Path.Split('/', 3) is not ["users", var id, ..])
                continue;

            var size = _atMost.TryGetValue(id, out var before) ? before + DataSize.Of(change.Value) : Count();
            if (!size.IsWithin(Most))
                size = Count();
            if (!size.IsWithin(Most))
                throw new RefusalException(System.Net.HttpStatusCode.RequestEntityTooLarge, "The account is full");
            _atMost[id] = size;

            DataSize Count() => data.Measure($"users/{id}", Most.Values);
        }
    }
}
