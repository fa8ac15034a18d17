using System.Net;

namespace Velmoor.Services.Embedded;

/// <summary>What can go wrong between a game and its services.</summary>
public sealed class Faults
{
    /// <summary>How long every answer takes.</summary>
    public TimeSpan Delay { get; set; }

    /// <summary>No request gets through.</summary>
    public bool IsOffline { get; set; }

    /// <summary>Requests take effect, but their answers never arrive.</summary>
    public bool LosesAnswers { get; set; }

    /// <summary>Every request is answered with this status and has no effect.</summary>
    public HttpStatusCode? Refusal { get; set; }
}
