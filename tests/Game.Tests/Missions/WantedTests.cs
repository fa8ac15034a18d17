using Velmoor.Engine.Input;
using Velmoor.Engine.Ui;
using Velmoor.Game.DevTools;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Hud;
using Velmoor.Game.Items;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Missions.Views;
using Velmoor.Game.Missions.Wanted;
using Velmoor.Game.Tests.Levels;
using Velmoor.Game.Ui;
using static Velmoor.Game.Tests.Missions.Deeds;

namespace Velmoor.Game.Tests.Missions;

public class WantedTests
{
    [Fact]
    public void Every_poster_is_stamped_and_paid_once()
    {
        using var game = MissionScene.Play(5);
        game.GoTo("Area0");
        foreach (var foe in WantedList.GetObjectives())
            Kill(foe.Key);
        game.SkipUntil(() => Scene.Find<MainObjectiveView>() is not null);
        Assert.All(Scene.FindAll<MainObjectiveCardView>(), card => Assert.True(card.IsStamped));
        game.Push(Key.Escape);
        game.SkipUntil(() => Scene.Find<MainObjectiveView>() is null);

        var keys = Wallet.Amount(CurrencyType.MagicSkillKey);
        Kill("RightGlove");
        Assert.Equal(keys, Wallet.Amount(CurrencyType.MagicSkillKey));
        Assert.False(MainObjectiveFeature.HasPosterToStamp());
        Assert.Null(Scene.Find<WantedButton>());
    }

    [Fact]
    public void A_boss_gets_its_poster_outside_its_room_then_the_mission_pays_then_the_rest_goes_on()
    {
        using var game = MissionScene.Play(14);
        game.GoTo("OrcStronghold_BossRoom");
        foreach (var foe in WantedList.GetObjectives().TakeWhile(static foe => foe.Key != "Tollmaster"))
            WantedList.GetOrCreateProgress(foe).Edit(poster => (poster.Defeated, poster.RewardClaimed, poster.DefeatPresentationSeen) = (true, true, true));
        var (keys, order) = (Wallet.Amount(CurrencyType.MagicKey), new List<string>());
        UIController.OnOpenUI += name => order.AddRange(name.Contains("MainObjective") ? ["poster"] : []);
        MainMissionSaveData.OnMainMissionCompleted += _ => order.Add("claim");

        Kill("Tollmaster");
        MenuButtonsManager.Instance!.QueueFunctionUnlockPopup("Rune", "Runes", closed: () => order.Add("news"));
        var until = Time.UnscaledNow + 3f;
        game.SkipUntil(() => Time.UnscaledNow > until);
        Assert.Equal((14, keys), (Mission.ID, Wallet.Amount(CurrencyType.MagicKey)));
        game.Tap("Wanted");
        Assert.True(Scene.FindAll<MainObjectiveCardView>().Single(card => card.Foe.Key == "Tollmaster").IsStamped);
        Assert.Single(Scene.FindAll<MainObjectiveCardView>(), card => card.CurrentTargetDeco.Active);
        game.Run(0.3f);
        game.Push(Key.Escape);
        order.Remove("poster");

        game.GoTo("Area0");
        game.SkipUntil(() => order.Contains("news"));
        Assert.Equal(["poster", "claim", "news"], order);
        Assert.True(Wallet.Amount(CurrencyType.MagicKey) > keys);
    }

    [Fact]
    public void A_claim_by_hand_waits_for_the_poster_too_and_comes_once()
    {
        using var game = MissionScene.Play(7);
        game.GoTo("Area0");
        var claims = new List<int>();
        MainMissionSaveData.OnMainMissionCompleted += claims.Add;
        Kill("Gulp");
        MainMissionChain.ClaimReward();
        Assert.Empty(claims);
        Assert.False(game.Get<MainMissionPanel>().ClaimButton.ActiveAndEnabled);

        game.SkipUntil(() => Scene.Find<MainObjectiveView>() is not null);
        Assert.Empty(claims);
        game.SkipUntil(() => game.Get<MainMissionPanel>().ClaimButton.ActiveAndEnabled);
        Assert.Empty(claims);
        game.SkipUntil(() => Mission.ID > 7);
        game.Run(1f);
        Assert.Equal([7], claims);
    }
}
