using System.Text.Json;
using System.Text.Json.Serialization;
using Velmoor.Services.Embedded;

namespace Velmoor.Services;

/// <summary>
/// Addresses and keys of a hosted project, from <c>content/settings/services.json</c>. Blank ones are answered inside
/// the game, which then needs nothing set up.
/// </summary>
[JsonUnmappedMemberHandling(JsonUnmappedMemberHandling.Disallow)]
public sealed record ServiceSettings
{
    /// <summary>For who has given another.</summary>
    public const string SafeAddress = "an address that begins with https://, or with http://127.0.0.1";

    /// <summary>Keeps the players' accounts.</summary>
    public string DatabaseUrl { get; init; } = "";

    public string TestDatabaseUrl { get; init; } = "";

    /// <summary>Where operators announce and close; blank is the same database.</summary>
    public string ServerSettingsDatabaseUrl { get; init; } = "";

    /// <summary>Signs players in; blank is the database's own address, where another running game may answer.</summary>
    public string AccountsUrl { get; init; } = "";

    /// <summary>Renews sign-ins; blank is the address of the accounts.</summary>
    public string TokensUrl { get; init; } = "";

    public string ApiKey { get; init; } = "";

    /// <summary>Any web host whose clock is right; blank trusts the device's.</summary>
    public string TimeUrl { get; init; } = "";

    /// <summary>Asked when that host sends no date.</summary>
    public string WorldTimeUrl { get; init; } = "";

    /// <summary>Whether analytics and crash reports are written, to a file on the player's machine.</summary>
    public bool KeepsReports { get; init; } = true;

    /// <summary>What operators publish where no project is set: <c>database-nodes.json</c> beside that file. Other games never read it.</summary>
    [JsonIgnore]
    public string? OperatorFile { get; private init; }

    [JsonIgnore]
    public bool IsInsideGame => DatabaseUrl.Length == 0;

    /// <summary>Whether accounts lie on the test server.</summary>
    [JsonIgnore]
    public bool ShouldUseTestDatabase => TestDatabaseUrl.Length > 0 && TestDatabaseUrl.Equals(DatabaseUrl, StringComparison.OrdinalIgnoreCase);

    /// <exception cref="InvalidDataException">The file holds a mistake, which the message names.</exception>
    public static ServiceSettings Read(string file)
    {
        if (!File.Exists(file))
            return new ServiceSettings();

        try
        {
            var settings = JsonSerializer.Deserialize<ServiceSettings>(File.ReadAllText(file), ServiceJson.Options) ?? throw new JsonException();
            settings.Check();
            return settings with { OperatorFile = Path.Combine(Path.GetDirectoryName(file)!, "database-nodes.json") };
        }
        catch (Exception mistake) when (mistake is JsonException or FormatException)
        {
            throw new InvalidDataException($"{Path.GetFileName(file)}: {mistake.Message}", mistake);
        }
    }

    /// <summary>The same project with its database elsewhere, or another running game, which then answers everything.</summary>
    public ServiceSettings WithDatabase(string url)
    {
        var isProject = Uri.TryCreate(url, UriKind.Absolute, out var address) && !address.IsLoopback;
        var there = this with
        {
            DatabaseUrl = url,
            ServerSettingsDatabaseUrl = "",
            AccountsUrl = isProject ? AccountsUrl : "",
            TokensUrl = isProject ? TokensUrl : "",
        };
        there.Check();
        return there;
    }

    /// <summary>The same, with what blank addresses stand for.</summary>
    public ServiceSettings FillBlanks()
    {
        var database = IsInsideGame ? EmbeddedHandler.Address.AbsoluteUri : DatabaseUrl;
        var accounts = AccountsUrl.Length > 0 ? AccountsUrl : database;
        return this with
        {
            DatabaseUrl = database,
            ServerSettingsDatabaseUrl = ServerSettingsDatabaseUrl.Length > 0 ? ServerSettingsDatabaseUrl : database,
            AccountsUrl = accounts,
            TokensUrl = TokensUrl.Length > 0 ? TokensUrl : accounts,
        };
    }

    /// <summary>Tokens and passwords travel to such an address, so nobody may listen on the way.</summary>
    public static bool IsSafe(string address) =>
        Uri.TryCreate(address, UriKind.Absolute, out var url) && (url.Scheme == "https" || (url.Scheme == "http" && url.IsLoopback));

    /// <exception cref="FormatException">An address can't be used.</exception>
    internal void Check()
    {
        string[] addresses = [DatabaseUrl, TestDatabaseUrl, ServerSettingsDatabaseUrl, AccountsUrl, TokensUrl, TimeUrl, WorldTimeUrl];
        foreach (var address in addresses.Where(address => address.Length > 0))
        {
            if (!IsSafe(address))
                throw new FormatException($"found \"{address}\", expected {SafeAddress}");
        }

        if (IsInsideGame && AccountsUrl.Length > 0)
            throw new FormatException("accountsUrl is set, but databaseUrl is not: one project has to answer both");
    }
}
