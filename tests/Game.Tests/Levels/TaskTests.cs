using Velmoor.Engine.Input;
using Velmoor.Engine.Ui;
using Velmoor.Game.Actors;
using Velmoor.Game.Data;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Levels.Props.Labels;
using Velmoor.Game.Levels.Props.Tasks;
using Velmoor.Game.Levels.Views;
using Velmoor.Game.Missions.Npcs;
using Velmoor.Game.Shop.Offers;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;
using static Velmoor.Game.Tests.Levels.Travel;

namespace Velmoor.Game.Tests.Levels;

public class TaskTests
{
    [Fact]
    public void Buttons_are_handed_over_bit_by_bit_and_paid_for_once()
    {
        using var game = MissionScene.Play(20);
        game.GoTo("Area0");
        var paid = CountGrants(game);
        Own("LostButton", 2);
        HandOver(game, "silent merchant");
        Assert.Equal((0, 0), (RawItemSaveData.GetAmount("LostButton"), paid.Count));
        Assert.Equal(Palette.Unusable, Scene.FindByName("Claim")!.Get<KitButton>().Panel.Look);

        game.GoTo("Area0");
        Own("LostButton", 5);
        HandOver(game, "silent merchant");
        Assert.Equal((4, 1), (RawItemSaveData.GetAmount("LostButton"), paid.Count));

        game.GoTo("Area0");
        var merchant = Place("silent merchant");
        merchant.Parent!.Parent!.FindChild("Things/three buttons")!.Get<MapProp_RawItemTurnIn>().HandleClaimRewardButtonPressed();
        Assert.Equal((4, 1, "Quillon_Completed"), (RawItemSaveData.GetAmount("LostButton"), paid.Count, merchant.Get<NPC>().NpcName));
    }

    [Fact]
    public void A_visitor_is_marked_on_the_map_until_the_errand_is_done()
    {
        using var game = MissionScene.Play(20);
        game.GoTo("Area0");
        var errand = Place("visitor at the well").GetInChildren<MapProp_RawItemTurnIn>();
        Assert.True(IsMarked());

        Own(errand.RawItemKey, errand.TargetAmount);
        HandOver(game, "visitor at the well");

        Assert.False(IsMarked());

        static bool IsMarked()
        {
            var map = Template.Named("AreaView_Act1").Instantiate(UIController.GetRectTransformWithLayer(UILayers.Screens));
            map.Get<AreaView>().SetView(0, 0, null, centerOnCurrentArea: false);
            var isMarked = map.FindAllInChildren<AreaSelectButton>().Single(icon => icon.SourceKey == "Area0").NPCNotificationObject.Active;
            map.Destroy();
            return isMarked;
        }
    }

    [Fact]
    public void A_visitor_who_leaves_before_he_has_all_gives_back_what_he_got()
    {
        using var folder = new AccountFolder();
        string wanted;
        using (var game = MissionScene.Play(20, folder.Options))
            wanted = HandOverPart(game);

        using var later = MissionScene.Play(20, folder.Options with { StartUtc = folder.Options.StartUtc!.Value.AddDays(1) });
        later.GoTo("Area0");
        Assert.Equal(2, RawItemSaveData.GetAmount(wanted));

        wanted = HandOverPart(later);
        later.Clock.Sleep(TimeSpan.FromDays(1));
        later.RunUntil(() => RawItemSaveData.GetAmount(wanted) > 0, what: "The return at midnight");
        Assert.Equal(2, RawItemSaveData.GetAmount(wanted));

        static string HandOverPart(GameHost game)
        {
            game.GoTo("Area0");
            var errand = Place("visitor at the well").GetInChildren<MapProp_RawItemTurnIn>();
            Own(errand.RawItemKey, 2);
            HandOver(game, "visitor at the well");
            Assert.Equal(0, RawItemSaveData.GetAmount(errand.RawItemKey));
            Assert.Equal($"2/{errand.TargetAmount}", ((MapPropLabel_RawItemTurnIn)errand.ClonedMapPropLabel!).FarText.Text);
            return errand.RawItemKey;
        }
    }

