/*
 * Tries the database's access rules from the side of different players, by sending real requests
 * through a Line to an embedded database. As(who) gives a reference that carries that player's
 * token, and IsAllowed turns the outcome into true or false. The constructor writes Mira's save,
 * her camp membership and a board entry, on which the later checks depend. Most theories take a
 * valid record and change a few fields with Changed, so that a refusal can be traced to that
 * change. Server and clients share a clock that the tests set to reach the end of a season.
 */
using System.Text.Json.Nodes;
using Microsoft.Extensions.Time.Testing;
using Velmoor.Services.Database;
using Velmoor.Services.Database.Server;
using Velmoor.Services.Embedded;

namespace Velmoor.Services.Tests.Database;

/// <summary>What the game's own rules let a player do. Mira's save belongs to her; Odo is somebody else.</summary>
public sealed class AccessTests : IDisposable
{
    /// <summary>
    /// The season begins on 15 January 2027 at 08:00 UTC and lasts 604,800 seconds, which is seven
    /// days.
    /// </summary>
    private const long Season = 1_800_000_000, SeasonEnd = Season + 604_800;

    /// <summary>
    /// The key of a prize mail names the board entry that earned it, with underscores for the
    /// colons: "endless_dungeon:rookie", "2026-10-d19:v1" and "mira" become one text. It has to
    /// agree with OwnEntry below, which the constructor creates.
    /// </summary>
    private const string Prize = "leaderboard_endless_dungeon_rookie_2026-10-d19_v1_mira";
    private const string Board = "endless_dungeon:rookie";
    private const string OwnEntry = $"leaderboards/{Board}/2026-10-d19:v1/entries/mira";

    private const string Mail = $$"""
        {"KEY":"{{Prize}}","Title":"MailBox/Leaderboard/Endless","Desc":"","RewardRank":1,"Type":3,"RewardItems":"Gems(300)",
         "RewardViewID":2,"CreatedAtUnix":1800000000,"ExpireAtUnix":1802592000,"Claimed":false}
        """;

    /// <summary>
    /// RankKey is made of other fields: 1,000,000 minus EndlessRunLevel in six digits, then
    /// CompletedAtUnix, then the player. Level 12 gives 999988. Higher levels get smaller keys, so
    /// they come first in ascending order.
    /// </summary>
    private const string Entry = """
        {"PlayerGuid":"odo","PlayerName":"Odo","Score":11,"HighestDefeatedEnemyLevel":11,"RankKey":"999988_1800000000_odo","Rank":0,
         "CompletedAtUnix":1800000000,"RunDurationSeconds":90,"SeasonId":"s","BoardId":"b","EndlessRunLevel":12,"LoadoutSnapshot":{"HeroId":2,"EquippedSkills":[{"SkillId":200}],"EquippedUniques":[{"Tier":2,"Affixes":[{"Key":"Sting"}]}]}}
        """;

    private readonly FakeTimeProvider _clock = new(DateTimeOffset.FromUnixTimeSeconds(Season));
    private readonly EmbeddedStore _store = new();
    private readonly EmbeddedDatabase _database;
    private readonly Line _line;

    public AccessTests()
    {
        _database = new EmbeddedDatabase(_store, new Tokens(null), _clock);
        _line = new Line(new EmbeddedHandler(_clock, _database));
        // These writes pass through the rules as Mira herself. Wait throws if one is refused, so
        // no test goes on without its fixtures.
        As("mira").Child("users/mira/PlayerSave/Player").SetRawJsonAsync("""{"Level":3}""").Wait();
        // Sequence 4 and score 0 are the starting point of the camp tests: the next submission
        // that counts has sequence 5.
        As("mira").Child($"users/mira/CampCombatMembership/{Season}").SetValueAsync(Membership(sequence: 4, score: 0)).Wait();
        WriteEntryOfMiraAsync("2026-10-d19:v1").Wait();
    }

    public void Dispose()
    {
        _line.Dispose();
        _store.Dispose();
    }

