/*
 * Takes one character round a fixed course to show each way its motor can move it. A single
 * endless coroutine walks, dashes, jumps and warps, with a pause after each. Dashes and jumps end
 * through the Arrive callback, which sets the flag the coroutine waits on.
 */
using QV.CharacterActors;
using Velmoor.Engine.Animation;
using Velmoor.Engine.Drawing.Models;
using Velmoor.Engine.Pathfinding;
using Velmoor.Game.Actors;

namespace Velmoor.Game.DevTools.Labs;

/// <summary>Runs, dashes and leaps from place to place, then warps back to where it began.</summary>
public sealed class Leaper : Component
{
    /// <summary>
    /// Walking ends within this distance, as the agent may not stop exactly on the point.
    /// </summary>
    private const float Near = 0.1f;

    private bool _hasArrived;

    public required CharacterActorController Controller { get; init; }
    public required Words Words { get; init; }
    public required Vector3[] Places { get; init; }

    /// <summary>
    /// Needs at least four places: the start, then the ends of the walk, the dash and the jump.
    /// </summary>
    public static void Add(SceneObject parent, Words words, string person, params Vector3[] places)
    {
        var root = parent.AddChild(person);
        root.Transform.Position = places[0];
        root.Add(new NavAgent());
        var look = root.AddChild("Look");
        People.AddBody(look, person);
        root.Add(new Leaper { Controller = root.Add(new CharacterActorController { View = look.Add(new LabCharacterView()) }), Words = words, Places = places });
    }

    protected override void OnStarted() => Start(GoRound());

    private IEnumerator<Wait> GoRound()
    {
        var motor = Controller.Motor;
        while (true)
        {
            while (Vector3.Distance(Transform.Position, Places[1]) > Near)
            {
                motor.MoveAgentWithDestionation(Places[1], movementMultiplier: 1f);
                yield return Wait.Frame;
            }

            // Ends the walk first, so the agent's own movement does not work against the dash.
            motor.StopMovement();
            yield return Wait.Seconds(0.4f);
            // Must come before the motor call: it lowers the flag, which would otherwise still be
            // up from the last leap and end the wait at once.
            Begin("Dash", "Dash", Places[2]);
            motor.MoveDash(Places[2] - Transform.Position, Places[2], duration: 0.35f, easing: 0, accountForEmptySpace: false, Arrive);
            yield return Wait.Until(() => _hasArrived);
            yield return Wait.Seconds(0.6f);

            Begin("Jump", "Jump", Places[3]);
            motor.JumpDash(Places[3] - Transform.Position, Places[3], duration: 0.8f, jumpPower: 1.8f, easing: 0, accountForEmptySpace: false, Arrive);
            yield return Wait.Until(() => _hasArrived);
            yield return Wait.Seconds(0.6f);

            // A warp takes no callback, so there is no arrival to wait for.
            motor.WarpTo(Places[0]);
            Say("Warp");
            yield return Wait.Seconds(0.6f);
        }
    }

    private void Begin(string word, string state, Vector3 place)
    {
        _hasArrived = false;
        Transform.LookAt(place);
        Controller.Animator!.CrossFadeInSeconds(state, 0.05f);
        Say(word);
    }

    private void Arrive()
    {
        _hasArrived = true;
        Controller.Animator!.CrossFadeInSeconds(AnimatorController.DefaultState, 0.15f);
    }

    private void Say(string word) =>
        Words.Say(Transform.Position + Vector3.UnitY * (Controller.View!.Get<Model>().Plan.Height + 0.2f), word, Color.Hex(0xFFF4D8));
}
