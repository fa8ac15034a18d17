/*
 * Plays a contest between camps in several games on one embedded server, and checks that stored
 * scores, totals, ranks, results and mail agree. The test hands its work to a Device through Do,
 * Ask or Begin, so that static names such as Camp, Line and MissionScene mean the game in which
 * the delegate runs. Time moves where Pass or PassWeek advance the shared clock and step the
 * running games. Each week takes the same path: kills on bad lines, a change of device, the
 * comparison of scores, the turn of the week, the results and a new choice of camp.
 */
using Velmoor.Game.CampCombat;
using Velmoor.Game.CampCombat.Records;
using Velmoor.Game.CampCombat.Scores;
using Velmoor.Game.CampCombat.Views;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Mail;
using Velmoor.Game.Save;
using Velmoor.Game.Shop.Offers;
using Velmoor.Services.Embedded;
using static Velmoor.Game.Tests.CampCombat.Contest;

namespace Velmoor.Game.Tests.CampCombat;

/// <summary>Six games step side by side on one database, each on its own thread and its own bad line.</summary>
public sealed class SeveralGamesTests : IDisposable
{
    private const int Players = 5; // the sixth game is a second device of the first player

    private readonly ServerClock _time = new() { Now = Monday.AddHours(12) };
    private readonly EmbeddedServer _server;
    private readonly List<Device> _devices = [.. Enumerable.Range(0, Players + 1).Select(_ => new Device())];
    /// <summary>
    /// Also keeps a device that its player has left, so it can hold more than the list of players.
    /// </summary>
    private readonly List<Device> _running = [];

    /// <summary>
    /// A field initializer cannot read another instance field, so the server gets its clock here.
    /// </summary>
    public SeveralGamesTests() => _server = new EmbeddedServer(_time);

    public void Dispose()
    {
        // The games close first, so that none of them loses its server while it still runs.
        _devices.ForEach(device => device.Dispose());
        _server.Dispose();
    }

    /// <summary>
    /// Explicit cases run only on request. In the first case each player has four rounds, with one
    /// restart in round 3, and the first player is credited with 6 kills: 4 here and 2 on the other
    /// device.
    /// </summary>
    [Theory]
    [InlineData(1, 1, 4)]
    [InlineData(2, 2, 12, Explicit = true)]
    [InlineData(3, 2, 12, Explicit = true)]
    [InlineData(4, 2, 12, Explicit = true)]
    public void Every_coin_counts_once_and_all_see_the_same_result(int seed, int weeks, int killsEach)
    {
        // Troubles and restarts draw from the same seeded source, so one more draw shifts all that
        // follow.
        var luck = new Random(seed);
        // A list of its own: ChangeDevice replaces an entry here, while _devices keeps all six.
        var players = _devices[..Players];
        players.ForEach(Start);
        PassUntil(() => MissionScene.IsPlaying);
        var mails = players.Select(_ => new List<(string, int)>()).ToList();

        for (var week = 0; week < weeks; week++)
        {
            // Read before the week turns, because the closed season is asked for by this key
            // afterwards.
            var season = players[0].Ask(_ => Camp.SeasonKey);
            var dropped = new long[Players];
            PlayOnBadLines(players, luck, killsEach, dropped);
            var left = ChangeDevice(players, dropped);

            var members = players.ConvertAll(device => device.Ask(game => game.StoredMember()!));
            // A coin sent again after a lost answer would make a score too high, and so would the
            // gold of the abandoned device, which is left out of dropped.
            Assert.Equal(dropped, members.Select(member => member.Score));
            var sum = members.Aggregate(new CampCombatTotals(), (totals, member) => totals.Plus(member.CampKey, member.Score));
            Assert.All(players, device => Assert.Equal(sum, device.Ask(_ => Camp.Totals)));

            var result = sum.FinalizeResult();
            for (var i = 0; i < Players; i++)
            {
                var (camp, id) = (members[i].CampKey, players[i].Ask(_ => SaveHandler.UserGuid));
                var entry = players[i].Ask(game => game.Await(Camp.Repository.GetTopAsync(season, camp))).Single(row => row.PlayerGuid == id);
                Assert.Equal(dropped[i], entry.Score);
                mails[i].Add(($"campcombat_{season}_CampCombat_Rank", entry.Rank));
                if (camp == result.Winner)
                    mails[i].Add(($"campcombat_{season}_CampCombat_CampWin", 0));
            }

            PassWeek(firstToWake: left);
            Start(players[1]); // one was closed over the weekend
            PassUntil(() => Scene.Find<CampCombatResultPopup>() is not null);
            for (var i = 0; i < Players; i++)
            {
                Assert.Equal(result, players[i].Ask(game => game.Await(Camp.GetSeasonResultAsync(season))));
                var camp = i % 2 == 0 ? "blue" : "red";
                players[i].Do(game => game.Get<CampCombatResultPopup>().Dismiss());
                players[i].Do(_ => Camp.SelectFromProp(camp));
            }

            PassUntil(() => MissionScene.IsPlaying && Camp is { NeedsSelection: false, Busy: false });
        }

        Pass(seconds: 5); // the mail is delivered in the background
        for (var i = 0; i < Players; i++)
        {
            var received = players[i].Ask(_ => MailSaveData.GetActiveMails()).Select(mail => (mail.KEY, mail.RewardRank));
            // Sorted, since the order of delivery does not matter; a mail that came twice would
            // still make the lists differ.
            Assert.Equal(mails[i].Order(), received.Order());
        }
    }

