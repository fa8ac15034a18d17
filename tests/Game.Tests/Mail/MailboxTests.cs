/*
 * Plays the mailbox from the player's side: the notification dot, the list of mails and gift
 * campaigns, claiming, and what happens when the service fails or sends nonsense. Mails are put
 * straight into the database under the user's MailSaves folder, then read back through
 * GiftSystemManager or MailBoxView, whose MailView cards do the claiming. Wallet and Rewards tell
 * what was really paid. Tests that need a letter from outside run against an EmbeddedServer that
 * the game's device options point to.
 */
using Velmoor.Engine.Ui;
using Velmoor.Game.Data;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Hud;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Cards;
using Velmoor.Game.Mail;
using Velmoor.Game.Mail.Views;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Save;
using Velmoor.Game.Startup;
using Velmoor.Game.Tests.Items;
using Velmoor.Game.Tests.Startup;
using Velmoor.Game.Ui;
using Velmoor.Services;
using Velmoor.Services.Embedded;

namespace Velmoor.Game.Tests.Mail;

public class MailboxTests
{
    [Fact]
    public void The_welcome_gift_lights_the_menu_until_it_is_claimed()
    {
        using var game = MissionScene.Play(20);
        // Both are read before anything is tapped, so the 50 gems at the end are the gift alone.
        var (dot, gems) = (MenuButtonsManager.Instance!.TopFunctionPanel.Notification, Wallet.Amount(CurrencyType.Gem));
        game.Run(1f);
        Assert.True(dot.Active);

        foreach (var button in new[] { "Features/More", "Sheet/Mail", "Foot/Claim" })
        {
            game.Tap(button);
            game.Run(1f);
        }

        Assert.Equal((false, gems + 50), (dot.Active, Wallet.Amount(CurrencyType.Gem)));
    }

    /// <summary>
    /// Four mails are written, two of which can't be shown, and the third has a reward text that is
    /// broken in several ways. The fourth is the one that is paid, and it is claimed through two
    /// separate entries.
    /// </summary>
    [Fact]
    public void Every_copy_of_a_mail_pays_once_together_and_malformed_ones_harm_nothing()
    {
        using var game = new GameHost();
        var tables = new SceneObject("Tables").Add<GameDataManager>();
        tables.Initialize();
        tables.LoadAll();
        game.Await(SaveHandler.InitializeAsync());
        game.Instantiate("GameUi");
        var folder = HostedServices.Database.Root().Child($"users/{SaveHandler.UserGuid}/MailSaves");
        game.Await(folder.Child("bare").SetValueAsync(7));
        game.Await(folder.Child("typed/CreatedAtUnix").SetValueAsync("soon"));
        game.Await(folder.Child("odd").SetValueAsync(new MailSaveData { KEY = "odd", Title = "<size=900>A", RewardItems = "Gems(x);RawItem(No);((" }.ToNode()));
        // Six separate gem rewards and one of gold make seven item cards, so the gold shows only
        // if the row doesn't cut off its end.
        var gemsAndGold = string.Concat(Enumerable.Repeat("Gems(1);", 6)) + "Gold(70)";
        game.Await(folder.Child("parcel").SetValueAsync(new MailSaveData { KEY = "parcel", RewardItems = gemsAndGold }.ToNode()));

        var view = UIController.PopupUI(Template.Named(nameof(MailBoxView)), UILayers.Screens)!;
        game.Await(view.Get<MailBoxView>().RefreshViewAsync()); // overtakes the read that opening began
        var cards = view.FindAllInChildren<MailView>().ToList();
        Assert.Equal(3, cards.Count); // with the welcome gift
        Assert.DoesNotContain(view.FindAllInChildren<Label>(), label => label.Text.Contains("<size"));

        var gold = Wallet.Amount(CurrencyType.Gold);
        // Loaded before the claim, so this entry is another object for the same mail and still
        // looks unclaimed. The card's claim has to make it worthless too.
        var copy = game.Await(GiftSystemManager.LoadInboxEntriesAsync(true, true)).Single(entry => entry.Key == "parcel");
        var parcel = cards.Single(card => card.Entry.Key == "parcel");
        Assert.Equal(7, parcel.FindAllInChildren<ItemCardReference>().Count()); // gold is the last
        parcel.Claim();
        Assert.False(GiftSystemManager.TryClaim(copy));
        // The counts below are read from the database again, so the claim must have been written
        // by then. Two stay unread: the other mail that can be shown and the welcome gift.
        game.Await(SaveHandler.FlushPendingWritesAsync());
        Assert.Equal(gold + 70, Wallet.Amount(CurrencyType.Gold));
        Assert.Equal(2, game.Await(GiftSystemManager.GetUnreadGiftCountAsync(true, true)));

        // Only a campaign's entry has CampaignData, which tells the gift from the mails. The tuple
        // is evaluated from left to right, so the first claim succeeds and the second, on the same
        // entry, is refused.
        var gift = game.Await(GiftSystemManager.LoadInboxEntriesAsync(true, true)).Single(entry => entry.CampaignData is not null);
        Assert.Equal((true, false), (GiftSystemManager.TryClaim(gift), GiftSystemManager.TryClaim(gift)));
    }

