using Velmoor.Engine.Ui;
using Velmoor.Game.Shop.Shows;
using Velmoor.Game.Startup;

namespace Velmoor.Game.Tests.Shop;

public class ClipViewTests
{
    [Theory]
    [InlineData(false, "opened, Revive, closed")]
    [InlineData(true, "opened, closed")] // no reward for half a clip
    public void A_clip_pays_who_watches_it_to_its_end_while_the_game_stands_still(bool leaves, string heard)
    {
        using var game = new GameHost();
        var ads = HostedServices.Ads;
        var news = new List<string>();
        ads.OnOpened += () => news.Add("opened");
        ads.OnRewarded += news.Add;
        ads.OnClosed += () => news.Add("closed");
        ads.Initialize(ads.AppKey);
        game.RunUntil(() => ads.IsAvailable);

        ads.PausesGame = true;
        ads.Show("Revive");
        game.Run(seconds: 4.8f);
        Assert.Equal(0f, Time.Delta);
        if (leaves)
            game.Tap("Close");
        game.Run(seconds: 0.5f); // a clip lasts five

        Assert.Equal(heard, string.Join(", ", news));
        Assert.Null(Scene.Find<ClipView>());
        Assert.Equal(1f, TimeScale.Current);
    }
}
