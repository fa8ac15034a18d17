using Velmoor.Engine.Ui;
using Velmoor.Game.Data;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Hud;
using Velmoor.Game.Items;
using Velmoor.Game.Mail;
using Velmoor.Game.Mail.Views;
using Velmoor.Game.Save;
using Velmoor.Game.Startup;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Tests.Mail;

public class MailboxTests
{
    [Fact]
    public void The_welcome_gift_lights_the_menu_until_it_is_claimed()
    {
        using var game = MissionScene.Play(20);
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
        game.Await(folder.Child("parcel").SetValueAsync(new MailSaveData { KEY = "parcel", RewardItems = "Gold(70)" }.ToNode()));

        var view = UIController.PopupUI(Template.Named(nameof(MailBoxView)), UILayers.Screens)!;
        game.Await(view.Get<MailBoxView>().RefreshViewAsync()); // overtakes the read that opening began
        var cards = view.FindAllInChildren<MailView>().ToList();
        Assert.Equal(3, cards.Count); // with the welcome gift
        Assert.DoesNotContain(view.FindAllInChildren<Label>(), label => label.Text.Contains("<size"));

        var gold = Wallet.Amount(CurrencyType.Gold);
        var copy = game.Await(GiftSystemManager.LoadInboxEntriesAsync(true, true)).Single(entry => entry.Key == "parcel");
        cards.Single(card => card.Entry.Key == "parcel").Claim();
        Assert.False(GiftSystemManager.TryClaim(copy));
        game.Await(SaveHandler.FlushPendingWritesAsync());
        Assert.Equal(gold + 70, Wallet.Amount(CurrencyType.Gold));
        Assert.Equal(2, game.Await(GiftSystemManager.GetUnreadGiftCountAsync(true, true)));
    }
}