    [Fact]
    public void The_dot_comes_with_a_letter_from_others_and_goes_with_the_last_that_expires()
    {
        using var server = new EmbeddedServer(TimeProvider.System);
        using var game = MissionScene.Play(20, Devices.On(server));
        // Empties the inbox first, welcome gift included; otherwise the dot would be lit already
        // and the letter would prove nothing.
        game.Await(GiftSystemManager.LoadInboxEntriesAsync(true, true)).ForEach(entry => GiftSystemManager.TryClaim(entry));
        var panel = MenuButtonsManager.Instance!.TopFunctionPanel;
        game.Pass(seconds: 310);
        Assert.False(panel.Notification.Active);

        // With 400 seconds to live, the letter has 90 left after the first 310, when the dot must
        // be on. After the next 310 it is 220 seconds past its end, and the dot must go out though
        // nobody opened the mailbox.
        var expiry = MailTimeUtility.GetCurrentUnixTimeSeconds() + 400;
        server.Publish($"users/{SaveHandler.UserGuid}/MailSaves/parcel", $$"""{"RewardItems":"Gems(5)","ExpireAtUnix":{{expiry}}}""");
        game.Pass(seconds: 310);
        Assert.True(panel.Notification.Active);

        game.Pass(seconds: 310);
        Assert.False(panel.Notification.Active);
    }

    [Fact]
    public void A_mailbox_that_cannot_be_read_says_so_and_can_be_asked_again()
    {
        using var game = MissionScene.Play(20);
        // Goes offline before the view opens, so that its very first read fails. The failure panel
        // may take a while to come, hence the wait for it and not for a fixed time.
        HostedServices.Host.Faults.IsOffline = true;
        var view = UIController.PopupUI(Template.Named(nameof(MailBoxView)), UILayers.Screens)!.Get<MailBoxView>();
        game.RunUntil(() => view.FailurePanel.Active);

        // Being online again isn't enough: the list is read anew by the tap on Retry, after which
        // the welcome gift is the one card.
        HostedServices.Host.Faults.IsOffline = false;
        game.Run(1f);
        game.Tap("Failure/Retry");
        game.Run(1f);
        Assert.Equal((false, 1), (view.FailurePanel.Active, view.Object.FindAllInChildren<MailView>().Count()));
    }

