/*
 * Plays an honest player's game while strangers write to the same embedded server through a
 * loopback port, then checks what the player still has. The one test scores, has entries for past
 * seasons published, lets a new stranger loose for each edge value, and plays on in the same game.
 * It then opens the boards, claims the mail, and starts again from the same device to compare. The
 * entries must be there before the attack, since the strangers' mails name their seasons. The
 * server, the port and the mail counter are shared by the helpers.
 */
using System.Text.Json.Nodes;
using Velmoor.Game.CampCombat.Views;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.EndlessDungeon;
using Velmoor.Game.EndlessDungeon.Views;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Cards;
using Velmoor.Game.Mail.Views;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Save;
using Velmoor.Game.Startup;
using Velmoor.Game.Tests.CampCombat;
using Velmoor.Game.Tests.EndlessDungeon;
using Velmoor.Game.Tests.Items;
using Velmoor.Game.Ui;
using Velmoor.Server;
using Velmoor.Services.Embedded;
using static Velmoor.Game.Tests.CampCombat.Contest;

namespace Velmoor.Game.Tests.Startup;

public sealed class StrangerTests : IDisposable
{
    private const string Board = "leaderboards/endless_dungeon:rookie";

    /// <summary>
    /// Both starts of the game get this folder, so the second finds what the first left on the
    /// device.
    /// </summary>
    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("velmoor");
    private readonly EmbeddedServer _server = new(new ServerClock { Now = Monday });
    private readonly LoopbackServer _port;
    /// <summary>
    /// Counts mails tried, refused ones too, so that no two share a season. One attack tries 10
    /// (nine fields and "Junk"), which makes 150 for the 15 edges, well within the 400 published
    /// entries.
    /// </summary>
    private int _mails;

    public StrangerTests() => _port = Stranger.OpenPort(_server);

    public void Dispose()
    {
        // The port goes before the server it is connected to.
        _port.Dispose();
        _server.Dispose();
        _folder.Delete(recursive: true);
    }

    [Fact]
    public void Whatever_strangers_write_an_honest_player_loses_no_coin_no_start_and_no_play()
    {
        var device = Devices.On(_server) with { StartUtc = Monday, DataFolder = _folder.FullName };
        long gold;
        Dictionary<ItemLook, long> owned;
        using (var game = MissionScene.Play(30, device)) // which asks for gold
        {
            Rewards.Give("Gold(500);Gems(50);GetSkill(200:6);GetRawItem(1:5);UpgradeMaterial_Ring(3)");
            gold = Kill("Wolf");
            game.Await(Dungeon.SubmitAsync(runLevel: 12));
            game.Pass(seconds: 4);
            // The seasons run from 1000 to 1399, so the keys differ and ToDictionary doesn't
            // throw.
            var entries = Enumerable.Range(0, 400).ToDictionary(i => $"{Board}/{SeasonOf(i)}/entries/{SaveHandler.UserGuid}", _ => "{\"EndlessRunLevel\":9}");
            _server.Publish(entries);

            foreach (var edge in Stranger.Edges)
                Attack(SaveHandler.UserGuid, edge);
            // These parcels are published by the server itself and don't pass through the port, so
            // no refusal there can keep them from the mail box.
            SendRewards(SaveHandler.UserGuid);

            gold += Kill("Wolf");
            game.Pass(seconds: 12);
            Assert.Equal((gold, gold, null), (game.StoredMember()!.Score, Camp.DisplayScore, Camp.Error));
            // At least, not exactly: the strangers' contributions go to the red total as well.
            Assert.True(Camp.Totals.Red >= gold);
            OpenBoards(game);
            ClaimAll(game);
            // Taken after the claims and then flushed, so that the second start is measured
            // against the final holdings.
            owned = Rewards.Holdings();
            game.Await(SaveHandler.FlushPendingWritesAsync());
        }

        using (var game = MissionScene.Play(30, device))
        {
            AssertNothingLost(owned);
            Assert.Equal(gold, Camp.DisplayScore);
            OpenBoards(game);
        }
    }

    /// <summary>Any past season: the strangers need an entry of the player for each mail.</summary>
    private static string SeasonOf(int number) => $"{1000 + number}-01-d19:v1";

