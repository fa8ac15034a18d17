/*
 * Checks the picture during a talk: the camera frames hero and boss above the paper and then holds
 * still, and effects around the hero clear or stay. The first test builds its own panel and moves
 * the boss around the hero, with time after each change for the camera to settle. The second
 * starts a real talk through TutorialManager and counts particles.
 */
using Velmoor.Engine.Drawing.Cameras;
using Velmoor.Engine.Drawing.Effects;
using Velmoor.Engine.Drawing.Models;
using Velmoor.Engine.Windows;
using Velmoor.Game.DevTools;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Tutorial.Dialogue;
using Velmoor.Game.Tests.Levels;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Tests.Missions;

public class TalkCameraTests
{
    private const string LongText = "Everything that was ever lost belongs to somebody now. There are no more errands. Whatever you like.";

    [Theory]
    [InlineData(1280, 720, "CharacterNames/Tubb")]
    [InlineData(540, 960, "CharacterNames/Tubb")]
    [InlineData(540, 960, "Hero")] // the boss lies there beaten
    public void Who_talks_and_who_listens_stand_above_the_paper_wherever_they_met(int width, int height, string speaker)
    {
        using var game = MissionScene.Play(188);
        Screen.Resize(width, height);
        game.GoTo("Velmoor_Office");
        game.Run(1f);
        // Arriving may open a talk of its own. It is closed and the camera given 3 seconds, so
        // that the place noted below is the one at rest.
        Scene.Find<TutorialPanel>()?.Close();
        game.Run(3f);
        var hero = Travel.Hero;
        var place = Camera.Main!.Transform.Position;

        // Four sides and a slant, each about 11 units away, so that the framing can't depend on
        // where the two happen to stand.
        foreach (var way in new[] { Vector3.UnitZ, -Vector3.UnitZ, Vector3.UnitX, -Vector3.UnitX, new Vector3(-0.7f, 0f, 0.7f) })
        {
            var boss = Arena.AddFoe("Tubb", hero.Transform.Position);
            boss.Transform.Position = hero.Transform.Position + way * 11f;
            var panel = Template.Named(nameof(TutorialPanel)).Instantiate(UIController.GetRectTransformWithLayer(UILayers.Prompts)).Get<TutorialPanel>();
            panel.PlaySequence([new TutorialDialogueLine(speaker, "Hello"), new TutorialDialogueLine("Hero", LongText)], null);
            game.Run(1.5f);
            var first = Camera.Main.Transform.Position;

            var tall = boss.FindInChildren<Model>()!.Plan.Height;
            // Both pairs of feet and the top of the boss must lie in the picture, with the top
            // edge of the paper as their lower limit.
            foreach (var point in new[] { hero.Transform.Position, boss.Transform.Position, boss.Transform.Position + Vector3.UnitY * tall })
            {
                var seen = Camera.Main.WorldToViewport(point);
                Assert.InRange(seen.X, 0.03f, 0.97f);
                Assert.InRange(seen.Y, panel.MeasureTop(), 0.95f);
            }

            game.Run(1f);
            panel.Advance();
            game.Run(1.5f);
            // The camera's place is compared exactly, though speaker and length of text have both
            // changed.
            Assert.Equal((LongText, first), (panel.Line, Camera.Main.Transform.Position)); // nothing swims while one reads

            // Panel and boss go before the next round, and the camera gets time to return; after
            // the last round it must be within 0.5 of its old place.
            panel.Object.Destroy();
            boss.Object.Destroy();
            game.Run(1.5f);
        }

        Assert.True(Vector3.Distance(place, Camera.Main.Transform.Position) < 0.5f);
    }

    [Theory]
    [InlineData("Gear/MountPuff", false)]
    [InlineData("Gear/HoofDust", true)]
    public void Smoke_in_which_the_hero_arrives_clears_while_he_talks_and_what_always_flies_waits(string effect, bool stays)
    {
        using var game = MissionScene.Play(43);
        var particles = Template.Named(effect).Instantiate(Travel.Hero.Transform.Position).Get<ParticleSystem>();
        particles.Play();
        // Gives the effect a moment to fly before the talk begins, so that there is something to
        // clear or to keep.
        game.Run(0.1f);
        TutorialManager.Instance!.PlaySequenceByKey("MainMission_43_Reached");

        game.Run(1f);

        Assert.Equal(stays, particles.Count > 0);
    }
}