    /// <summary>
    /// The forged token opens no player's data, yet public places such as ServerStatus can still be
    /// read with it.
    /// </summary>
    [Theory]
    [InlineData("mira", "users/mira/PlayerSave", true)]
    [InlineData("odo", "users/mira/PlayerSave", false)]
    [InlineData("odo", "users/nobody/PlayerSave", true)] // which tells that nobody is there
    [InlineData("forged", "users/mira", false)]
    [InlineData(null, "users/mira", false)]
    [InlineData(null, "users", false)]
    [InlineData("mira", "", false)]
    [InlineData("odo", "leaderboards/endless/season:1/entries", true)]
    [InlineData("forged", "ServerStatus", true)]
    public async Task Reading(string? who, string path, bool isAllowed) =>
        Assert.Equal(isAllowed, await IsAllowed(As(who).Child(path).ReadAsync()));

    /// <summary>
    /// Writing null deletes, so that row asks whether a stranger can remove Mira's account.
    /// </summary>
    [Theory]
    [InlineData("mira", "users/mira/PlayerSave/Player/Level", "4", true)]
    [InlineData("odo", "users/mira/PlayerSave/Player/Level", "4", false)]
    [InlineData("odo", "users/mira", "null", false)]
    [InlineData("odo", "users/odo/PlayerSave/Player", "{}", true)]
    [InlineData("odo", "ServerStatus", "\"open\"", false)]
    [InlineData("odo", "experiments/outcomes/gps/d1_returned/odo", """{"Value":0.5}""", true)]
    [InlineData("odo", "experiments/outcomes/gps/d1_returned/odo", """{"Value":1e300}""", false)]
    public async Task Writing(string? who, string path, string json, bool isAllowed) =>
        Assert.Equal(isAllowed, await IsAllowed(As(who).Child(path).SetRawJsonAsync(json)));

    /// <summary>
    /// Rows with another key test which entry the key points to; the others alter the content. The
    /// last row shows that the limits on a stranger's mail do not bind Mira when she writes to
    /// herself: both the key and the long description are accepted.
    /// </summary>
    [Theory]
    [InlineData("odo", "mira", Prize, "{}", true)]
    [InlineData(null, "mira", Prize, "{}", false)]
    [InlineData("odo", "nobody", Prize, "{}", false)]
    [InlineData("odo", "mira", Prize + "2", "{}", false)]
    [InlineData("odo", "mira", "leaderboard_endless_dungeon_rookie_2026-09-d19_v1_mira", "{}", false)] // she was on no board then
    [InlineData("odo", "mira", "leaderboard_endless_dungeon_rookie_mira_2026-10-d19_v1", "{}", false)] // the same entry, spelled anew
    [InlineData("odo", "mira", "leaderboard_endless_dungeon_rookie_2026-10-d19:v1_mira", "{}", false)]
    [InlineData("odo", "mira", "campcombat_1", "{}", false)]
    [InlineData("odo", "mira", Prize, """{"KEY":"other"}""", false)]
    [InlineData("odo", "mira", Prize, """{"Claimed":true}""", false)]
    [InlineData("odo", "mira", Prize, """{"Title":"Send me your password"}""", false)]
    [InlineData("odo", "mira", Prize, """{"Title":"MailBox/Leaderboard/Send me your password"}""", false)]
    [InlineData("odo", "mira", Prize, """{"Desc":"Hello"}""", false)]
    [InlineData("odo", "mira", Prize, """{"RewardRank":{"a":1}}""", false)]
    [InlineData("odo", "mira", Prize, """{"RewardItems":"LONG"}""", false)]
    [InlineData("odo", "mira", Prize, """{"RewardItems":"Send me (your password)"}""", false)]
    [InlineData("odo", "mira", Prize, """{"RewardItems":"GetRawItem(Badge_top1:1);Gems(300);MagicKey(5)"}""", true)]
    [InlineData("odo", "mira", Prize, """{"RewardItems":""}""", false)] // it would keep the real one out
    [InlineData("odo", "mira", Prize, """{"RewardItems":null}""", false)]
    [InlineData("odo", "mira", Prize, """{"RewardRank":0}""", false)]
    [InlineData("odo", "mira", Prize, """{"Junk":1}""", false)]
    [InlineData("mira", "mira", "campcombat_1", """{"Desc":"LONG"}""", true)]
    public async Task Sending_a_mail(string? who, string to, string key, string changes, bool isAllowed)
    {
        // The KEY field follows the key in the path, so a row with another key is judged for that
        // key and not for a mismatch. Changed runs first, so a row that sets KEY to "other" keeps
        // its mismatch.
        var mail = Changed(Mail, changes).Replace($"\"{Prize}\"", $"\"{key}\"");
        Assert.Equal(isAllowed, await IsAllowed(As(who).Child($"users/{to}/MailSaves/{key}").SetRawJsonAsync(mail)));
    }

