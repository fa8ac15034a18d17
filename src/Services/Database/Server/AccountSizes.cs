using System.Net;

namespace Velmoor.Services.Database.Server;

/// <summary>
/// Holds every account to a size, far above that of one who has walked the whole road: 8,000 values. One that is over it may still change, as long
/// as it doesn't grow. To count one takes long, so it is only done when all that was written since the last count could have brought it over.
/// </summary>
internal sealed class AccountSizes(TimeProvider time)
{
    private static readonly DataSize Most = new(200_000, 8 << 20);
    private static readonly TimeSpan Trust = TimeSpan.FromSeconds(10); // another game may write into the same file

    private readonly Dictionary<string, (DataSize Size, long? CountedAt)> _accounts = [];

    /// <summary>To be asked before the data are changed.</summary>
    /// <exception cref="RefusalException">The account would grow too large.</exception>
    public void Check(IEnumerable<Change> changes, StoredData data)
    {
        foreach (var account in changes.GroupBy(static change => AccountOf(change.Path)))
        {
            if (account.Key is not { } path)
                continue;

            var more = account.Aggregate(default(DataSize), static (sum, change) => sum + DataSize.Of(change.Value));
            if (!_accounts.TryGetValue(path, out var known))
                known = Count(path, data);
            if ((known.Size + more).IsWithin(Most))
                _accounts[path] = (known.Size + more, null); // that much at most
            else
                Check(path, account, more, data);
        }
    }

    private (DataSize Size, long? CountedAt) Count(string path, StoredData data) =>
        _accounts[path] = (data.Measure(path, int.MaxValue), time.GetTimestamp());

    private void Check(string path, IEnumerable<Change> changes, DataSize more, StoredData data)
    {
        var known = _accounts[path];
        if (known.CountedAt is not { } countedAt || time.GetElapsedTime(countedAt) > Trust)
            known = Count(path, data);

        var less = changes.Aggregate(default(DataSize), (sum, change) => sum + data.Measure(change.Path, int.MaxValue));
        var size = known.Size - less + more;
        if (!size.IsWithin(DataSize.Max(Most, known.Size)))
            throw new RefusalException(HttpStatusCode.RequestEntityTooLarge, "The account is full");
        _accounts[path] = (size, known.CountedAt);
    }

    private static string? AccountOf(string path) => path.Split('/', 3) is ["users", var id, ..] ? $"users/{id}" : null;
}
