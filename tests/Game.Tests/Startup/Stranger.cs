using System.Net;
using System.Text;
using System.Text.Json.Nodes;
using Velmoor.Server;
using Velmoor.Services.Embedded;

namespace Velmoor.Game.Tests.Startup;

/// <summary>A program that speaks the database's protocol through its open port, as any guest may, and means no good.</summary>
internal sealed class Stranger : IDisposable
{
    /// <summary>What a field may be that it shouldn't: a number at its edges, a text that is too long, something else altogether.</summary>
    public static readonly string[] Edges =
    [
        "-1", "-2147483649", "2147483648", "9007199254740993", "9223372036854775807", "-9223372036854775808", "1e308", "0.5",
        "true", """{"a":{"b":1}}""", "[1,2,3]", "\"<size=900>{0}{1}{\"", Text(300), Text(301), Text(70_000),
    ];

    private readonly HttpClient _http = new();
    private readonly Uri _address;
    private readonly string _token;

    public string Id { get; }

    public Stranger(Uri address)
    {
        _address = address;
        Assert.True(Send(HttpMethod.Post, "v1/accounts:signUp", "{}", out var account));
        (Id, _token) = ((string)account!["localId"]!, (string)account["idToken"]!);
    }

    public static LoopbackServer OpenPort(EmbeddedServer server) => new(server.Connect(TimeProvider.System), port: 0, fault => Assert.Fail(fault));

    public bool Put(string path, JsonNode value) => Send(HttpMethod.Put, $"{path}.json?auth={_token}", value.ToJsonString(), out _);

    public bool Update(JsonObject changes) => Send(HttpMethod.Patch, $".json?auth={_token}", changes.ToJsonString(), out _);

    public bool Delete(string path) => Send(HttpMethod.Delete, $"{path}.json?auth={_token}", null, out _);

    /// <summary>Sends a record with one field after the other spoiled, and keeps each that is taken. So the last one is as bad as it gets.</summary>
    /// <returns>How many were taken.</returns>
    public static int Spoil(string record, string edge, Func<JsonObject, bool> send)
    {
        var taken = 0;
        var worst = JsonNode.Parse(record)!.AsObject();
        foreach (var field in worst.Select(static field => field.Key).Append("Junk").ToList())
        {
            var worse = worst.DeepClone().AsObject();
            worse[field] = JsonNode.Parse(edge);
            if (!send(worse))
                continue;
            worst = worse;
            taken++;
        }

        return taken;
    }

    public void Dispose() => _http.Dispose();

    private static string Text(int length) => $"\"{new string('x', length)}\"";

    private bool Send(HttpMethod method, string path, string? body, out JsonNode? answer)
    {
        using var request = new HttpRequestMessage(method, new Uri(_address, path));
        if (body is not null)
            request.Content = new StringContent(body, Encoding.UTF8, "application/json");
        using var response = _http.Send(request);
        answer = JsonNode.Parse(response.Content.ReadAsStream());
        Assert.True(response.StatusCode < HttpStatusCode.InternalServerError, $"{method} {path}: {response.StatusCode}");
        return response.IsSuccessStatusCode;
    }
}