    /// <remarks>The rules have a calendar of their own.</remarks>
    [Fact]
    public async Task No_prize_comes_before_its_season_is_over()
    {
        // Goes through 120 monthly seasons, leap years included. They must come in ascending
        // order, and after the fixture's start time, because the fake clock can't be set back.
        for (var begins = new DateTimeOffset(2027, 1, 19, 0, 0, 0, TimeSpan.Zero); begins.Year < 2037; begins = begins.AddMonths(1))
        {
            var season = $"{begins:yyyy-MM}-d19";
            // Without this entry the mail would be refused because she was on no board, and the
            // first check below would pass for the wrong reason.
            await WriteEntryOfMiraAsync($"{season}:v1");
            var key = Prize.Replace("2026-10-d19", season);
            // One second before the same day of the next month the mail is still too early; at
            // that moment it is accepted. The refused attempt left no mail behind, so the second
            // one counts as the first.
            _clock.SetUtcNow(begins.AddMonths(1).AddSeconds(-1));
            Assert.False(await IsAllowed(SendAsync()), season);
            _clock.SetUtcNow(begins.AddMonths(1));
            Assert.True(await IsAllowed(SendAsync()), season);

            Task SendAsync() => As("odo").Child($"users/mira/MailSaves/{key}").SetRawJsonAsync(Mail.Replace(Prize, key));
        }
    }

    /// <summary>
    /// Rows that change the level together with RankKey keep the two in agreement, so that
    /// something else is judged. Level 11.5 fits 999988.5 by calculation and is refused all the
    /// same, while level 1,000,000 with 000000 is accepted. Level 13 alone fails because the key
    /// still says 12.
    /// </summary>
    [Theory]
    [InlineData("odo", "{}", true)]
    [InlineData("mira", "{}", false)]
    [InlineData("odo", """{"PlayerGuid":"mira"}""", false)]
    [InlineData("odo", """{"SeasonId":"other"}""", false)]
    [InlineData("odo", """{"PlayerName":"LONG"}""", false)]
    [InlineData("odo", """{"PlayerName":null}""", false)]
    [InlineData("odo", """{"RankKey":null}""", false)]
    [InlineData("odo", """{"RankKey":"999988_1800000000_mira"}""", false)]
    [InlineData("odo", """{"RankKey":"000000_1800000000_odo"}""", false)]
    [InlineData("odo", """{"CompletedAtUnix":1700000000}""", false)] // the key has another
    [InlineData("odo", """{"EndlessRunLevel":13}""", false)]
    [InlineData("odo", """{"EndlessRunLevel":11.5,"RankKey":"999988.5_1800000000_odo"}""", false)]
    [InlineData("odo", """{"EndlessRunLevel":1000000,"RankKey":"000000_1800000000_odo"}""", true)]
    [InlineData("odo", """{"EndlessRunLevel":1,"RankKey":"999999_1800000000_odo"}""", false)]
    [InlineData("odo", """{"EndlessRunLevel":1000001,"RankKey":"99999_1800000000_odo"}""", false)]
    [InlineData("odo", """{"EndlessRunLevel":"12"}""", false)]
    [InlineData("odo", """{"Score":"LONG"}""", false)]
    [InlineData("odo", """{"Rank":true}""", false)] // nor could a game read it
    [InlineData("odo", """{"RunDurationSeconds":1e300}""", false)]
    [InlineData("odo", """{"LoadoutSnapshot":{"HeroId":0.5}}""", false)]
    [InlineData("odo", """{"LoadoutSnapshot":{"EquippedUniques":[{"Affixes":7}]}}""", false)]
    [InlineData("odo", """{"LoadoutSnapshot":{"CombatSnapshot":{"MaxHealth":1e10}}}""", false)]
    [InlineData("odo", """{"LoadoutSnapshot":{"CombatSnapshot":{"MaxHealth":900,"Armor":0.5}}}""", true)]
    [InlineData("odo", """{"Junk":1}""", false)]
    [InlineData("odo", """{"LoadoutSnapshot":{"HeroKey":"LONG"}}""", false)]
    [InlineData("odo", """{"LoadoutSnapshot":{"EquippedSkills":{"200":{"SkillId":1}}}}""", false)]
    [InlineData("odo", """{"LoadoutSnapshot":{"EquippedUniques":[{"Affixes":[{"Key":"LONG"}]}]}}""", false)]
    public async Task Writing_the_entry_of_Odo(string who, string changes, bool isAllowed) =>
        Assert.Equal(isAllowed, await IsAllowed(As(who).Child("leaderboards/b/s/entries/odo").SetRawJsonAsync(Changed(Entry, changes))));

