/*
 * Checks when foes and bosses speak: at the first meeting, at their death, and not again once
 * their words have been said. Each test sets a mission, brings the hero before a foe by travel or
 * through Arena, and compares what Listen returns with the lines of a Talk. The names of the talks
 * carry the mission they belong to, so a foe met early can be seen to use the words of a mission
 * still to come.
 */
using Velmoor.Engine.Drawing;
using Velmoor.Engine.Drawing.Materials;
using Velmoor.Engine.Text;
using Velmoor.Game.Actors;
using Velmoor.Game.DevTools;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Missions.Tutorial.Dialogue;
using Velmoor.Game.Tests.Levels;
using Velmoor.Game.Ui;
using static Velmoor.Game.Tests.Missions.Deeds;

namespace Velmoor.Game.Tests.Missions;

/// <summary>Foes speak where the hero faces them, whatever the mission.</summary>
public class FoeTalkTests
{
    [Fact]
    public void A_boss_who_is_met_before_his_mission_speaks_there_and_never_to_an_empty_place()
    {
        using var game = MissionScene.Play(188);
        game.GoTo("Velmoor_Office");
        Assert.Equal(Talk("189_Start"), game.Listen(seconds: 3f));

        var registrar = game.Get<Boss>();
        registrar.KillGameActor(null);
        game.RunUntil(() => Scene.Find<TutorialPanel>() is not null, withinSeconds: 1f);
        // While the last words are pending, time stands still and the boss keeps his colours. He
        // turns black only after the panel has been read.
        Assert.Equal((false, 0f), (IsBlack(registrar), TimeScale.Current));
        Assert.Equal(Talk("189_Reached"), game.Listen(seconds: 0.5f));
        Assert.True(IsBlack(registrar));

        game.GoTo("Area0");
        Mission.SetToObjectiveReached();
        game.RunUntil(() => Mission.ID == 190, withinSeconds: 20f);
        // Mission 189 is finished back in Area0, far from the boss. Only its closing talk may
        // follow, not the start or death lines already heard.
        Assert.Equal(Talk("189_End"), game.Listen(seconds: 3f));
    }

    [Theory]
    [InlineData(230, 1, "240_Start")] // before his mission
    [InlineData(290, 2, "307_Start")]
    [InlineData(290, 1, null)] // there he has said it all
    public void A_foe_has_other_words_in_each_difficulty_and_says_them_once(int missionID, int tier, string? talk)
    {
        using var game = MissionScene.Play(missionID);
        // The same area is entered at the given tier, which decides the words: during mission 290,
        // tier 2 has the talk of 307 and tier 1 has none left.
        Travel.Level.TeleportToWaystone(AreaData.Find("Area0"), tier);
        game.Arrive();

        // The second round uses a newly made foe, so silence there shows that the game remembers
        // the talk and not just the foe.
        for (var meeting = 0; meeting < 2; meeting++)
        {
            var magda = Arena.AddFoe("Magda", Travel.Hero.Transform.Position + Vector3.UnitZ * 5f);
            magda.SetToAlert(invokeOthers: false);
            Assert.Equal(meeting == 0 && talk is not null ? Talk(talk) : [], game.Listen(seconds: 1f));
            magda.Object.Destroy();
        }
    }

    [Fact]
    public void Who_comes_in_a_wave_speaks_there()
    {
        using var game = MissionScene.Play(13);
        game.GoTo("OrcStronghold");

        Assert.Equal(Talk("13_Start"), game.Listen(seconds: 4f));
    }

    /// <summary>
    /// The hero counts as still there at 27 units and as gone at 30, so the limit lies between the
    /// two.
    /// </summary>
    [Theory]
    [InlineData(27f, true)]
    [InlineData(30f, false)]
    public void A_boss_whom_poison_finishes_has_last_words_only_for_who_is_still_there(float distance, bool speaks)
    {
        using var game = MissionScene.Play(110);
        var hatchoo = Arena.AddFoe("Hatchoo", Travel.Hero.Transform.Position - Vector3.UnitX * distance);
        game.Step();

        // Damage from an effect, credited to the hero, kills without a blow from him, so the
        // distance alone decides whether there are last words.
        hatchoo.ApplyEffectDamage(int.MaxValue, Travel.Hero, this);

        Assert.Equal(speaks ? Talk("114_Reached") : [], game.Listen(seconds: 1f));
    }

    [Fact]
    public void Nobody_sends_the_hero_to_a_boss_whom_he_has_beaten()
    {
        using var game = MissionScene.Play(53);
        // Kills the boss of mission 54 while 53 is still running. His last words come at once, and
        // finishing 53 then leads straight to 55, with no talk that sends the hero to him.
        Kill("December");
        Assert.Equal(Talk("54_Reached"), game.Listen(seconds: 3f));

        Mission.SetToObjectiveReached();
        game.RunUntil(() => Mission.ID == 55, withinSeconds: 20f);
        Assert.Empty(game.Listen(seconds: 1f));
    }

    private static bool IsBlack(Boss boss)
    {
        var body = boss.FindAllInChildren<Renderer>()[0];
        // A renderer without a property block gives null, which isn't black, so a boss who was
        // never tinted counts as not black.
        return boss.View.GetRendererPropertyBlock(body)?.GetColor(MaterialProperty.BaseColor) == Color.Black;
    }
}
