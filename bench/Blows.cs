/*
 * Puts a hero in the middle of a ring of foes and fires three shots a frame, once above their
 * heads and once at their height. The difference between the two results is what the hits cost.
 */
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.Attacks.Looks;
using Velmoor.Game.DevTools;

namespace Velmoor.Bench;

/// <summary>A real hero's shots among 150 real foes, with their hits, effects and numbers.</summary>
internal static class Blows
{
    private const int Foes = 150;

    [Measurement("blows")]
    private static void Run()
    {
        Measure("500 shots that miss", height: 6f);
        Measure("500 shots, some 3 hits a frame", height: 1f);
    }

    private static void Measure(string what, float height)
    {
        using var game = new GameHost();
        Arena.Open();
        PoolingSystem.Instance.MaxPoolSizePerTemplate = 1000; // as in the game
        var hero = Arena.AddHero();
        hero.SetDamageImmunity(float.MaxValue);
        for (var i = 0; i < Foes; i++)
        {
            // Three staggered rings at 20, 22 and 24: foe 4 stands 22 away at 9.6 degrees.
            var foe = Arena.AddFoe("Wolf", Vector3.Transform(Vector3.UnitZ * (20f + i % 3 * 2f), Angle.AroundUp(i * 360f / Foes)));
            foe.GetStat("Health").SetBaseValue(1e7f);
            foe.GetStat("MovementSpeed").SetBaseValue(0f);
        }

        var arrow = new ProjectilePlan(FlightKind.Shot, "Default", new(LookFamily.Arrow, Color.White)) { Speed = 8f, Range = 22f }.Template;
        var shots = 0;
        // A shot flies 22 / 8 = 2.75 s, or 165 frames, so the air holds its full 495 shots well
        // before the timing starts.
        for (var frame = 0; frame < 400; frame++)
            Frame();
        Meter.Print(what, Frame, rounds: 600);

        void Frame()
        {
            for (var i = 0; i < 3; i++) // for 2.75 s each, at 60 frames a second
                PoolingSystem.LaunchBullet(arrow, Vector3.UnitY * height, Angle.AroundUp(shots++ * 37f), hero, forceIgnoreTarget: true);
            game.Step();
        }
    }
}