    [Fact]
    public void A_mailbox_that_never_answers_keeps_nobody_from_playing()
    {
        using var server = new EmbeddedServer(TimeProvider.System);
        var device = new GameOptions
        {
            Begin = _ =>
            {
                // Connect has to come first, because the faults are set on the host that is
                // connected. A silent path gives no answer, unlike an offline service, whose reads
                // fail.
                HostedServices.Connect(new ServiceSettings(), server: server);
                HostedServices.Host.Faults.SilentPath = "/MailSaves";
            },
        };

        // Reaching the mission is the main check, since a start that waited for the mails would
        // not get here. The silence must not be listed as a failed load either.
        using var game = MissionScene.Play(20, device);

        Assert.Empty(SaveHandler.GetInitialLoadFailures());
    }

    [Fact]
    public void Wild_mails_and_gifts_can_be_listed_and_claimed_and_none_takes_anything_away()
    {
        // Each text is sent both as a mail and as a campaign. Between them they hold wrong types,
        // negative and huge amounts, unknown names and IDs, and markup in places where plain text
        // is expected.
        string[] wild =
        [
            "7",
            """{"Title":{"a":1}}""",
            """{"Type":99,"RewardViewID":77,"RewardRank":-4,"ExpireAtUnix":9223372036854775807,"RewardItems":"Gems(-2000000000);Gold(-2000000000)"}""",
            """{"RewardItems":"Stamina(-9);GetRawItem(1:-5);HighRaritySkill(-5);UpgradeMaterial_Ring(-2147483648);GetExp(-1)"}""",
            """{"Title":"{0}{1}{","RewardRank":2,"RewardKey":"Nothing","RewardViewID":2,"RewardItems":"GetEquipment(No);GetEquipment(11:99);GetSkill(99999);GetHero(77)"}""",
            """{"Desc":"<sprite name=\"No\">","RewardViewID":1,"RewardItems":"Gold(2147483647);Gold(99999999999999999999);<size=900>"}""",
            """{"RewardItems":"GetSkill(200:2147483647);GetRawItem(1:2147483647);GetRawItem(1:2147483647);Stamina(2147483647);GetSkill(200:2147483647)"}""",
            """{"RewardViewID":2,"RewardItems":"RandomUpgradeMaterial(2000000000);GetLv(1e9);GetExp(2147483647);HighUniqueEquipment(2000000000)"}""",
        ];
        using var server = new EmbeddedServer(TimeProvider.System);
        using var game = MissionScene.Play(30, Devices.On(server)); // which asks for gold
        foreach (var (i, json) in wild.Index())
        {
            server.Publish($"users/{SaveHandler.UserGuid}/MailSaves/mail{i}", json);
            server.Publish($"GlobalGiftCampaigns/gift{i}", json);
        }

        // Gives the player some of what the negative rewards name. With nothing in hand, a reward
        // that takes things away could go unnoticed.
        Rewards.Give("Gold(500);Gems(50);GetSkill(200:6);GetRawItem(1:5);UpgradeMaterial_Ring(3)");
        var view = UIController.PopupUI(Template.Named(nameof(MailBoxView)), UILayers.Screens)!;
        game.Run(1f);
        var cards = view.FindAllInChildren<MailView>().ToList();
        Assert.Equal(13, cards.Count); // two of each kind can't be read; the welcome gift can
        // The last character of a key is the index in the list above, so the negative amounts of 2
        // and 3 are claimed before the huge ones of later mails fill the stock.
        foreach (var card in cards.OrderBy(card => card.Entry.Key[^1])) // the takers first, while there is something to take
        {
            var (before, collected) = (Rewards.Holdings(), MainMissionSaveData.GetSave()!.CurrentValue);
            card.Claim();
            game.Run(0.1f);
            var after = Rewards.Holdings();
            // A kind that vanished counts as zero and fails as well. This also catches overflow:
            // two rewards of 2,147,483,647 raw items would show as a loss if their sum wrapped
            // round to a negative number.
            Assert.DoesNotContain(before, held => after.GetValueOrDefault(held.Key) < held.Value);
            Assert.True(MainMissionSaveData.GetSave()!.CurrentValue >= collected);
        }
    }
}
