using Velmoor.Engine.Pathfinding;
using Velmoor.Game.DevTools.Autoplay;
using Velmoor.Game.Ui.Steering;

namespace Velmoor.Game.Tests.Foes;

/// <summary>Else whoever runs in rings beats everybody without looking at a fight.</summary>
public sealed class ForesightTests
{
    [Theory]
    [InlineData("Magda", "Subject")]
    [InlineData("Magda", "Subject", 15)]
    [InlineData("December", "Frost")]
    [InlineData("December", "Flakes")]
    [InlineData("Gulp", "Tongue")]
    [InlineData("Gulp", "Hop")]
    [InlineData("Gulp", "Hop", 144)]
    [InlineData("Tollmaster", "Charge")]
    [InlineData("OversleptBear", "Swipe")]
    [InlineData("Filer", "Plane")]
    [InlineData("Filer", "Plane", 15, 2f)]
    [InlineData("SledGoat", "Sledge", 60, 2f)]
    [InlineData("SledGoat", "Sledge", 60, 2f, 600f)] // a rider: when it strikes, he is right behind it
    public void A_foe_hits_a_hero_who_runs_on_round_it_but_not_one_who_turns_at_the_warning(
        string key, string action, int framesPerSecond = 60, float distance = 4f, float speed = 430f)
    {
        Assert.Equal((1, 0), (CountHits(turns: false), CountHits(turns: true)));

        int CountHits(bool turns)
        {
            using var duel = new Duel(key, distance, framesPerSecond);
            duel.Hero.GetStat("MovementSpeed").SetBaseValue(speed);
            duel.Script($"Delay(1.5)\nPlayAction(\"{action}\", 0)\nDelay(100)");
            var side = 1f;
            while (Time.Now < 5f)
            {
                if (turns && duel.Warnings.Count > 0)
                    side = -1f;
                var away = (duel.Hero.Transform.Position - duel.Foe.Transform.Position).Flat().Normalized();
                duel.Hero.Dragging(new Vector3(away.Z, 0f, -away.X) * side);
                duel.Game.Step();
            }

            return duel.Hits.Count;
        }
    }

    /// <summary>So people run who don't look: key after key, and not round the foe.</summary>
    [Theory]
    [InlineData("OrcSlinger", "Knob")]
    [InlineData("Candler", "Dark")]
    [InlineData("Moler", "Upheaval")]
    public void Small_circles_beside_a_foe_are_no_shelter(string key, string action)
    {
        using var duel = new Duel(key, distance: 5f, framesPerSecond: 30);
        duel.Script($"PlayAction(\"{action}\", 0)\nAttackCooldown(0.3)");
        for (var turns = 0f; Time.Now < 15f; turns = MathF.Floor(Time.Now / 0.45f))
        {
            duel.Hero.Dragging(Vector3.Transform(Vector3.UnitZ, Angle.AroundUp(turns * 45f)));
            duel.Game.Step();
        }

        Assert.InRange(duel.Hits.Count, duel.Begun.Count / 2, duel.Begun.Count);
    }

    [Theory]
    [InlineData(false, 8f)] // where the wall stops him, and not behind it
    [InlineData(true, 5f)] // where he stands
    public void A_foe_aims_no_farther_than_the_hero_gets(bool letsGo, float spot)
    {
        using var duel = new Duel("Magda", distance: -6f);
        var ground = Scene.Find<NavSurface>()!;
        ground.Obstacles = [[new(-9f, 8f), new(9f, 8f), new(9f, 8.5f), new(-9f, 8.5f)]];
        ground.Rebuild();
        duel.Script("Delay(1)\nPlayAction(\"Subject\", 0)\nDelay(100)");
        duel.Game.RunUntil(() =>
        {
            if (letsGo && duel.Hero.Transform.Position.Z >= 5f)
                duel.Hero.MouseUp();
            else
                duel.Hero.Dragging(Vector3.UnitZ);
            return duel.Warnings.Count > 0;
        });

        Assert.Equal(spot, duel.Warnings[0].Transform.Position.Z, 0.6f);
    }

    /// <summary>Else whoever leaves one warning runs into the next.</summary>
    [Fact]
    public void A_foe_strikes_at_where_a_hero_is_who_has_just_set_out()
    {
        using var duel = new Duel("Magda");
        duel.Script("Delay(1)\nPlayAction(\"Subject\", 0)\nDelay(100)");
        duel.Game.RunUntil(() =>
        {
            if (Time.Now > 1.2f)
                duel.Hero.Dragging(Vector3.UnitX);
            return duel.Warnings.Count > 0;
        });

        Assert.InRange(duel.Hero.Transform.Position.X, 0.5f, 2f);
        Assert.Equal(duel.Hero.Transform.Position.X, duel.Warnings[0].Transform.Position.X, 0.3f);
    }

    [Theory]
    [InlineData(60, 1f, 0f)] // each blow holds time for a moment
    [InlineData(15, 0.25f, 1f)] // one slow frame among short ones
    public void An_uneven_frame_hides_no_runner(int framesPerSecond, float scale, float scaleNowAndThen)
    {
        using var duel = new Duel("Magda", distance: 4f, framesPerSecond);
        duel.Script("Delay(1.9)\nPlayAction(\"Subject\", 0)\nDelay(100)");
        var steering = InputManager.Instance!.Controller;
        steering.Enabled = false;
        steering.Enabled = true; // as a quest's reward does: from now on he moves after his own hook
        for (var frame = 0; Time.Now < 5f; frame++)
        {
            var away = (duel.Hero.Transform.Position - duel.Foe.Transform.Position).Flat().Normalized();
            Legs.Steer(new Vector3(away.Z, 0f, -away.X));
            TimeScale.Hold(duel, frame % 40 == 0 ? scaleNowAndThen : scale);
            duel.Game.Step();
        }

        Assert.Single(duel.Hits);
    }

    [Theory]
    [InlineData("Wolf")]
    [InlineData("PanBeetle")]
    [InlineData("Duchess")]
    public void A_foe_hits_a_hero_who_runs_up_to_it_and_stops_where_his_weapon_reaches(string key)
    {
        using var duel = new Duel(key, distance: 17f, isArmed: true);
        duel.Foe.SetToAlert(invokeOthers: false);
        var reach = duel.Hero.uniqueWeapon!.EquipmentData!.GetAttackRange() + duel.Foe.Agent.Radius;
        duel.Game.RunUntil(() =>
        {
            Legs.Steer(duel.Distance > reach * 0.95f ? Vector3.UnitZ : Vector3.Zero);
            return duel.Hits.Count > 0 || duel.Begun.Count > 1;
        });

        Assert.Single(duel.Begun);
    }

    [Theory]
    [InlineData("Moler")]
    [InlineData("PanBeetle")]
    public void Running_to_and_fro_through_a_foe_is_no_shelter(string key)
    {
        using var duel = new Duel(key, isArmed: true);
        duel.Foe.SetDamageImmunity(60f);
        duel.Foe.SetToAlert(invokeOthers: false);
        var way = Vector3.UnitZ;
        while (Time.Now < 60f)
        {
            var toFoe = (duel.Foe.Transform.Position - duel.Hero.Transform.Position).Flat();
            if (duel.Distance > 12f)
                way = toFoe;
            Legs.Steer(way);
            duel.Game.Step();
        }

        Assert.NotEmpty(duel.Hits);
    }
}
