using QV.NormalizedTimeEvents;
using Velmoor.Game.Attacks.Actions;

namespace Velmoor.Game.Actors.Behaviours.Tasks;

/// <summary>Plays actions one after the other. It fails when the foe flinches, or when the target is out of range before one of them.</summary>
internal sealed class ActionTask : TaskState
{
    private Component[]? _listed;
    private ArraySegment<Component> _sequence;
    private Component? _action;
    private int _actionIndex;
    private Action? _completed;
    private int _generation; // tells the callback of an action that was broken off that the task has moved on
    private float _castRange;
    private bool _hasFailed;

    public void Run(string ids, float castRange, bool isRandom)
    {
        if (IsStarting)
        {
            _listed ??= Array.ConvertAll(ids.Split('|'), FindAction);
            (_sequence, _actionIndex, _castRange, _hasFailed) = (isRandom ? DrawOne(_listed) : _listed, 0, castRange, false);
        }

        if (_action is null && !_hasFailed)
            StartNextAction();
        if (_hasFailed || Runner.TakingDamage)
            Finish(success: false);
        else if (_actionIndex >= _sequence.Count)
            Finish(success: true);
    }

    public override void Stop(bool stopMovement)
    {
        base.Stop(stopMovement);
        if (_action is not null)
            (_generation, _completed) = (_generation + 1, null);
        ClearActionCompletion();
    }

    /// <summary>Any of those that are in play; none when none is.</summary>
    private static ArraySegment<Component> DrawOne(Component[] actions)
    {
        var inPlay = 0;
        foreach (var action in actions)
            inPlay += IsInPlay(action) ? 1 : 0;

        var toSkip = inPlay > 0 ? Dice.Range(0, inPlay) : 0;
        for (var i = 0; i < actions.Length; i++)
        {
            if (IsInPlay(actions[i]) && toSkip-- == 0)
                return new ArraySegment<Component>(actions, i, 1);
        }

        return default;
    }

    private static bool IsInPlay(Component action) => action.Exists() && action.Object.ActiveInHierarchy;

    private Component FindAction(string id) => Runner.Actions[id];

    private void StartNextAction()
    {
        if (_actionIndex >= _sequence.Count || Owner.isStunned) // the script of a frozen boss runs on, but his body must wait
            return;

        _hasFailed = _castRange > 0f && !Owner.IsTargetInCastRange(_castRange);
        if (!_hasFailed)
            Launch(_action = _sequence[_actionIndex], _completed ??= CreateCallback(_generation));
    }

    private void Launch(Component action, Action completed)
    {
        switch (action)
        {
            case GameActorAction plain:
                plain.SetCachedAction(completed);
                plain.DoAction();
                break;
            case IAnimationCombatAction animated:
                animated.RequestAnimation(completed);
                break;
            case INormalizedTimeAction instant:
                instant.Execute();
                completed();
                break;
            default:
                throw new InvalidOperationException("Unsupported enemy AI action: " + action);
        }
    }

    private Action CreateCallback(int generation) => () =>
    {
        if (generation != _generation || _action is null)
            return;

        ClearActionCompletion();
        _actionIndex++;
        StartNextAction();
    };

    private void ClearActionCompletion()
    {
        var action = _action;
        _action = null;
        (action as GameActorAction)?.ClearCachedAction();
        (action as IAnimationCombatAction)?.CancelCompletion();
    }
}
