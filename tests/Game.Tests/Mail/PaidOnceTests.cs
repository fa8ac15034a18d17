/*
 * Proves that a reward is paid exactly once when the game is killed in the middle of a claim, or
 * when two devices claim the same mail and gift. Deliver puts the mail beside the welcome gift and
 * waits until it is written, and ClaimAll opens the mailbox and claims what it finds. Both tests
 * measure gems against a balance taken after Deliver and before the first claim, so any other
 * total means a reward lost or doubled.
 */
using Velmoor.Engine.Ui;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Items;
using Velmoor.Game.Items.RewardViews;
using Velmoor.Game.Mail;
using Velmoor.Game.Mail.Views;
using Velmoor.Game.Save;
using Velmoor.Game.Startup;
using Velmoor.Game.Tests.Startup;
using Velmoor.Game.Ui;
using Velmoor.Services.Embedded;

namespace Velmoor.Game.Tests.Mail;

/// <summary>A mail of 70 gems and the welcome gift of 50 wait in the mailbox.</summary>
public sealed class PaidOnceTests
{
    /// <summary>
    /// 70 from the mail and 50 from the gift.
    /// </summary>
    private const int Both = 120;

    private static long Gems => Wallet.Amount(CurrencyType.Gem);

    [Fact]
    public void A_killed_game_has_either_the_mail_or_its_reward()
    {
        var before = 0L;
        // Look runs in each restarted game: it notes what the kill had left, then claims whatever
        // is still waiting.
        var found = KilledGames.During(20, Prepare, ClaimAll, look: game =>
        {
            var atStart = Gems - before;
            ClaimAll(game);
            return (atStart, InTheEnd: Gems - before);
        });

        // The first restart finds nothing paid and the last finds both, so the kills really span
        // the whole claim. In between the balance at the start may differ, but after claiming the
        // rest it must come to 120 each time.
        Assert.Equal((0, Both), (found[0].atStart, found[^1].atStart));
        Assert.All(found, restart => Assert.Equal(Both, restart.InTheEnd));

        void Prepare(GameHost game)
        {
            Deliver(game);
            before = Gems;
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)] // the first device's claim is still unsent when the second makes its own
    public void Two_devices_are_paid_once_together(bool isFirstOffline)
    {
        var folders = Directory.CreateTempSubdirectory("velmoor");
        using (var server = new EmbeddedServer(TimeProvider.System))
        using (var game = MissionScene.Play(20, Devices.On(server) with { DataFolder = folders.CreateSubdirectory("first").FullName }))
        {
            Deliver(game);
            var before = Gems;
            // Copied after the delivery and before any claim, so the second device knows the mail
            // and the account but nothing of what the first one did.
            var second = KilledGames.Copy(game.Options.DataFolder!, folders.CreateSubdirectory("second")); // with the sign-in
            HostedServices.Host.Faults.IsOffline = isFirstOffline;
            ClaimAll(game);
            Assert.Equal(before + Both, Gems);

            Devices.PlayOnAnother(() =>
            {
                using var other = MissionScene.Play(20, Devices.On(server) with { DataFolder = second });
                ClaimAll(other);
                Assert.Equal(before + Both, Gems);
            });

            // Only a device that claimed while offline has writes that fail, so the two log
            // messages are expected in that case alone.
            if (isFirstOffline)
            {
                game.Expect("Firebase write failed for path");
                game.Expect("[MailClaimDiagnostics] Mail claim receipt write failed.");
            }

            HostedServices.Host.Faults.IsOffline = false;
            // The first device is sent back to its start screen once it notices that the account
            // was played elsewhere. After starting again it must show one payment, not two, and an
            // empty inbox.
            game.RunUntil(() => Starting.OffersStart, withinSeconds: 120f, what: "The kick");
            game.PressStart();
            Assert.Equal((before + Both, 0), (Gems, game.Await(GiftSystemManager.GetUnreadGiftCountAsync(true, true))));
        }

        // Stands after the block, when game and server have been disposed and no longer use the
        // files.
        folders.Delete(recursive: true);
    }

    private static void Deliver(GameHost game)
    {
        SaveHandler.Set(new MailSaveData { KEY = "parcel", RewardItems = "Gems(70)" });
        game.Run(0.5f);
        // Without the flush, a kill or a folder copy could come before the mail is stored, and the
        // tests would fail for want of a mail.
        game.Await(SaveHandler.FlushPendingWritesAsync());
    }

    /// <summary>With a double tap on each.</summary>
    private static void ClaimAll(GameHost game)
    {
        var mailbox = UIController.PopupUI(Template.Named(nameof(MailBoxView)), UILayers.Screens)!;
        game.Await(mailbox.Get<MailBoxView>().RefreshViewAsync());
        foreach (var card in mailbox.FindAllInChildren<MailView>().ToList())
        {
            // No frame runs between the two clicks, so the second arrives before the view can
            // react to the first.
            card.ClaimButton.OnClick.Invoke();
            card.ClaimButton.OnClick.Invoke();
            game.Run(0.3f);
        }

        // The reward view is closed if there is one, so that it doesn't stand in the way of what
        // the test does next.
        Scene.InPlay<GetItemView_Quick>().SingleOrDefault()?.Close();
    }
}