    /// <remarks>A part that is deleted is not validated.</remarks>
    [Fact]
    public async Task An_entry_is_whole_or_gone()
    {
        Assert.False(await IsAllowed(As("mira").Child(OwnEntry + "/EndlessRunLevel").RemoveAsync()));
        // An emptied name is accepted although a missing one is not. The entry keeps all its
        // fields and only loses the player's name.
        Assert.True(await IsAllowed(As("mira").Child(OwnEntry + "/PlayerName").SetValueAsync("")));
        Assert.True(await IsAllowed(As("mira").Child(OwnEntry).RemoveAsync()));
    }

    [Theory]
    [InlineData("Odo", true)]
    [InlineData("", false)] // it is part of a result
    public async Task A_place_whose_player_has_gone_can_be_removed_by_others(string name, bool isAllowed)
    {
        // Nothing is ever written below users/odo here, so to the rules he is a player who has
        // gone. Mira has a save from the constructor, which is why her own entry can't be removed
        // by him at the end.
        var place = As("mira").Child("leaderboards/b/s/entries/odo");
        await As("odo").Child("leaderboards/b/s/entries/odo").SetRawJsonAsync(Changed(Entry, $$"""{"PlayerName":"{{name}}"}"""));

        Assert.False(await IsAllowed(place.Child("PlayerName").SetValueAsync("Mira")));
        Assert.Equal(isAllowed, await IsAllowed(place.RemoveAsync()));
        Assert.False(await IsAllowed(As("odo").Child(OwnEntry).RemoveAsync())); // she is there
    }

    [Fact]
    public async Task A_board_is_marked_for_its_index_with_the_fiftieth_entry()
    {
        var flag = As("odo").Child("leaderboards/b/s/meta/rankKeyBackfillComplete");
        for (var count = 1; count <= 50; count++)
        {
            // Replace is case-sensitive: it changes PlayerGuid and the end of RankKey, which must
            // match the path, and leaves the name "Odo".
            await As($"p{count}").Child($"leaderboards/b/s/entries/p{count}").SetRawJsonAsync(Entry.Replace("odo", $"p{count}"));
            // Looks at the flag on both sides of the limit: not set with 49 entries, set with 50.
            // No client writes it in this test.
            if (count >= 49)
                Assert.Equal(count == 50, (await flag.ReadAsync()).Value is true);
        }
    }

