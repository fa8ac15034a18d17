/*
 * Checks that analytics and crash reports end as JSON lines in one ReportFile, and how that file
 * behaves when it grows, is switched off or cannot be written. NewFile opens the same path each
 * time, so a second instance reads what the first one stored. Complaints gather in a list, and
 * time comes from the game's clock.
 */
using System.Text.Json.Nodes;
using Velmoor.Services.Reports;

namespace Velmoor.Services.Tests.Reports;

public sealed class ReportTests : IDisposable
{
    private readonly GameThread _game = new();
    private readonly TemporaryFolder _folder = new();
    private readonly List<string> _complaints = [];

    public void Dispose()
    {
        _game.Dispose();
        _folder.Dispose();
    }

    [Fact]
    public void Events_and_crashes_become_lines_in_one_file()
    {
        var file = NewFile();
        var analytics = new LocalAnalytics(file, _game.Clock);
        analytics.SetUserId("mira");
        analytics.SetDimension(1, "Tier_0");
        analytics.StartTimer("area_session");
        _game.Run(2.5f);

        analytics.SendDesign("first_purchase", 3);
        // The timer ran for 2.5 seconds, so StopTimer gives 2500 milliseconds, and the division
        // and cast leave a score of 2.
        analytics.SendProgression(ProgressionStatus.Fail, (int)(analytics.StopTimer("area_session") / 1000), "Tier_0", "Act_1");
        var crashes = new LocalCrashReporter(file);
        crashes.SetKey("variant", "b");
        crashes.Record(new InvalidOperationException("two\nlines"));

        var lines = NewFile().Lines.Select(line => JsonNode.Parse(line)!).ToList();
        Assert.Equal(3, lines.Count);
        Assert.Equal(("first_purchase", 3f, "mira"), ((string?)lines[0]["design"], (float)lines[0]["value"]!, (string?)lines[0]["user"]));
        Assert.Equal(("Tier_0:Act_1", "Fail", 2), ((string?)lines[1]["progression"], (string?)lines[1]["status"], (int)lines[1]["score"]!));
        Assert.Equal("Tier_0", (string?)lines[1]["dimension1"]);
        Assert.Equal(("b", false), ((string?)lines[2]["keys"]!["variant"], (bool)lines[2]["fatal"]!));
        Assert.Contains("two\nlines", (string?)lines[2]["text"]);
        // The timer was stopped above, so stopping it again yields 0.
        Assert.Equal(0, analytics.StopTimer("area_session"));
    }

    [Fact]
    public void The_file_keeps_the_newest_lines_and_stays_small()
    {
        var file = NewFile();
        var text = new string('x', 100_000);
        for (var i = 0; i < 40; i++)
            file.Add(new JsonObject { ["number"] = i, ["text"] = text });

        var lines = file.Lines;
        // Forty texts of 100,000 characters make 4 million, so old lines must have gone.
        Assert.InRange(lines.Sum(line => line.Length), 1_000_000, 2_500_000);
        Assert.Equal(39, (int)JsonNode.Parse(lines[^1])!["number"]!);
        // Shows that no line is missing in between: with 15 lines kept, the first would be number
        // 25, and 14 equals 39 - 25.
        Assert.Equal(lines.Count - 1, 39 - (int)JsonNode.Parse(lines[0])!["number"]!);
    }

    [Fact]
    public void A_player_can_switch_reports_off_and_a_full_disk_is_told_once()
    {
        var off = new ReportFile(_folder.File("off"), _game.Clock, _complaints.Add) { IsOff = true };
        off.Add([]);
        Assert.False(File.Exists(_folder.File("off")));

        File.WriteAllText(_folder.File("taken"), "");
        // A path below an ordinary file cannot be created, so both writes fail, yet only one
        // complaint may come.
        var broken = new ReportFile(Path.Combine(_folder.File("taken"), "file"), _game.Clock, _complaints.Add);
        broken.Add([]);
        broken.Add([]);
        Assert.Single(_complaints);
    }

    private ReportFile NewFile() => new(_folder.File("reports"), _game.Clock, _complaints.Add);
}
