using System.Security.Cryptography;
using System.Text;

namespace Velmoor.Game.Experiments;

/// <summary>The arithmetic behind the experiments' records: days, keys and money.</summary>
public static class ExperimentTrackingUtility
{
    public const decimal RevenueMicrosPerUnit = 1_000_000m;
    public const long SecondsPerDay = 86400;

    /// <summary>How many UTC midnights lie between two times; -1 when they make no sense.</summary>
    public static int GetUtcCohortDay(long assignedAtUnix, long sessionAtUnix) =>
        assignedAtUnix < 1 || sessionAtUnix < assignedAtUnix || sessionAtUnix > DateTimeOffset.MaxValue.ToUnixTimeSeconds()
            ? -1
            : (int)(sessionAtUnix / SecondsPerDay - assignedAtUnix / SecondsPerDay);

    /// <summary>How many times 24 hours lie between two times; -1 when they make no sense.</summary>
    public static int GetElapsedDay(long exposedAtUnix, long sessionAtUnix) =>
        exposedAtUnix < 1 || sessionAtUnix < exposedAtUnix ? -1 : (int)((sessionAtUnix - exposedAtUnix) / SecondsPerDay);

    /// <summary>The same for a purchase however often it is reported; empty when the store names it in no way.</summary>
    public static string CreateTransactionKey(string? transactionId, string? receipt) =>
        !string.IsNullOrWhiteSpace(transactionId) ? Hash("transaction:" + transactionId.Trim())
        : !string.IsNullOrWhiteSpace(receipt) ? Hash("receipt:" + receipt.Trim())
        : "";

    public static long ToRevenueMicros(decimal localizedPrice) => (long)decimal.Round(
        Math.Clamp(localizedPrice, 0m, long.MaxValue / RevenueMicrosPerUnit) * RevenueMicrosPerUnit, MidpointRounding.AwayFromZero);

    private static string Hash(string text) => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(text)));
}