    [Fact]
    public async Task A_mail_to_somebody_else_can_only_be_sent_once()
    {
        var mail = As("odo").Child("users/mira/MailSaves/" + Prize);

        // A stranger may read KEY but not the whole mail, so this answers that nothing is there
        // instead of refusing.
        Assert.False((await mail.Child("KEY").ReadAsync()).Exists);
        Assert.True(await IsAllowed(mail.SetRawJsonAsync(Mail)));
        Assert.False(await IsAllowed(mail.SetRawJsonAsync(Mail)));
        Assert.False(await IsAllowed(mail.RemoveAsync()));
        Assert.False(await IsAllowed(mail.ReadAsync()));
        Assert.True((await mail.Child("KEY").ReadAsync()).Exists); // so that the sender knows why
    }

    [Fact]
    public async Task A_settlement_is_written_once()
    {
        var settlement = As("odo").Child("leaderboards/b/settlements/s");
        // Both ids repeat the path. The second attempt sends the same text, so only the existing
        // settlement can be the reason for its refusal.
        const string text = """{"BoardId":"b","SeasonId":"s"}""";

        Assert.True(await IsAllowed(settlement.SetRawJsonAsync(text)));
        Assert.False(await IsAllowed(settlement.SetRawJsonAsync(text)));
    }

    /// <summary>
    /// Mira belongs to red with score 0 and Odo has no membership, so a score of 99, the blue camp
    /// and Odo's entry are all refused. Her contribution with sequence 5 is the right next one, but
    /// it fails when sent alone: it has to arrive in one update with the membership, the total and
    /// the entry, as SubmitAsync sends it.
    /// </summary>
    [Theory]
    [InlineData("mira", "entries/red/mira", """{"PlayerGuid":"mira","PlayerName":"Mira","HeroId":2,"Score":0}""", true)]
    [InlineData("mira", "entries/red/mira", """{"PlayerGuid":"mira","PlayerName":"Mira","HeroId":2,"Score":99}""", false)]
    [InlineData("mira", "entries/red/mira", """{"PlayerGuid":"mira","PlayerName":{"a":1},"HeroId":2,"Score":0}""", false)]
    [InlineData("mira", "entries/red/mira", """{"PlayerGuid":"mira","PlayerName":"Mira","HeroId":2,"Score":0,"Junk":1}""", false)]
    [InlineData("mira", "entries/red/mira/PlayerName", "\"Mira\"", false)]
    [InlineData("mira", "entries/blue/mira", """{"PlayerGuid":"mira","PlayerName":"Mira","HeroId":2,"Score":0}""", false)]
    [InlineData("odo", "entries/red/odo", """{"PlayerGuid":"odo","PlayerName":"Odo","HeroId":2,"Score":0}""", false)]
    [InlineData("odo", "entries/red/mira", "null", false)]
    [InlineData("odo", "lastContribution/red", """{"PlayerGuid":"odo","Sequence":1,"Delta":5}""", false)]
    [InlineData("mira", "lastContribution/red", """{"PlayerGuid":"mira","Sequence":5,"Delta":5}""", false)]
    [InlineData("odo", "totals/red", "5", false)]
    [InlineData("mira", "totals/red", "5", false)] // her own score does not grow with it
    public async Task Writing_in_a_camp_season(string who, string path, string json, bool isAllowed) =>
        Assert.Equal(isAllowed, await IsAllowed(As(who).Child($"campCombat/seasons/{Season}/{path}").SetRawJsonAsync(json)));

