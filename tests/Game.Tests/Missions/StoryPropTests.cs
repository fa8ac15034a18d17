/*
 * Follows the things and people that the story puts into the areas, and checks that they change
 * with the mission and the difficulty. Begin moves the main mission on by hand, Shown lists the
 * props on show and WornBy tells what a foe wears. The two tests of the last quest also walk
 * through its talks, once as a new player and once with a save whose records know no talk of
 * mission 331.
 */
using Velmoor.Engine.Drawing.Models;
using Velmoor.Engine.Input;
using Velmoor.Game.DevTools;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Levels.Guidance;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Save;
using Velmoor.Game.Tests.Levels;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Tests.Missions;

public class StoryPropTests
{
    /// <summary>
    /// No time passes between Begin and the next look, so the props must change at once when the
    /// progress is announced.
    /// </summary>
    [Fact]
    public void The_umbrella_is_locked_away_in_the_rain_until_it_is_asked_for()
    {
        using var game = MissionScene.Play(194);
        Assert.Equal(["Prop/UmbrellaCase", "Rain"], Shown());

        Begin(195);
        Assert.Equal(["Prop/EmptyCase", "Prop/RheasUmbrella", "Rain"], Shown());

        Begin(196);
        Assert.Equal(["Prop/EmptyCase", "Prop/RheasUmbrella"], Shown());
    }

    [Fact]
    public void Shelves_have_come_up_the_stairs_and_foes_have_got_on_only_in_their_difficulty()
    {
        using var game = MissionScene.Play(307);
        Assert.Contains("Prop/StrayShelf", Shown());
        Assert.Equal(["MagdasCrown"], WornBy("Magda"));

        // The tier is set before the area is entered, and the second Magda is added after that, so
        // both are built for the new difficulty.
        Travel.Level.SetTier(0);
        game.GoTo("Furnaces");
        Assert.DoesNotContain("Prop/StrayShelf", Shown());
        Assert.Empty(WornBy("Magda"));
    }

    [Fact]
    public void The_last_quest_leads_home_where_guests_and_last_words_wait()
    {
        using var game = MissionScene.Play(330);
        Deeds.Mission.SetToObjectiveReached();
        // Stops as soon as 331 has begun and no cover is open, for one more Enter would go to the
        // talk that is to be heard next.
        game.RunUntil(() =>
        {
            game.Push(Key.Enter); // takes the reward
            return Deeds.Mission.ID == 331 && !CoverView.IsAnyOpen;
        }, withinSeconds: 30f);
        Assert.Equal(Deeds.Talk("331_Start"), game.Listen(seconds: 5f));
        Assert.Equal(Travel.Place("ferry to Mossgate").Transform, GpsManager.Instance!.GuidancePoint);

        game.GoTo("Area0");
        Assert.Contains("People/Unclaimed", Shown());
        game.StandAt(new Vector3(0f, 0f, 16f));
        Assert.Equal(Deeds.Talk("331_Home"), game.Listen(seconds: 3f));
        game.Meet("Hetty");
        Assert.Equal(Deeds.Talk("331_Reached"), game.Listen(seconds: 3f));

        game.GoTo("MillHill");
        game.GoTo("Area0");
        Assert.Contains("People/Unclaimed", Shown()); // nobody leaves a laid table
    }

    [Fact]
    public void Who_has_been_at_the_supper_when_it_had_no_quest_hears_none_of_it_again()
    {
        using var folder = new AccountFolder();
        using (MissionScene.Play(331, folder.Options))
        {
            var save = TutorialSaveData.GetOrCreateSave();
            // Makes the save of a player who heard the supper's talks under mission 330: no key of
            // 331 is left, while the call and the end of 330 count as played.
            save.PlayedDialogueKeys = [.. save.PlayedDialogueKeys.Where(static key => !key.Contains("_331_")), "MainMission_330_Call", "MainMission_330_End"];
            SaveHandler.Set(save);
        }

        using var game = MissionScene.Play(331, folder.Options);
        game.GoTo("Area0");
        game.StandAt(new Vector3(0f, 0f, 16f));
        Assert.Empty(game.Listen(seconds: 3f));
        game.Meet("Hetty");
        Assert.Empty(game.Listen(seconds: 3f));
    }

    /// <summary>
    /// Writes the number straight into the record, without finishing the mission before, and then
    /// announces the change.
    /// </summary>
    private static void Begin(int mission)
    {
        Deeds.Mission.Edit(record => record.ID = mission);
        MainMissionSaveData.NotifyMainMissionProgressChanged();
    }

    /// <summary>
    /// Adds a new foe at each call, so the answer fits the difficulty in force at that moment.
    /// </summary>
    private static IReadOnlyList<string> WornBy(string foe) => Arena.AddFoe(foe, Vector3.Zero).FindAllInChildren<Model>()[0].Worn;

    /// <summary>
    /// A prop is on show if its stage has exactly one child and that child is active, parents
    /// included. The names come sorted, so expected lists must be sorted too.
    /// </summary>
    private static IEnumerable<string> Shown() =>
        Scene.InPlay<StoryProp>().Where(prop => prop.Stage.Children is [{ ActiveInHierarchy: true }]).Select(prop => prop.Shows).Order();
}
