using Velmoor.Engine.Input;
using Velmoor.Game.Attacks.Deaths;
using Velmoor.Game.DevTools;
using Velmoor.Game.DevTools.WaysIn;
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
        game.SkipUntil(() => !MainObjectiveFeature.HasPendingOrActivePresentation());

        var keys = Wallet.Amount(CurrencyType.MagicSkillKey);
        Kill("RightGlove");
        Assert.Equal(keys, Wallet.Amount(CurrencyType.MagicSkillKey));
        Assert.False(MainObjectiveFeature.HasPendingOrActivePresentation());
        Assert.Null(Scene.Find<WantedButton>());
    }

    [Fact]
    public void A_boss_gets_its_poster_outside_its_room_then_the_mission_pays_then_the_rest_goes_on()
    {
        using var game = MissionScene.Play(14);
        game.GoTo("OrcStronghold_BossRoom");
        var (keys, order) = (Wallet.Amount(CurrencyType.MagicKey), new List<string>());
        UIController.OnOpenUI += name => order.AddRange(name.Contains("MainObjective") ? ["poster"] : []);
        MainMissionSaveData.OnMainMissionCompleted += _ => order.Add("claim");

        Kill("Tollmaster");
        Assert.True(MainObjectiveFeature.TryDeferUntilPresentationComplete(() => order.Add("offer")));
        var until = Time.UnscaledNow + 3f;
        game.SkipUntil(() => Time.UnscaledNow > until);
        Assert.Equal((14, keys), (Mission.ID, Wallet.Amount(CurrencyType.MagicKey)));

        game.GoTo("Area0");
        game.SkipUntil(() => order.Contains("offer"));
        Assert.Equal(["poster", "claim", "offer"], order);
        Assert.True(Wallet.Amount(CurrencyType.MagicKey) > keys);
    }

    [Fact]
    public void Nobody_waits_for_the_claim_of_a_mission_that_has_moved_on()
    {
        using var game = MissionScene.Play(7);
        game.GoTo("Area0");
        Kill("Gulp");
        game.Get<MainMissionPanel>().Enabled = false; // so that the claim never comes
        game.SkipUntil(() => WantedList.GetPendingPresentationObjectives().Length == 0);
        var hasRun = false;
        Assert.True(MainObjectiveFeature.TryDeferUntilPresentationComplete(() => hasRun = true));

        Mission.Edit(mission => mission.ID = 8);
        MainMissionSaveData.NotifyMainMissionProgressChanged();
        Assert.True(hasRun);
    }

    [Fact]
    public void A_claim_by_hand_leaves_no_other_one_waiting()
    {
        using var game = MissionScene.Play(20);
        game.GoTo("Area0");
        Kill("Hatchoo"); // while a boss falls, nothing is claimed by itself
        Mission.SetToObjectiveReached();
        game.RunUntil(() => !PopUPMenuUI_MissionObjectiveReached.IsOpen, withinSeconds: 5f);
        Assert.True(BossFall.IsUnderway);

        game.Get<MainMissionPanel>().ClaimReward();
        Kill("Heap");
        game.SkipUntil(() => Scene.Find<MainObjectiveView>() is not null);
        game.SkipUntil(() => Scene.Find<MainObjectiveView>() is null);
        game.Run(1f);

        Assert.False(MainObjectiveFeature.HasPendingOrActivePresentation());
    }
}