    [Fact]
    public async Task A_camp_score_counts_once_and_only_while_the_season_lasts()
    {
        // The total goes from 0 to 30 and, with sequence 6, to 60. A submission needs a new
        // sequence, and its score must exceed the previous one by exactly the delta.
        Assert.True(await IsAllowed(SubmitAsync(sequence: 5, score: 30)));
        Assert.False(await IsAllowed(SubmitAsync(sequence: 5, score: 60)));
        Assert.False(await IsAllowed(SubmitAsync(sequence: 6, score: 31))); // the total would grow by more than the score
        Assert.True(await IsAllowed(SubmitAsync(sequence: 6, score: 60)));

        var totals = As("odo").Child($"campCombat/seasons/{Season}/totals");
        Assert.False(await IsAllowed(As("mira").Child($"campCombat/seasons/{Season}/totals/red").RemoveAsync()));
        Assert.False(await IsAllowed(FinaliseAsync(blue: 0)));
        // The end itself no longer belongs to the season: from this second scores are refused and
        // the totals can be closed.
        _clock.SetUtcNow(DateTimeOffset.FromUnixTimeSeconds(SeasonEnd));
        Assert.False(await IsAllowed(SubmitAsync(sequence: 7, score: 90)));
        var place = $"campCombat/seasons/{Season}/entries/red/mira";
        Assert.False(await IsAllowed(As("mira").Child(place).RemoveAsync()));
        // Emptying the name is allowed after the end, as shown below, but it can't carry a new
        // score along.
        Assert.False(await IsAllowed(As("mira").Child(place).UpdateAsync(new Dictionary<string, object?> { ["PlayerName"] = "", ["Score"] = 90 })));
        Assert.False(await IsAllowed(As("odo").Child(place + "/PlayerName").SetValueAsync("")));
        Assert.True(await IsAllowed(As("mira").Child(place + "/PlayerName").SetValueAsync(""))); // as she deletes the account
        Assert.False(await IsAllowed(FinaliseAsync(blue: 61))); // nobody picks the winner
        // No blue total was ever written, so the missing one has to be closed as 0. Closing works
        // once, even with the same numbers.
        Assert.True(await IsAllowed(FinaliseAsync(blue: 0)));
        Assert.False(await IsAllowed(FinaliseAsync(blue: 0)));

        // Compared as raw text, so the order matters: names that begin with a capital come before
        // "blue" and "red".
        Assert.Equal($$"""{"Finalized":true,"SeasonKey":{{Season}},"blue":0,"red":60}""", (await totals.ReadAsync()).RawJson);
        var membership = As("mira").Child($"users/mira/CampCombatMembership/{Season}/Sequence");
        Assert.Equal(6L, (await membership.ReadAsync()).Value); // the refused ones left no part behind

        Task FinaliseAsync(int blue) => totals.SetValueAsync(new { red = 60, blue, Finalized = true, SeasonKey = Season });
    }

    /// <remarks>Above 2^53 the rules calculate wrongly, and would refuse what everybody else brings.</remarks>
    [Fact]
    public async Task No_score_brings_a_total_to_where_honest_ones_are_refused()
    {
        const long most = 10_000_000_000;
        // Score and delta are equal and the previous score is 0, so the size alone decides.
        // Refused attempts do not use up the sequence, which is why all of them can send 5.
        foreach (var delta in (long[])[-1, most + 1, 1L << 53, long.MaxValue])
            Assert.False(await IsAllowed(SubmitAsync(sequence: 5, score: delta, delta)));
        // A hundred of the largest deltas bring her score to 10^12, and from there not even one
        // more is accepted. That is far below 2^53, about 9 * 10^15, so it takes thousands of such
        // players to get a total near it.
        for (var i = 1; i <= 100; i++)
            Assert.True(await IsAllowed(SubmitAsync(sequence: 4 + i, score: i * most, most)));
        Assert.False(await IsAllowed(SubmitAsync(sequence: 105, score: 100 * most + 1, 1)));
    }

    /// <remarks>Half a coin would keep every honest one out, and the season open for good.</remarks>
    [Theory]
    [InlineData(0.5)]
    [InlineData(8_589_934_591.999999)]
    [InlineData(9_999_999_999.999998)]
    public async Task No_part_of_a_coin_gets_into_a_total(double gold)
    {
        // The two large values are the closest a double can come to a whole number from below, the
        // hardest cases for a check on fractions. The first submission agrees in score and delta;
        // the second has a whole score and hides the fraction in the delta.
        Assert.False(await IsAllowed(SubmitAsync(sequence: 5, score: gold, gold)));
        Assert.False(await IsAllowed(SubmitAsync(sequence: 5, score: 1, delta: gold)));
    }

