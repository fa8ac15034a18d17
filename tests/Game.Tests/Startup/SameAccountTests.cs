using System.Text.Json.Nodes;
using System.Text.RegularExpressions;
using Velmoor.Engine.Ui;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Save;
using Velmoor.Game.Startup;
using Velmoor.Game.Startup.Damage;
using Velmoor.Game.Startup.Records;
using Velmoor.Game.Startup.Views;
using Velmoor.Services.Embedded;
using Velmoor.Tests;

namespace Velmoor.Game.Tests.Startup;

/// <summary>By whatever way a player comes to an account, and whatever has happened to it meanwhile, they find the same.</summary>
public sealed partial class SameAccountTests : IDisposable
{
    private const int Mission = 20, LaterMission = 30;
    private const string NeededToPlay = "PlayerSave PartySave HeroSaves";

    private readonly DirectoryInfo _folders = Directory.CreateTempSubdirectory("velmoor");
    private readonly string _folder;
    private readonly string _account;

    public SameAccountTests()
    {
        _folder = _folders.CreateSubdirectory("before").FullName;
        using var game = MissionScene.Play(Mission, At(_folder));
        _account = $"users/{SaveHandler.UserGuid}";
    }

    private enum WayIn
    {
        Start,
        SecondWindow,
        Takeover,
        DamagedFile,
        ServedFolder,
    }

    private static IEnumerable<string> Kinds => Marked.Types<SavedInAttribute>().Select(kind => SavePaths.GetCategoryName(kind).TrimEnd('/'));

    private static bool IsTold => Scene.Find<SplashScreen>() is { MessagePanel.Active: true };

    public void Dispose() => _folders.Delete(recursive: true);

    [Fact]
    public void Records_that_changed_meanwhile_are_found()
    {
        JsonObject later;
        using (var game = MissionScene.Play(LaterMission))
            later = ReadAccount(game, $"users/{SaveHandler.UserGuid}");

        var found = EnterEveryWay(server =>
        {
            foreach (var kind in Kinds)
                server.Publish($"{_account}/{kind}", later[kind]?.ToJsonString() ?? "null");
        });
        Assert.Contains($"\"ID\": {LaterMission}", found);
    }

    [Fact]
    public void Records_that_are_missing_are_made_anew() => EnterEveryWay(server =>
    {
        foreach (var kind in Kinds.Except(NeededToPlay.Split(' ')))
            server.Publish($"{_account}/{kind}", "null");
    });

    [Theory]
    [InlineData("MailSaves", "{")] // others write there, and may keep the player from nothing
    [InlineData("Currency", "The account server did not respond in time.")]
    public void Records_that_cannot_be_had_stop_everybody_or_nobody(string silentKind, string expected) =>
        Assert.StartsWith(expected, EnterEveryWay(_ => { }, silentKind));

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_window_at_its_title_learns_who_plays_in_another(bool hasPlayedBefore)
    {
        const string email = "mira@mill.example";
        var folder = hasPlayedBefore ? _folder : _folders.CreateSubdirectory("new").FullName;
        var player = "";
        using var window = Starting.AtSplash(At(folder));
        Devices.PlayOnAnother(() =>
        {
            using var other = Starting.Playing(At(folder));
            other.Await(HostedServices.Accounts.SignUpAsync(email, "blue door"));
            player = SaveHandler.UserGuid;
        });

        window.PressStart(); // and nobody is asked whose game it is

        Assert.Equal((player, email), (SaveHandler.UserGuid, PlayerSaveData.GetPlayerSaveData()!.Email));
    }

    [Fact(Explicit = true)] // each by itself, in some hundred games: for changes to the ways in
    public void No_single_missing_or_silent_record_makes_a_difference()
    {
        foreach (var kind in Kinds.Where(kind => kind != "PlayerSave")) // without it nobody can say whose game lies in a folder
        {
            EnterEveryWay(server => server.Publish($"{_account}/{kind}", "null"));
            EnterEveryWay(_ => { }, silentKind: kind);
        }
    }