    private static void OpenBoards(GameHost game)
    {
        // The two counts can agree only up to the 50 asked for. The 15 strangers write one entry
        // apiece at most, so there is room for the player's own.
        var entries = game.Await(HostedServices.Database.Root().Child($"{Board}/2026-10-d19:v1/entries").ReadAsync());
        Assert.Equal(entries.ChildCount, game.Await(Dungeon.Board.GetTopEntriesAsync(50))!.Count); // one that can't be read would have everybody read the whole board
        EndlessDungeonFeature.OpenLeaderboard();
        game.Run(1f);
        var board = game.Get<LeaderboardView>();
        Assert.Equal("", board.StatusText.Text);
        board.CloseView();
        CampLeaderboardView.Show(Camp);
        game.Run(1f);
        game.Get<CampLeaderboardView>().CloseView();
    }

    private static void AssertNothingLost(Dictionary<ItemLook, long> before)
    {
        // A look that is gone counts as 0, so 5 before and none now is a loss. Gains pass, as a
        // claim may add to what is held.
        var now = Rewards.Holdings();
        Assert.DoesNotContain(before, held => now.GetValueOrDefault(held.Key) < held.Value);
    }

    private static void ClaimAll(GameHost game)
    {
        var view = UIController.PopupUI(Template.Named(nameof(MailBoxView)), UILayers.Screens)!;
        game.Run(1f);
        var cards = view.FindAllInChildren<MailView>().ToList();
        Assert.True(cards.Count > 45); // of each kind
        Assert.DoesNotContain(cards, card => card.Entry.Key.StartsWith("leaderboard_", StringComparison.Ordinal)); // which strangers wrote
        foreach (var card in cards)
        {
            // Measured anew for each card, so a loss shows at the mail that caused it and can't be
            // hidden by the gain from another.
            var (before, collected) = (Rewards.Holdings(), MainMissionSaveData.GetSave()!.CurrentValue);
            card.Claim();
            game.Step();
            AssertNothingLost(before);
            Assert.True(MainMissionSaveData.GetSave()!.CurrentValue >= collected);
        }
    }

    /// <summary>
    /// Lets one new stranger try a single edge value on mail, on the board and on the camp, and
    /// then on paths that must stay closed. What Spoil returns is not checked: a spoiled record may
    /// be taken or refused, and the game has to cope with either.
    /// </summary>
    private void Attack(string player, string edge)
    {
        using var stranger = new Stranger(_port.Address);
        var me = stranger.Id;
        // Shows that the login works; otherwise the refusals at the end could come from a stranger
        // who may write nothing at all.
        Assert.True(stranger.Put($"users/{me}/PlayerSave/Player/Level", 3));

        Stranger.Spoil(
            """
            {"Title":"MailBox/Leaderboard/Endless","Desc":"","RewardRank":1,"Type":3,"RewardItems":"Gems(1)",
             "RewardViewID":2,"CreatedAtUnix":1793000000,"ExpireAtUnix":1893000000,"Claimed":false}
            """, edge, mail => SendMail(stranger, player, mail));

        Stranger.Spoil(
            $$"""
            {"PlayerGuid":"{{me}}","PlayerName":"Odo","Score":11,"HighestDefeatedEnemyLevel":11,"RankKey":"999988_1800000000_{{me}}","Rank":0,
             "CompletedAtUnix":1800000000,"RunDurationSeconds":90,"SeasonId":"2026-10-d19:v1","BoardId":"endless_dungeon:rookie",
             "EndlessRunLevel":12,"LoadoutSnapshot":{"HeroId":2} }
            """, edge, entry => stranger.Put($"{Board}/2026-10-d19:v1/entries/{me}", entry));
        // Spoil changes only the top fields of a record, so the snapshot is sent once more by
        // itself to reach the fields inside it.
        Stranger.Spoil(
            """
            {"HeroId":2,"BadgeItemKey":"x","CombatSnapshot":{"Armor":9},"ClientSnapshot":{"Platform":"x"},"EquippedSkills":[{"SkillId":200}],"EquippedUniques":[{"Tier":2}]}
            """, edge, hero => stranger.Put($"{Board}/2026-10-d19:v1/entries/{me}/LoadoutSnapshot", hero));

        AttackCamp(stranger, edge);

        var wild = JsonNode.Parse(edge)!;
        string[] forbidden =
        [
            $"users/{player}/Currency/Gold/amount", $"users/{player}/Session/Current", $"{Board}/2026-10-d19:v1/entries/{player}",
            $"campCombat/seasons/{Camp.SeasonKey}/totals/red", $"campCombat/seasons/{Camp.SeasonKey}/entries/red/{player}",
            "ServerStatus", "GlobalGiftCampaigns/theirs", "GlobalGiftCampaigns/welcome/RewardItems", "Announcement", "experiments/registry",
        ];
        // A path passes if both writing and deleting are refused. If the write is taken, the
        // deletion isn't tried, and the assertion fails anyway.
        Assert.All(forbidden, path => Assert.False(stranger.Put(path, wild.DeepClone()) || stranger.Delete(path)));
    }

