using System.Globalization;
using System.Text;
using System.Text.RegularExpressions;

namespace Velmoor.Services.ServerTime;

/// <summary>
/// Reads the time off a web host's answer. Only a host that answers without a date sends us on to the world-time
/// service; where no host is set, or none answers, the device's clock counts.
/// </summary>
public sealed partial class WebTime(HttpClient http, Uri? host, Uri? worldTime, TimeProvider time) : IServerTime
{
    private static readonly TimeSpan TimeLimit = TimeSpan.FromSeconds(5); // for both together

    public async Task<long> GetServerTimestamp()
    {
        SameThread.FromHere();
        if (host is null)
            return DeviceTime();

        using var limit = new CancellationTokenSource(TimeLimit, time);
        try
        {
            return await AskHostAsync(host, limit.Token) ?? await AskWorldTimeAsync(limit.Token) ?? DeviceTime();
        }
        catch (Exception network) when (network is HttpRequestException or OperationCanceledException)
        {
            return DeviceTime();
        }
    }

    private long DeviceTime() => time.GetUtcNow().ToUnixTimeMilliseconds();

    private async Task<long?> AskHostAsync(Uri host, CancellationToken stop)
    {
        using var request = new HttpRequestMessage(HttpMethod.Head, host);
        using var answer = await http.SendAsync(request, HttpCompletionOption.ResponseHeadersRead, stop);
        return answer.EnsureSuccessStatusCode().Headers.Date?.ToUnixTimeMilliseconds();
    }

    private async Task<long?> AskWorldTimeAsync(CancellationToken stop)
    {
        if (worldTime is null)
            return null;

        var body = await http.GetByteArrayAsync(new Uri(worldTime, "/api/timezone/Etc/UTC"), stop); // it may name a charset that nobody knows
        var seconds = UnixTime().Match(Encoding.UTF8.GetString(body)).Groups["seconds"].Value;
        return long.TryParse(seconds, NumberStyles.None, CultureInfo.InvariantCulture, out var found) ? found * 1000 : null;
    }

    [GeneratedRegex("\"unixtime\"\\s*:\\s*(?<seconds>[0-9]+)")]
    private static partial Regex UnixTime();
}