    [Fact]
    public void A_rescue_pays_for_deaths_only_and_only_once()
    {
        using var game = MissionScene.Play(20);
        game.GoTo("Area0");
        var paid = CountGrants(game);
        var fight = Rescue();
        game.StandAt(fight.Transform.Position - Vector3.UnitX);
        fight.Enemies[0].KillGameActor(null);
        GameActorContainer.ForceDestroyAllEnemies();
        Assert.False(fight.CanClaimReward);

        game.StandAt(Level.ClonedArea!.SpawnPoint.Position);
        game.StandAt(fight.Transform.Position - Vector3.UnitX);
        fight.Enemies.ToList().ForEach(enemy => enemy.KillGameActor(null));
        game.Run(seconds: 0.5f);
        Assert.Equal((true, 0), (fight.CanClaimReward, paid.Count));
        game.Push(Key.Enter);
        Assert.Single(paid);

        game.GoTo("Area0");
        game.StandAt(Rescue().Transform.Position - Vector3.UnitX);
        Assert.Empty(Rescue().Enemies);

        static MapProp_SpawnKillReward Rescue() => Level.ClonedArea!.Object.FindChild("Things/rescue")!.Get<MapProp_SpawnKillReward>();
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)] // the visitor has left
    public void A_won_fight_pays_after_a_restart_too(int daysLater)
    {
        using var folder = new AccountFolder();
        long keys;
        using (var game = MissionScene.Play(172, folder.Options))
        {
            keys = Wallet.Amount(CurrencyType.SilverKey);
            var fight = game.Get<DailyStageNpcSlot>().SpawnedInstance!.FindInChildren<MapProp_SpawnKillReward>()!;
            game.StandAt(fight.Transform.Position);
            fight.Enemies.ToList().ForEach(enemy => enemy.KillGameActor(null));
            game.Step();
        }

        using var later = MissionScene.Play(172, folder.Options with { StartUtc = folder.Options.StartUtc!.Value.AddDays(daysLater).AddMinutes(1) });
        if (daysLater == 0)
        {
            var fight = later.Get<DailyStageNpcSlot>().SpawnedInstance!.FindInChildren<MapProp_SpawnKillReward>()!;
            later.StandAt(fight.Transform.Position);
            Assert.Empty(fight.Enemies);
            later.Run(0.5f);
            later.Push(Key.Enter);
        }

        Assert.Equal(keys + 1, Wallet.Amount(CurrencyType.SilverKey));
    }

    [Fact]
    public void A_visitor_whose_fight_lasts_past_midnight_pays_before_the_next_one_comes()
    {
        using var game = MissionScene.Play(172);
        var paid = CountGrants(game);
        var slot = game.Get<DailyStageNpcSlot>();
        var visitor = slot.SpawnedInstance!;
        var fight = visitor.FindInChildren<MapProp_SpawnKillReward>()!;
        game.StandAt(fight.Transform.Position);

        PopupBundleManager.Instance!.BundleDatas = []; // no present for the absence in the way
        game.Clock.Sleep(TimeSpan.FromDays(1));
        game.Run(seconds: 2f);
        fight.Enemies.ToList().ForEach(enemy => enemy.KillGameActor(null));
        game.Run(seconds: 1f);
        game.Push(Key.Enter);
        Assert.Single(paid);
        game.Push(Key.Enter); // he has seen it

        game.StandAt(Level.ClonedArea!.SpawnPoint.Position);
        game.RunUntil(() => !visitor.Exists(), what: "The change of visitors");
        Assert.NotNull(slot.SpawnedInstance);
    }

    [Fact]
    public void A_ring_calls_its_boss_whenever_he_has_rested()
    {
        using var game = MissionScene.Play(60);
        var paid = CountGrants(game);
        game.GoTo("Capstead");
        BeatBoss();
        game.GoTo("Capstead");
        game.Run(seconds: 2f);
        Assert.Null(FindRing());

        game.Clock.Sleep(TimeSpan.FromMinutes(15));
        game.RunUntil(() => FindRing() is not null, what: "The return of the ring");
        BeatBoss();
        Assert.Equal(2, paid.Count);

        void BeatBoss()
        {
            var ring = FindRing()!;
            game.StandAt(ring.Transform.Position);
            Assert.IsType<Boss>(Assert.Single(ring.Enemies)).KillGameActor(null);
            game.Run(seconds: 1f);
            Assert.False(CoverView.IsAnyOpen); // nothing covers his fall
            game.RunUntil(() => CoverView.IsAnyOpen, what: "The reward");
            game.RunUntil(() =>
            {
                game.Push(Key.Enter);
                return !CoverView.IsAnyOpen;
            });
        }

        static MapProp_SpawnKillReward? FindRing() => Place("the great cauldron").FindInChildren<MapProp_SpawnKillReward>();
    }

    private static List<int> CountGrants(GameHost game) => game.Own(new GrantLog()).Views;

    private static void Own(string material, int amount)
    {
        RawItemSaveData.Find(material)?.ChangeAmount(-RawItemSaveData.GetAmount(material), invoke: false);
        ItemSystem.GetRawItem(GameDataManager.Instance.GetGameDataWithKey<RawItemData>(material)!.ID, amount);
    }

    private static void HandOver(GameHost game, string place)
    {
        game.StandAt(Place(place).Transform.Position + Vector3.UnitX * -1.2f, seconds: 1f);
        game.Tap("Close/Card/Claim");
    }

    private sealed class GrantLog : IDisposable
    {
        public List<int> Views { get; } = [];

        public GrantLog() => GetItemHandler.OnGetItems += Note;

        public void Dispose() => GetItemHandler.OnGetItems -= Note;

        private void Note(List<GameItem> items, int view) => Views.Add(view);
    }
}