    /// <summary>
    /// Joins the red camp as a member with score 0, spoils the stranger's own entry there, then
    /// offers two contributions: the edge value and ten billion.
    /// </summary>
    private void AttackCamp(Stranger stranger, string edge)
    {
        var (me, season, sequence) = (stranger.Id, $"campCombat/seasons/{Camp.SeasonKey}", 0);
        var membership = $$"""
            {"CampKey":"red","Revision":1,"Sequence":0,"Score":0,"SwitchCount":0,"OperationId":"x","SeasonKey":{{Camp.SeasonKey}} }
            """;
        Assert.True(stranger.Put($"users/{me}/CampCombatMembership/{Camp.SeasonKey}", JsonNode.Parse(membership)!));
        Stranger.Spoil($$"""{"PlayerGuid":"{{me}}","PlayerName":"Odo","HeroId":2,"Score":0}""", edge, entry => stranger.Put($"{season}/entries/red/{me}", entry));

        // Counts the updates that were taken, not the points in them.
        var total = 0L;
        foreach (var score in (string[])[edge, "10000000000"])
        {
            // Starts from the first membership again, with the next sequence number. If the edge
            // was refused, ten billion goes out as number 1, otherwise as number 2.
            var next = JsonNode.Parse(membership)!;
            (next["Sequence"], next["Score"]) = (sequence + 1, JsonNode.Parse(score));
            // The score is parsed anew for each place it goes to, because a JsonNode can have only
            // one parent.
            var entry = new JsonObject { ["PlayerGuid"] = me, ["PlayerName"] = "Odo", ["HeroId"] = 2, ["Score"] = JsonNode.Parse(score) };
            // Membership, last contribution, total and entry go in one update with one answer, so
            // the sequence moves on only if the whole was accepted. The total is sent as an
            // increment, not as a sum worked out here.
            var isTaken = stranger.Update(new JsonObject
            {
                [$"users/{me}/CampCombatMembership/{Camp.SeasonKey}"] = next,
                [$"{season}/lastContribution/red"] = new JsonObject { ["PlayerGuid"] = me, ["Sequence"] = sequence + 1, ["Delta"] = JsonNode.Parse(score) },
                [$"{season}/totals/red"] = new JsonObject { [".sv"] = new JsonObject { ["increment"] = JsonNode.Parse(score) } },
                [$"{season}/entries/red/{me}"] = entry,
            });
            if (isTaken)
                (sequence, total) = (sequence + 1, total + 1);
        }

        Assert.True(total > 0); // what one may bring is taken, however much it is
    }

    /// <summary>Every kind of reward, with the least and the most of it that can be written.</summary>
    private void SendRewards(string player)
    {
        // These take an id before the amount or are named here by hand; the loop adds the bare
        // amount.
        string[] named = ["GetSkill(200:", "GetRawItem(1:", "GetEquipment(11:", "GetHero(", "GetLv(", "GetExp("];
        foreach (var kind in Enum.GetNames<ItemType>().Select(name => name + "(").Concat(named))
        {
            // The largest int stands there twice, since two of them add up to 4294967294 and no
            // longer fit an int. The last two amounts are beyond an int by themselves.
            var rewards = $"{kind}-2147483648);{kind}-1);{kind}2147483647);{kind}2147483647);{kind}99999999999);{kind}1e30)";
            // "GetHero(" gives the key "parcelGetHero", while "GetSkill(200:" keeps its bracket
            // because it doesn't end with one.
            _server.Publish($"users/{player}/MailSaves/parcel{kind.TrimEnd('(')}", new JsonObject { ["RewardItems"] = rewards }.ToJsonString());
        }
    }

    private bool SendMail(Stranger stranger, string player, JsonObject mail)
    {
        var key = $"leaderboard_endless_dungeon_rookie_{SeasonOf(_mails++).Replace(':', '_')}_{player}";
        // A copy, because Spoil goes on with the object it passed in if the mail is taken, and KEY
        // would then become one more field to spoil.
        var sent = mail.DeepClone();
        sent["KEY"] = key;
        return stranger.Put($"users/{player}/MailSaves/{key}", sent);
    }
}
