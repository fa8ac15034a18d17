/*
 * Takes an HTTP message apart into path, query, token and flags. The constructor refuses a message
 * with an Authorization header, then reads options, path and query, and turns a query that makes
 * no sense into a 400 refusal. Most other properties look into the stored options and headers only
 * when asked. RefusalException carries the status and text with which a request ends.
 */
using System.Net;
using Velmoor.Services.Embedded;

namespace Velmoor.Services.Database.Server;

/// <summary>What a request asks for, with its address taken apart.</summary>
internal sealed class DatabaseRequest
{
    private const string Ending = ".json";

    private readonly HttpRequestMessage _message;
    private readonly Dictionary<string, string> _options;

    /// <summary>All that decides the answer: path, query and sign-in.</summary>
    public string Address { get; }

    public string Path { get; }
    public DataQuery? Query { get; }
    public string? Token => _options.GetValueOrDefault("auth");
    public bool IsShallow => _options.GetValueOrDefault("shallow") == "true";
    public bool IsPretty => _options.GetValueOrDefault("print") == "pretty";
    public bool IsSilent => _options.GetValueOrDefault("print") == "silent";
    public bool WantsStream => _message.Headers.Accept.Any(type => type.MediaType == "text/event-stream");
    public bool WantsTag => Header("X-Firebase-ETag") == "true";
    public bool IsFromVisitor => _message.Options.TryGetValue(EmbeddedHandler.IsFromVisitor, out _);
    public string? NeedsTag => Header("if-match");
    public string? KnowsTag => Header("if-none-match");

    public DatabaseRequest(HttpRequestMessage message)
    {
        _message = message;
        if (message.Headers.Authorization is not null)
            throw new RefusalException(HttpStatusCode.Unauthorized, "Unauthorized request.");

        var address = message.RequestUri!;
        Address = address.PathAndQuery;
        _options = ReadOptions(address);
        Path = PathOf(address);
        try
        {
            Query = DataQuery.Read(_options);
        }
        catch (FormatException error)
        {
            throw RefusalException.Bad(error.Message);
        }

        IncomingData.CheckPath(Path);
    }

    /// <summary>
    /// PathOf cuts off the ending without looking for it, so an address must pass this first.
    /// There, /users/7.json gives users/7, and /.json gives the empty path of the root.
    /// </summary>
    public static bool IsOne(string path) => path.EndsWith(Ending, StringComparison.Ordinal);

    /// <summary>The node that an address names.</summary>
    public static string PathOf(Uri address) => Uri.UnescapeDataString(address.AbsolutePath[..^Ending.Length]).Trim('/');

    /// <summary>
    /// Gets the token without building a request, so neither path nor query is checked.
    /// </summary>
    public static string? TokenOf(Uri address) => ReadOptions(address).GetValueOrDefault("auth");

    /// <summary>
    /// The first of several options with the same name counts; ToDictionary would throw on a
    /// second. Splitting only at the first = keeps later ones in the value, and an option without =
    /// gets an empty text.
    /// </summary>
    private static Dictionary<string, string> ReadOptions(Uri address) =>
        address.Query.TrimStart('?').Split('&', StringSplitOptions.RemoveEmptyEntries)
            .Select(option => option.Split('=', 2))
            .DistinctBy(option => option[0])
            .ToDictionary(option => option[0], option => Uri.UnescapeDataString(option.ElementAtOrDefault(1) ?? ""));

    private string? Header(string name) => _message.Headers.TryGetValues(name, out var values) ? values.First() : null;
}

/// <summary>Ends a request with this answer. Nothing of it is kept.</summary>
internal sealed class RefusalException(HttpStatusCode status, string message) : Exception(message)
{
    /// <summary>
    /// Other refusals answer 401 too, so it takes this text to tell an expired token apart.
    /// </summary>
    public const string ExpiredToken = "Auth token is expired";

    public HttpStatusCode Status => status;

    public static RefusalException Expired() => new(HttpStatusCode.Unauthorized, ExpiredToken);

    public static RefusalException Denied() => new(HttpStatusCode.Unauthorized, "Permission denied");

    public static RefusalException TooLong() => new(HttpStatusCode.RequestEntityTooLarge, "There is too much for one answer");

    public static RefusalException Bad(string message) => new(HttpStatusCode.BadRequest, message);
}
