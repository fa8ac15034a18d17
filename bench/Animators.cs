/*
 * Two measurements time whole game steps with many animated people. The first builds a crowd of
 * bare bodies, 150 and then 1,500, and times the same step twice: alone, and followed by reading
 * the bones of every rig, so the gap between the two lines is the price of the bones. The second
 * makes 150 full characters from one template and sends them after a moving point. In both, a
 * frame counter shared with the timed closure runs on from round to round and staggers who strikes
 * when.
 */
using System.Numerics;
using QV.CharacterActors;
using QV.CharacterViews;
using QV.StylizedAnimation;
using Velmoor.Engine.Animation;
using Velmoor.Engine.Hosting;
using Velmoor.Engine.Pathfinding;
using Velmoor.Engine.Scenes;
using Velmoor.Game.Actors;

namespace Velmoor.Bench;

/// <summary>A crowd that runs and fights, seen and unseen.</summary>
public static class Animators
{
    [Measurement("animators")]
    private static void Run()
    {
        foreach (var count in new[] { 150, 1500 })
        {
            using var game = new GameHost();
            var people = Enumerable.Range(0, count).Select(i => People.AddBody(new SceneObject("Person"), "OrcRecruit")).ToArray();
            var frame = 0;
            Meter.Print($"a frame of {count:N0} animators that nobody sees", Play);
            Meter.Print($"a frame of {count:N0} animators on the screen", () =>
            {
                Play();
                foreach (var person in people)
                    _ = person.Get<Rig>().Bones;
            });

            void Play()
            {
                frame++;
                for (var i = 0; i < people.Length; i++)
                {
                    // The remainder is taken first, so the value runs from 0 to 0.99: frame 1 and
                    // person 149 give 150 % 100 / 100 = 0.5.
                    people[i].SetFloat("y", (frame + i) % 100 / 100f);
                    if ((frame + i) % 60 == 0)
                        people[i].Play("Attack");
                }

                game.Step();
            }
        }
    }

    /// <summary>Each has a motor, a view and three actions, and chases the same prey.</summary>
    [Measurement("characters")]
    private static void RunCharacters()
    {
        using var game = new GameHost();
        new SceneObject("Field").Add(new NavSurface { Ground = [[new(0f, 0f), new(60f, 0f), new(60f, 60f), new(0f, 60f)]] });
        var orc = new Template("Orc", root =>
        {
            root.Add(new NavAgent { UpdatesRotation = false });
            root.Add(new CharacterActorController());
            var body = root.AddChild("Body");
            People.AddBody(body, "OrcRecruit");
            body.Add(new CharacterViewBase());
            // Get looks for the view on the body, so the view has to be added before this line.
            root.Add(new StylizedAnimationBinding { SpeedTarget = body.Get<CharacterViewBase>() });
            foreach (var state in new[] { "Attack", "Hit", "Cast" })
                root.AddChild(state, new StylizedAnimationState { AnimationData = new StylizedAnimationInfo { StateName = state } });
        });
        // Fifteen to a row: number 31 stands at x = 5 + 1 * 3 = 8 and z = 5 + 2 * 4 = 13. The
        // whole grid lies within the 60 by 60 field.
        var orcs = Enumerable.Range(0, 150)
            .Select(i => orc.Instantiate(new Vector3(5f + i % 15 * 3f, 0f, 5f + i / 15 * 4f)).Get<CharacterActorController>())
            .ToArray();
        // Looked up once, ahead of the timing, so that the search is no part of a frame.
        var actions = orcs.Select(one => one.FindInChildren<StylizedAnimationState>()!).ToArray();
        var frame = 0;
        Meter.Print("a frame of 150 characters that chase and strike", () =>
        {
            frame++;
            // A circle of radius 25 about the middle of the field, once around in some 628 frames.
            var prey = new Vector3(30f + 25f * MathF.Sin(frame * 0.01f), 0f, 30f + 25f * MathF.Cos(frame * 0.01f));
            for (var i = 0; i < orcs.Length; i++)
            {
                orcs[i].Motor.MoveAgentWithDestionation(prey, movementMultiplier: 1f);
                if ((frame + i) % 120 == 0)
                    actions[i].Play();
            }

            game.Step();
        }, rounds: 1000);
    }
}
