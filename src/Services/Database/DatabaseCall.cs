using System.Net;

namespace Velmoor.Services.Database;

/// <summary>One request to a database, which may have to be sent several times.</summary>
internal sealed record DatabaseCall(HttpMethod Method, string Path)
{
    /// <summary>As they stand in the address: <c>print=silent</c>.</summary>
    public string Options { get; init; } = "";

    public byte[]? Body { get; init; }

    /// <summary>Asks for the tag that names exactly this value.</summary>
    public bool WantsTag { get; init; }

    /// <summary>Applies only while the node has this tag.</summary>
    public string? NeedsTag { get; init; }

    /// <summary>Whether it does no harm twice, so that it can be sent again when the answer was lost.</summary>
    public bool MayRepeat { get; init; } = true;

    /// <summary>How long to try while there is no network.</summary>
    public TimeSpan TimeLimit { get; init; } = TimeSpan.MaxValue;

    /// <summary>Ends the waiting for an answer, and keeps it from being sent once more.</summary>
    public CancellationToken GivenUp { get; init; }
}

internal sealed record DatabaseAnswer(HttpStatusCode Status, byte[] Body, string? Tag)
{
    /// <summary>False for the page of somebody on the way, such as a login: nothing was read or written then.</summary>
    public required bool IsFromDatabase { get; init; }

    /// <summary>False when somebody else wrote in between.</summary>
    public bool HasApplied => Status != HttpStatusCode.PreconditionFailed;
}
