/*
 * Checks mail records without any mailbox on screen: when a mail counts as expired, whose clock
 * decides that, and whether a claim outlives a reload. Each test starts its own GameHost and only
 * then initializes SaveHandler, in memory or against the database, because the static MailSaveData
 * queries read what SaveHandler holds.
 */
using Velmoor.Game.Clock;
using Velmoor.Game.Mail;
using Velmoor.Game.Save;
using Velmoor.Game.Startup;
using Velmoor.Game.Tests.CampCombat;
using Velmoor.Services;

namespace Velmoor.Game.Tests.Mail;

public class MailRecordTests
{
    /// <summary>
    /// The last second still counts, so 0 seconds left can be claimed and -1 can't. Days are
    /// rounded up: 86,400 seconds give 1 day and 86,401 give 2.
    /// </summary>
    [Theory]
    [InlineData(null, true, "")]
    [InlineData(-1, false, "Too late")]
    [InlineData(0, true, "Days left: 1")]
    [InlineData(86_400, true, "Days left: 1")]
    [InlineData(86_401, true, "Days left: 2")]
    public void A_mail_waits_until_its_deadline_has_passed(int? secondsLeft, bool isActive, string deadline)
    {
        using var game = new GameHost();
        SaveHandler.InitializeInMemory();
        var now = MailTimeUtility.GetCurrentUnixTimeSeconds();
        // The sum binds tighter than ??, so a null secondsLeft makes the whole sum null and
        // ExpireAtUnix 0, which means no deadline.
        var mail = new MailSaveData { KEY = "parcel", RewardItems = "Gems(5)", ExpireAtUnix = now + secondsLeft ?? 0 };
        SaveHandler.Set(mail);

        Assert.Equal((isActive, isActive, deadline), (MailSaveData.GetUnreadMailCount() == 1, mail.CanClaim(now), mail.GetDeadlineText(now)));
    }

    [Theory]
    [InlineData(-1)]
    [InlineData(1)]
    public void A_device_clock_that_is_a_year_off_changes_no_mail(int years)
    {
        var server = new ServerClock { Now = Contest.Monday };
        using var game = new GameHost(new GameOptions
        {
            StartUtc = server.Now.AddYears(years),
            Begin = _ => HostedServices.Connect(new ServiceSettings(), server),
        });
        SaveHandler.InitializeInMemory();
        game.Await(GameTimerManager.InitializeAsync());
        // One mail ended an hour ago and one ends in an hour by the server's time. A device clock
        // a year off would keep both or drop both.
        foreach (var hours in (int[])[-1, 1])
            SaveHandler.Set(new MailSaveData { KEY = $"{hours}", ExpireAtUnix = server.GetUtcNow().AddHours(hours).ToUnixTimeSeconds() });

        Assert.Equal("1", Assert.Single(MailSaveData.GetActiveMails()).KEY);
    }

    [Fact]
    public void A_claim_also_holds_for_the_mail_as_the_database_has_it()
    {
        using var game = new GameHost();
        game.Await(SaveHandler.InitializeAsync());
        SaveHandler.Set(new MailSaveData { KEY = "old", CreatedAtUnix = 1 });
        SaveHandler.Set(new MailSaveData { KEY = "parcel", CreatedAtUnix = 2, RewardItems = "Gems(5)" });
        SaveHandler.Set(new MailSaveData { KEY = "new", CreatedAtUnix = 3 });
        GiftClaimSaveData.MarkClaimed(" Welcome ");

        // Claims the record held in memory; the reload then replaces it with what was written, so
        // the checks below look at a fresh copy. Active mails come newest first, and the campaign
        // key comes back trimmed.
        SaveHandler.GetWithKey<MailSaveData>("parcel")!.SetClaimed();
        game.Await(SaveHandler.ReloadAllDataAsync());

        Assert.Equal(["new", "old"], MailSaveData.GetActiveMails().Select(mail => mail.KEY));
        Assert.False(SaveHandler.GetWithKey<MailSaveData>("parcel")!.CanClaim(nowUnix: 5));
        Assert.Equal(["Welcome"], GiftClaimSaveData.GetClaimedCampaignKeys());
    }
}
