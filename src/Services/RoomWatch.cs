using System.Net;

namespace Velmoor.Services;

/// <summary>Notices whether the database has room. One that has none still answers whoever reads.</summary>
internal sealed class RoomWatch(HttpMessageHandler way) : DelegatingHandler(way)
{
    private volatile bool _isFull;

    /// <summary>It had no room for what was last sent to it.</summary>
    public bool IsFull => _isFull;

    /// <summary>Only what it answers from now on counts.</summary>
    public void Forget() => _isFull = false;

    protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken stop)
    {
        SameThread.FromHere();
        try
        {
            var answer = await base.SendAsync(request, stop);
            if (request.Method != HttpMethod.Get)
                _isFull = answer.StatusCode == HttpStatusCode.InsufficientStorage;
            return answer;
        }
        catch (HttpRequestException)
        {
            _isFull = false; // nobody knows
            throw;
        }
    }
}
