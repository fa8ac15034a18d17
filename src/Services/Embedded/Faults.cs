using System.Net;

namespace Velmoor.Services.Embedded;

/// <summary>What can go wrong between a game and its services.</summary>
public sealed class Faults
{
    private static readonly TimeSpan Never = TimeSpan.FromDays(30);

    private int _requests;

    /// <summary>How long every answer takes.</summary>
    public TimeSpan Delay { get; set; }

    /// <summary>Requests for a path that holds this text are never answered.</summary>
    public string? SilentPath { get; set; }

    /// <summary>No request gets through.</summary>
    public bool IsOffline { get; set; }

    /// <summary>Requests take effect, but their answers never arrive.</summary>
    public bool LosesAnswers { get; set; }

    /// <summary>Requests are answered with this status and have no effect.</summary>
    public HttpStatusCode? Refusal { get; set; }

    /// <summary>How many requests it takes for one to be refused.</summary>
    public int RefusalInterval { get; set; } = 1;

    /// <summary>Hears of every request that has taken effect, before its answer leaves: the moment to lose a game.</summary>
    public Action<HttpRequestMessage>? TookEffect { get; set; }

    internal TimeSpan DelayOf(HttpRequestMessage request) =>
        SilentPath is not null && request.RequestUri!.AbsolutePath.Contains(SilentPath, StringComparison.Ordinal) ? Never : Delay;

    internal bool RefusesNext() => Refusal is not null && Interlocked.Increment(ref _requests) % RefusalInterval == 0;
}
