/*
 * Plays one account in two games that share an embedded server, and counts the seeds that end in a
 * fault. For each seed, Home signs up on the desk and hands it to a RestlessPlayer, one of whose
 * whims suspends the desk and plays the same account on a second GameHost. Between spells the desk
 * gets a good line again and a WayBack must bring it into play. If the phone deleted the account,
 * the server's database is searched for leftovers once the desk is closed. Exceptions logged on
 * either device also count as faults.
 */
using Microsoft.Data.Sqlite;
using Velmoor.Engine.Input;
using Velmoor.Engine.Ui;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Levels;
using Velmoor.Game.Save;
using Velmoor.Game.Startup;
using Velmoor.Game.Startup.Records;
using Velmoor.Game.Tests.Startup;
using Velmoor.Game.Ui;
using Velmoor.Services;
using Velmoor.Services.Embedded;

namespace Velmoor.Game.Tests.Restless;

/// <summary>One account, played at random on two devices in turn, with bad lines, midnights and deletions.</summary>
public class TwoDeviceTests(ITestOutputHelper output)
{
    private const string Email = "mira@mill.example", Password = "blue door";
    private const int FramesInSpell = 4000;

    private static readonly IReadOnlyList<int> Starts = [1, 2, 4, 6, 8, 11, 20, 45, 120, 206];

    /// <summary>RESTLESS_SEEDS=7-7 plays one game again.</summary>
    [Fact(Explicit = true)]
    public void Two_hundred_games_end_in_play_or_in_a_screen_that_says_what_to_do()
    {
        // Both bounds are needed and both are played: "3-5" gives seeds 3, 4 and 5.
        var range = Array.ConvertAll((Environment.GetEnvironmentVariable("RESTLESS_SEEDS") ?? "1-200").Split('-'), int.Parse);
        var faults = 0;
        for (var seed = range[0]; seed <= range[1]; seed++)
        {
            using var home = new Home(seed);
            var fault = home.Play();
            faults += fault is null ? 0 : 1;
            output.WriteLine($"seed {seed}: {home}. {fault}");
        }

        // Checked only after the whole range, so one bad seed doesn't keep the later ones from
        // being played and reported.
        Assert.Equal(0, faults);
    }

    /// <summary>A desk, a phone, and the server between them. The desk sleeps while the phone is played.</summary>
    private sealed class Home : IDisposable
    {
        private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("velmoor");
        /// <summary>
        /// Exceptions that were logged and not thrown, from desk and phone alike; Play reads them
        /// at the end.
        /// </summary>
        private readonly List<string> _exceptions = [];
        private readonly Random _chance;
        private readonly int _seed;
        private readonly EmbeddedServer _server;
        private string _account = "";
        private int _visits;
        private bool _isDeleted;

        public Home(int seed)
        {
            (_seed, _chance) = (seed, new Random(seed));
            _server = new EmbeddedServer(new TimeOfWhoAsks(), _folder.FullName);
        }

        public override string ToString() => $"{_visits} visits{(_isDeleted ? ", deleted" : "")}";

        public void Dispose()
        {
            // The server goes first, because its database lies in the folder that is deleted next.
            _server.Dispose();
            _folder.Delete(recursive: true);
        }

        /// <returns>What went wrong.</returns>
        public string? Play()
        {
            // The remainder picks the mission: seed 13 with ten starts gives index 3, which is
            // mission 6.
            var start = Starts[_seed % Starts.Count];
            var desk = MissionScene.Play(start, OptionsAt(null));
            desk.Await(HostedServices.Accounts.SignUpAsync(Email, Password));
            // Kept here because the search for leftovers runs after the desk is disposed.
            _account = SaveHandler.UserGuid;
            var player = new RestlessPlayer(desk, _seed, (40, () => PlayOnPhone(desk)));
            var failure = Record.Exception(() =>
            {
                for (var spell = 0; spell < 2 && !desk.WantsToQuit; spell++)
                {
                    player.Play(FramesInSpell);
                    if (!desk.WantsToQuit)
                        GoOnPlaying(desk);
                }
            });
            // After a failure the right side isn't evaluated, so the next line does the closing.
            // Without one, the game is closed here so that an exception on closing counts, and
            // Dispose is then called a second time, which it has to bear.
            failure ??= Record.Exception(desk.Dispose);
            desk.Dispose();
            if (_isDeleted && failure is null)
                failure = Record.Exception(CheckNothingIsLeft);
            // Comes last, so a thrown failure keeps its place as the reported one.
            if (_exceptions.Count > 0)
                failure ??= new InvalidOperationException(string.Join('\n', _exceptions));
            return failure is null ? null : $"From mission {start}: {failure}\n{player.LastDeeds}";
        }