    private static GameOptions At(string folder) => new() { DataFolder = folder, FailsOnErrors = false };

    /// <param name="meddle">What happens to the account before the player comes.</param>
    /// <param name="silentKind">Its records are never answered.</param>
    /// <returns>What the player finds, or is told.</returns>
    private string EnterEveryWay(Action<EmbeddedServer> meddle, string? silentKind = null)
    {
        var expected = Enter(WayIn.Start, meddle, silentKind);
        foreach (var way in Enum.GetValues<WayIn>())
            Assert.Equal([$"{way}", .. expected.Split('\n')], [$"{way}", .. Enter(way, meddle, silentKind).Split('\n')]);
        return expected;
    }

    private string Enter(WayIn way, Action<EmbeddedServer> meddle, string? silentKind)
    {
        var folder = KilledGames.Copy(_folder, _folders.CreateSubdirectory(Guid.NewGuid().ToString("N")));
        if (way is WayIn.SecondWindow or WayIn.Takeover)
        {
            using var window = way == WayIn.Takeover ? Starting.Playing(At(folder)) : Starting.AtSplash(At(folder));
            Devices.PlayOnAnother(() => Starting.Playing(At(folder)).Dispose());
            Meddle(folder, meddle);
            window.RunUntil(() => Starting.OffersStart, withinSeconds: 60f, what: "The news of the other window");
            return PressStart(window, silentKind);
        }

        Meddle(folder, meddle);
        if (way == WayIn.DamagedFile)
            DamagedFile.Harm(Path.Combine(folder, "services/services.db"), Damage.Emptied);
        if (way == WayIn.ServedFolder)
            Serve(folder);
        using var game = Starting.AtSplash(At(folder));
        return PressStart(game, silentKind);
    }

    private static void Meddle(string folder, Action<EmbeddedServer> meddle)
    {
        using var server = new EmbeddedServer(TimeProvider.System, folder);
        meddle(server);
    }

    /// <summary>A friend has played on the folder. And its own player's sign-in is gone, so one might be taken for the other.</summary>
    private static void Serve(string folder)
    {
        using var server = new EmbeddedServer(TimeProvider.System, folder);
        using var port = Stranger.OpenPort(server);
        using var friend = new Stranger(port.Address);
        Assert.True(friend.Put($"users/{friend.Id}/PlayerSave/Player/LastOnline", long.MaxValue));
        foreach (var signIn in Directory.GetFiles(folder, "account-*.json", SearchOption.AllDirectories))
            File.Delete(signIn);
    }

    private string PressStart(GameHost game, string? silentKind)
    {
        Line.SilentPath = silentKind;
        game.Run(0.5f);
        game.Tap("Start");
        game.RunUntil(HasEntered, withinSeconds: 60f, what: "The way in");
        if (IsTold)
            return Starting.Message.Split(" / ")[0]; // up to the time

        Line.SilentPath = null;
        game.Run(1f);
        game.Await(SaveHandler.FlushPendingWritesAsync());
        var account = ReadAccount(game, _account);
        account.Remove("Session");
        account.Remove("GARecords"); // they count the starts
        account["DailyMissionSave"] = account["DailyMissionSave"]!.AsObject().Count; // drawn by lot
        return Moment().Replace(account.ToString(), "a moment");
    }

    private static bool HasEntered()
    {
        Scene.Find<DamagedSaveView>()?.PlayOn.Click();
        return IsTold || (MissionScene.IsPlaying && !SessionGuard.IsAwaitingRemoteKickResume);
    }

    private static JsonObject ReadAccount(GameHost game, string path) =>
        JsonNode.Parse(game.Await(HostedServices.Database.Root().Child(path).ReadAsync()).RawJson)!.AsObject();

    [GeneratedRegex(@"\b1[0-9]{9,12}\b")]
    private static partial Regex Moment();
}
