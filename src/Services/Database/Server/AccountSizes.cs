using System.Net;

namespace Velmoor.Services.Database.Server;

/// <summary>
/// Holds every account to a size, far above that of one who has walked the whole road: 8,000 values. One that is over it may still change, as long
/// as it doesn't grow. To count one takes long, so it is only done when all that was written since the last count could have brought it over.
/// </summary>
internal sealed class AccountSizes
{
    private static readonly DataSize Most = new(200_000, 8 << 20);

    private readonly Dictionary<string, DataSize> _atMost = [];

    /// <summary>To be asked before the data are changed.</summary>
    /// <exception cref="RefusalException">The account would grow too large.</exception>
    public void Check(IEnumerable<Change> changes, StoredData data)
    {
        foreach (var account in changes.GroupBy(static change => AccountOf(change.Path)))
        {
            if (account.Key is not { } path)
                continue;

            var more = account.Aggregate(default(DataSize), static (sum, change) => sum + DataSize.Of(change.Value));
            if (!_atMost.TryGetValue(path, out var size) || !(size + more).IsWithin(Most))
            {
                size = data.Measure(path, int.MaxValue);
                if (!(size + more).IsWithin(Most))
                {
                    var less = account.Aggregate(default(DataSize), (sum, change) => sum + data.Measure(change.Path, int.MaxValue));
                    if (!more.IsWithin(less) && !(size - less + more).IsWithin(Most))
                        throw new RefusalException(HttpStatusCode.RequestEntityTooLarge, "The account is full");
                    size -= less;
                }
            }

            _atMost[path] = size + more;
        }
    }

    private static string? AccountOf(string path) => path.Split('/', 3) is ["users", var id, ..] ? $"users/{id}" : null;
}
