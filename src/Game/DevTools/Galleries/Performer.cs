/*
 * Plays the states of the animator's first layer in turn, with the default state between them. It
 * needs an Animator with a controller and a Model on the same object.
 */
using Velmoor.Engine.Animation;
using Velmoor.Engine.Drawing.Effects;
using Velmoor.Engine.Drawing.Models;

namespace Velmoor.Game.DevTools.Galleries;

/// <summary>Shows all that somebody can do, with a little rest and a little run in between.</summary>
public sealed class Performer : Component
{
    private const float SecondsEach = 1.4f;

    private readonly List<string> _states = [];
    private Animator _animator = null!;
    private int _next;

    protected override void OnStarted()
    {
        _animator = Get<Animator>();
        _states.AddRange(_animator.Controller!.StatesOf(0));
        CallEvery(SecondsEach, SecondsEach, PlayNext);
    }

    private void PlayNext()
    {
        var model = Get<Model>();
        // Hides the body when a tick finds it in Death and throws shards instead; a later tick in
        // another state shows it again.
        model.Enabled = !_animator.CurrentState().IsName("Death");
        if (!model.Enabled)
            Shards.Of(model, push: Transform.Forward * -1.5f);

        // Odd counts play a state and even ones rest, of which every second one runs. With 3
        // states the counts 1 to 5 give state 0, run, state 1, rest, state 2, and then 0 rests.
        _next = (_next + 1) % (_states.Count * 2);
        _animator.SetFloat("y", _next % 4 == 2 ? 1f : 0f);
        _animator.CrossFadeInSeconds(_next % 2 == 0 ? AnimatorController.DefaultState : _states[_next / 2], 0.12f);
    }
}
