/*
 * Takes the account away from a running game with LoseAccount, gives it back with TakeAccountBack
 * or a press on Start, and checks what is left of the thing that was under way. Changes passed to
 * LoseAccount stand for what the other device did in between. The cases cover open screens, a
 * prepared merge, a running show, a change of day, a recipe learned elsewhere, a deleted account
 * and a mission reached but not yet paid.
 */
using Velmoor.Engine.Ui;
using Velmoor.Game.Clock;
using Velmoor.Game.DevTools;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Gear.Merging;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Crafting;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Save;
using Velmoor.Game.Shop.Shows;
using Velmoor.Game.Startup;
using Velmoor.Game.Startup.Settings;
using Velmoor.Game.Tests.Missions;
using Velmoor.Game.Tests.Restless;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Tests.Startup;

/// <summary>Another device takes the account while something is open here, and gives it back. What was begun is void, and play goes on.</summary>
public sealed class TakeoverTests
{
    [Theory]
    [MemberData(nameof(WaysInTests.MissionsOfScreens), MemberType = typeof(WaysInTests))]
    public void No_screen_outlives_a_takeover(int mission)
    {
        using var game = MissionScene.Play(mission);
        var wayBack = new WayBack(game);
        var gold = 1000;
        foreach (var screen in ScreenScene.All.Where(screen => screen.Mission == mission))
        {
            screen.Open();
            game.Run(1f);
            // The amount grows with each screen, 1001 for the first, so gold left over from the
            // round before can't pass for the new one.
            game.LoseAccount(("Currency/Gold/amount", ++gold));
            game.TakeAccountBack();

            Assert.False(UIController.HasOpenUI(), $"screen:{screen.Name} has left something open");
            // The name stands on both sides only so that a failure tells which screen it was.
            Assert.Equal((screen.Name, gold), (screen.Name, Wallet.Amount(CurrencyType.Gold)));
            wayBack.Walk();
        }
    }

    [Fact]
    public void Rings_that_another_device_has_used_up_merge_into_nothing_here()
    {
        using var game = MissionScene.Play(20);
        UniqueEquipmentSaveData[] rings = [Wardrobe.Give("OnionRing"), Wardrobe.Give("OnionRing"), Wardrobe.Give("OnionRing")];
        var view = UIController.PopupUI(Template.Named(UniqueEquipmentMergeView.TemplateName), UILayers.Screens)!.Get<UniqueEquipmentMergeView>();
        Array.ForEach(rings, view.Pick);
        game.Run(0.5f);
        // The merge must be ready before the takeover, or its absence afterwards would prove
        // nothing.
        Assert.True(view.MergeButton.Interactable);

        // A null in place of a record removes it, as if the rings had been used up elsewhere.
        game.LoseAccount(rings.Select(ring => (ring.GetSavePath(), (object?)null)));
        game.TakeAccountBack();
        game.Run(1f);

        Assert.Null(Taps.FindTouchable("Merge"));
        Assert.DoesNotContain(SaveHandler.GetAll<UniqueEquipmentSaveData>(), piece => piece.ID == rings[0].ID);
    }

    [Fact]
    public void A_show_ends_with_the_takeover_and_pays_nothing()
    {
        using var game = MissionScene.Play(20);
        game.Run(1f);
        var (paid, failed) = (0, 0);
        RewardVideoManager.Show("Gems", () => paid++, () => failed++);
        game.Run(1f);
        Assert.NotNull(Scene.Find<ClipView>());

        game.LoseAccount();
        game.TakeAccountBack();
        // Long enough for a late callback to be counted too. The show must report its failure
        // exactly once.
        game.Run(20f);
        Assert.Equal((0, 1), (paid, failed));
    }

    [Fact]
    public void A_day_that_begins_during_a_takeover_begins_once_with_the_return()
    {
        using var game = MissionScene.Play(20);
        var days = 0;
        RoutineManager.OnDayPassed += () => days++;
        game.LoseAccount();
        game.Clock.Sleep(TimeSpan.FromDays(1));
        game.Run(2f);
        // The day has passed on the clock by now, but must not be announced while the account is
        // away.
        Assert.Equal(0, days);

        game.TakeAccountBack();
        game.Run(2f);
        Assert.Equal(1, days);
    }

    /// <summary>
    /// The window either waits at its splash screen or has played and lost the account. Both end at
    /// an offer to start, which PressStart needs.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_recipe_that_was_learned_in_another_window_stays_learned(bool plays)
    {
        const string recipe = "Learned elsewhere";
        using var folder = new AccountFolder();
        // Plays once and closes, so that the folder holds a started account before the window and
        // the other device open it.
        MissionScene.Play(20, folder.Options).Dispose();
        using (var window = plays ? Starting.Playing(folder.Options) : Starting.AtSplash(folder.Options))
        {
            if (plays)
                window.LoseAccount();
            Devices.PlayOnAnother(() =>
            {
                using var other = new GameHost(folder.Options);
                KnownRecipes.TryMarkRecipeUnlocked(recipe);
            });
            // The window may still hold its records from before the recipe was learned, so storing
            // the volume must not write over the recipe.
            AudioManager.Instance!.SetMusicVolume(0.5f); // which is stored beside it
            window.PressStart().Step();
            Assert.True(KnownRecipes.IsRecipeUnlocked(recipe));
        }

        // A new host has nothing in memory from the window, so both values must come from the
        // folder.
        using (new GameHost(folder.Options))
            Assert.Equal((true, 0.5f), (KnownRecipes.IsRecipeUnlocked(recipe), AudioManager.MusicVolume));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)] // it was asleep
    public void A_deleted_account_stays_deleted_and_the_player_is_told(bool hasSeenTakeover)
    {
        using var game = MissionScene.Play(9);
        var account = HostedServices.Database.Root().Child($"users/{SaveHandler.UserGuid}");
        if (hasSeenTakeover)
            game.LoseAccount();
        game.Await(account.RemoveAsync());

        // Announced before the tap or the gold below, either of which leads to the failed write.
        game.Expect("Firebase write failed");
        if (hasSeenTakeover)
            game.Tap("Start");
        else
            Own(CurrencyType.Gold, 5);
        game.RunUntil(() => Starting.Message == Translate.T("Account/Deleted"));
        // Gives a late write the time to bring the account back, which the next check would find.
        game.Run(30f);

        Assert.False(Starting.OffersStart || game.Await(account.ReadAsync()).Exists);
        game.Tap("Quit");
        Assert.True(game.WantsToQuit);
    }

    [Fact]
    public void A_mission_that_was_reached_as_the_account_went_pays_by_itself()
    {
        using var game = MissionScene.Play(9);
        MainMissionSaveData.GetSave()!.SetToObjectiveReached();
        game.Await(SaveHandler.FlushPendingWritesAsync());
        // Still 9: the mission is stored as reached but has not been paid when the account goes.
        Assert.Equal(9, MainMissionSaveData.CurrentMissionId);

        game.LoseAccount();
        game.TakeAccountBack();

        // Nothing is tapped here; the game has to move on to the next mission without help.
        game.SkipUntil(() => MainMissionSaveData.CurrentMissionId == 10);
    }
}