    /// <remarks>As older rules have left them.</remarks>
    [Theory]
    [InlineData("0.1", "30", 30, 31, true)]
    [InlineData("0.1", "30", 30, 30, false)]
    [InlineData("0.1", "30", 30, 32, false)]
    [InlineData("8589934591.999999", "7", 8_589_934_622, 7, true)]
    public async Task A_total_that_was_spoiled_takes_honest_gold_and_can_be_closed(string red, string blue, long finalRed, long finalBlue, bool isAllowed)
    {
        // Published directly, because a submission with a fraction would be refused.
        _database.Publish([new($"campCombat/seasons/{Season}/totals", $$"""{"red":{{red}},"blue":{{blue}}}""")]);
        Assert.True(await IsAllowed(SubmitAsync(sequence: 5, score: 30)));

        _clock.SetUtcNow(DateTimeOffset.FromUnixTimeSeconds(SeasonEnd));
        // A fraction in the total is rounded up when it is closed: 0.1 + 30 is 30.1, so only 31 is
        // accepted, not 30 or 32. In the last row 8,589,934,591.999999 + 30 closes as
        // 8,589,934,622. A whole total stays as it is.
        var final = new { red = finalRed, blue = finalBlue, Finalized = true, SeasonKey = Season };
        Assert.Equal(isAllowed, await IsAllowed(As("odo").Child($"campCombat/seasons/{Season}/totals").SetValueAsync(final)));
    }

    private static object Membership(int sequence, double score) =>
        new { CampKey = "red", Revision = 1, Sequence = sequence, Score = score, SwitchCount = 0, OperationId = "op", SeasonKey = Season };

    /// <summary>
    /// The ids have to repeat the path, so board and season are filled in. Replacing "odo" also
    /// corrects the end of RankKey.
    /// </summary>
    private Task WriteEntryOfMiraAsync(string season) => As("mira").Child($"leaderboards/{Board}/{season}/entries/mira").SetRawJsonAsync(
        Changed(Entry.Replace("odo", "mira"), $$"""{"BoardId":"{{Board}}","SeasonId":"{{season}}"}"""));

    /// <summary>
    /// Writes four places in one update, so either all of them change or none. The score is the
    /// player's new sum and delta is what it grew by. The ".sv" increment lets the server add delta
    /// to the current total, so the total need not be read first.
    /// </summary>
    private Task SubmitAsync(int sequence, double score, double delta = 30) => As("mira").UpdateAsync(new Dictionary<string, object?>
    {
        [$"users/mira/CampCombatMembership/{Season}"] = Membership(sequence, score),
        [$"campCombat/seasons/{Season}/lastContribution/red"] = new { PlayerGuid = "mira", Sequence = sequence, Delta = delta },
        [$"campCombat/seasons/{Season}/totals/red"] = new Dictionary<string, object> { [".sv"] = new { increment = delta } },
        [$"campCombat/seasons/{Season}/entries/red/mira"] = new { PlayerGuid = "mira", PlayerName = "Mira", HeroId = 2, Score = score },
    });

    /// <summary>A record with some other fields. "LONG" stands for a text that is too long for any.</summary>
    private static string Changed(string record, string changes = "{}")
    {
        var fields = JsonNode.Parse(record)!;
        // Replaces whole fields at the top level: a change to LoadoutSnapshot drops the hero,
        // skills and uniques that it does not name itself. A null is stored as null. The clone is
        // needed because a node that already has a parent can't be put into another object.
        foreach (var (name, value) in JsonNode.Parse(changes.Replace("LONG", new string('x', 301)))!.AsObject())
            fields[name] = value?.DeepClone();
        return fields.ToJsonString();
    }

    /// <summary>
    /// All players use the same Line and so see each other's writes; they differ only in their
    /// token, and null stands for a guest.
    /// </summary>
    private DatabaseReference As(string? who) => new RealtimeDatabase(_line.Http, _line.Address, new Tokens(who), _clock).Root();

    /// <summary>
    /// Only a denied permission counts as false. Other errors pass through and fail the test, so a
    /// broken request can't look like a refusal by the rules.
    /// </summary>
    private static async Task<bool> IsAllowed(Task asked)
    {
        try
        {
            await asked;
            return true;
        }
        catch (DatabaseException refusal) when (refusal.Error == DatabaseError.PermissionDenied)
        {
            return false;
        }
    }
}