    private void PlayOnBadLines(List<Device> players, Random luck, int rounds, long[] dropped)
    {
        for (var round = 0; round < rounds; round++)
        {
            for (var i = 0; i < Players; i++)
            {
                // Of six equally likely values, 0 cuts the line, 1 and 2 lose the answers, 3
                // delays by 14 seconds, which outlasts the 5 seconds of a round, and 4 and 5 leave
                // the line sound.
                var trouble = luck.Next(6);
                dropped[i] += players[i].Ask(_ =>
                {
                    (Line.IsOffline, Line.LosesAnswers, Line.Delay) = (trouble == 0, trouble is 1 or 2, TimeSpan.FromSeconds(trouble == 3 ? 14 : 0));
                    return Kill("Wolf");
                });
            }

            Pass(seconds: 5);
            if (round % 6 == 3)
            {
                Start(players[luck.Next(Players)]);
                PassUntil(() => MissionScene.IsPlaying);
            }
        }

        players.ForEach(device => device.Do(_ => (Line.IsOffline, Line.LosesAnswers, Line.Delay) = (false, false, TimeSpan.Zero)));
        // Scores can be compared to the coin only when no journal has anything left to send.
        PassUntil(() => CampJournal.Load().Scores.Count == 0);
    }

    /// <summary>The first player leaves gold behind on a device without a line, and plays on at another.</summary>
    /// <returns>The device that was left.</returns>
    private Device ChangeDevice(List<Device> players, long[] dropped)
    {
        // Six devices less five players leave exactly one. In a second week it is the device that
        // was left in the first.
        var (left, other) = (players[0], _devices.Except(players).Single());
        left.Do(_ => Line.IsOffline = true);
        left.Ask(_ => Kill("Wolf"));
        var signIn = Directory.GetFiles(Path.Combine(left.Folder, "services"), "account-*.json").Single();
        var there = Directory.CreateDirectory(Path.Combine(other.Folder, "services"));
        // Must be in place before the start, so that the other device opens with the same account.
        File.Copy(signIn, Path.Combine(there.FullName, Path.GetFileName(signIn)), overwrite: true);

        Start(players[0] = other);
        PassUntil(() => MissionScene.IsPlaying);
        dropped[0] += other.Ask(_ => Kill("Wolf") + Kill("Wolf"));
        // Announced before the line returns, since the write can fail in any frame that Pass then
        // plays.
        left.Do(game => game.Expect("Firebase write failed"));
        left.Do(_ => Line.IsOffline = false);
        Pass(seconds: 25);
        Assert.True(left.Ask(_ => AccountSessionManager.AreWritesSuspended));
        return left;
    }

    /// <summary>One device has the new week to itself for a moment, so that no race of threads decides who delivers the mail.</summary>
    private void PassWeek(Device firstToWake)
    {
        _running.ForEach(device => device.Do(_ => PopupBundleManager.Instance?.BundleDatas = [])); // no present for the absence in the way
        _time.Now += TimeSpan.FromSeconds(CampCombatSeason.WeekSeconds);
        firstToWake.Do(game => game.Step(CampCombatSeason.WeekSeconds));
        firstToWake.Do(game => game.Run(1f));
        Task.WaitAll(_running.Except([firstToWake]).Select(device => device.Begin(game => game.Step(CampCombatSeason.WeekSeconds))));
    }

    private void Start(Device device)
    {
        device.Start(_server, _time.Now);
        // A device listed twice would be stepped twice in each frame, and its game would run ahead
        // of the clock.
        if (!_running.Contains(device))
            _running.Add(device);
    }

    private void Pass(long seconds, int? frames = null)
    {
        // Two frames a second unless told otherwise: 5 seconds make 10 frames of 0.5, and 1 second
        // in 4 frames makes steps of 0.25. A frame ends when all games are through with it.
        var count = frames ?? seconds * 2;
        for (var frame = 0; frame < count; frame++)
        {
            _time.Now += TimeSpan.FromSeconds(seconds) / count;
            Task.WaitAll(_running.Select(device => device.Begin(game => game.Step((float)seconds / count))));
        }
    }

    /// <summary>Until it holds in all games but one that was sent away.</summary>
    private void PassUntil(Func<bool> condition)
    {
        for (var seconds = 0; !_running.TrueForAll(device => device.Ask(_ => AccountSessionManager.AreWritesSuspended || condition())); seconds++)
        {
            // Counts seconds of the shared clock, not of the test run: the condition may fail 200
            // times before the test gives up.
            Assert.True(seconds < 200, "It never came");
            Pass(seconds: 1, frames: 4);
        }
    }
}
