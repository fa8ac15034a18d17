using QV.NormalizedTimeEvents;
using Velmoor.Game.Attacks.Actions;

namespace Velmoor.Game.Actors.Behaviours.Tasks;

/// <summary>Plays actions one after the other. It fails when the foe flinches, or when the target is out of range before one of them.</summary>
internal sealed class ActionTask : TaskState
{
    private Component[]? _listed;
    private Component[] _sequence = [];
    private Component? _action;
    private int _actionIndex;
    private int _generation; // tells the callback of an action that the task has moved on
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
        else if (_actionIndex >= _sequence.Length)
            Finish(success: true);
    }

    public override void Stop(bool stopMovement)
    {
        base.Stop(stopMovement);
        ClearActionCompletion();
    }

    private static Component[] DrawOne(Component[] actions)
    {
        var inPlay = Array.FindAll(actions, static action => action.Exists() && action.Object.ActiveInHierarchy);
        return inPlay.Length == 0 ? [] : [inPlay[Dice.Range(0, inPlay.Length)]];
    }

    private Component FindAction(string id) => Runner.Actions[id];

    private void StartNextAction()
    {
        if (_actionIndex >= _sequence.Length || Owner.isStunned) // the script of a frozen boss runs on, but his body must wait
            return;

        _hasFailed = _castRange > 0f && !Owner.IsTargetInCastRange(_castRange);
        if (!_hasFailed)
            Launch(_action = _sequence[_actionIndex], ++_generation);
    }

    private void Launch(Component action, int generation)
    {
        switch (action)
        {
            case GameActorAction plain:
                plain.SetCachedAction(GoOn);
                plain.DoAction();
                break;
            case IAnimationCombatAction animated:
                animated.RequestAnimation(GoOn);
                break;
            case INormalizedTimeAction instant:
                instant.Execute();
                GoOn();
                break;
            default:
                throw new InvalidOperationException("Unsupported enemy AI action: " + action);
        }

        void GoOn()
        {
            if (generation != _generation)
                return;

            ClearActionCompletion();
            _actionIndex++;
            StartNextAction();
        }
    }

    private void ClearActionCompletion()
    {
        var action = _action;
        _action = null;
        _generation++;
        (action as GameActorAction)?.ClearCachedAction();
        (action as IAnimationCombatAction)?.CancelCompletion();
    }
}