        /// <summary>
        /// Null keeps the default start time, for the desk; the phone passes the desk's present
        /// time, so that both devices begin a visit at the same moment.
        /// </summary>
        private GameOptions OptionsAt(DateTime? now)
        {
            var options = new GameOptions { Seed = _seed, FailsOnErrors = false }; // refusals are logged as errors, for support
            return options with
            {
                StartUtc = now ?? options.StartUtc,
                Begin = _ =>
                {
                    // Both games connect to the one server object, which is what makes them two
                    // devices of one account.
                    HostedServices.Connect(new ServiceSettings(), server: _server);
                    Log.Listen(KeepException);
                },
            };
        }

        private void KeepException(LogLine line)
        {
            if (line.Level == LogLevel.Exception)
                _exceptions.Add($"{line.About}: {line.Text}\n{line.Stack}");
        }

        /// <summary>
        /// Runs as a whim in the middle of the desk's own play, so the desk may have unsent changes
        /// when the phone signs in.
        /// </summary>
        private void PlayOnPhone(GameHost desk)
        {
            // With the account gone the phone could no longer sign in.
            if (_isDeleted)
                return;

            _visits++;
            var (now, deletes, seed) = (Time.UtcNow, _chance.Next(6) == 0, _chance.Next());
            var passed = TimeSpan.Zero;
            Devices.PlayOnAnother(() =>
            {
                using var phone = new GameHost(OptionsAt(now));
                phone.Await(HostedServices.Accounts.SignInAsync(Email, Password));
                Scene.Load(BootScene.Name);
                phone.RunUntil(() => Starting.OffersStart);
                phone.Tap("Start");
                new RestlessPlayer(phone, seed).Play(_chance.Next(1000));
                phone.Run(10f); // a late answer may still bring a reward
                new WayBack(phone).Walk();
                if (deletes)
                    Delete(phone);
                // Read while the phone still runs, since Time follows the game that is being
                // played.
                passed = Time.UtcNow - now;
            });
            // The desk catches up in a single step: 90 seconds on the phone become one step of 90
            // seconds, and a phone clock turned back by a day gives 0.
            desk.Step(Math.Max(0f, (float)passed.TotalSeconds)); // the phone's clock may have been turned back, but no time runs backwards
        }

        private static void GoOnPlaying(GameHost desk)
        {
            (Line.IsOffline, Line.LosesAnswers, Line.Delay) = (false, false, TimeSpan.Zero);
            // Gives the flush something to send even if the desk has no other change waiting.
            SaveHandler.Set(PlayerSaveData.GetPlayerSaveData()!);
            desk.Await(SaveHandler.FlushPendingWritesAsync()); // what is refused now brings the news of the other device
            desk.Run(10f);
            new WayBack(desk).Walk();
        }

        private void Delete(GameHost phone)
        {
            if (!QuietMoment.IsNow) // the last frame has brought a new week's choice
                new WayBack(phone).Walk();
            UIController.PopupUI(Template.Named("SettingView"), UILayers.Screens);
            phone.Run(0.5f);
            phone.Press("DeleteAccount");
            phone.RunUntil(() => phone.WantsToQuit);
            // The button has to be held until the game quits, so the finger is lifted only now.
            Controls.ReleaseAll();
            _isDeleted = true;
        }

        /// <summary>But for a session: a claim that was on its way may leave one, and the game takes an account with nothing else for empty.</summary>
        private void CheckNothingIsLeft()
        {
            // Without pooling the file is let go on dispose, so that the folder can be deleted
            // afterwards. Single also demands that exactly one such database exists.
            using var store = new SqliteConnection($"Data Source={_folder.GetFiles("services.db", SearchOption.AllDirectories).Single().FullName};Mode=ReadOnly;Pooling=False");
            store.Open();
            using var query = store.CreateCommand();
            // In SQLite's glob a star also matches slashes, so paths of any depth under the
            // account are found.
            query.CommandText = "select path from nodes where path glob 'users/' || $account || '/*' and path not glob '*/Session/*'";
            query.Parameters.AddWithValue("$account", _account);
            using var rows = query.ExecuteReader();
            var left = new List<string>();
            while (rows.Read())
                left.Add(rows.GetString(0));
            Assert.Empty(left);
        }
    }

    /// <summary>The devices take turns, and each finds the server in its own time.</summary>
    private sealed class TimeOfWhoAsks : TimeProvider
    {
        private DateTimeOffset _last = new GameOptions().StartUtc!.Value;

        /// <summary>
        /// Remembers the time of the running game and repeats it while none runs, as between
        /// closing one device and resuming the other.
        /// </summary>
        public override DateTimeOffset GetUtcNow() => _last = GameHost.IsRunning ? GameHost.Current.Clock.GetUtcNow() : _last;
    }
}
