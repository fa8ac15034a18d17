using Velmoor.Services.Embedded;

namespace Velmoor.Services.Tests;

/// <summary>The way to the embedded services inside the process.</summary>
internal sealed class Line(EmbeddedHandler services) : IDisposable
{
    public Uri Address => EmbeddedHandler.Address;
    public HttpClient Http { get; } = new(services) { Timeout = Timeout.InfiniteTimeSpan };

    public void Dispose() => Http.Dispose();
}
