using QV.NormalizedTimeEvents;
using QV.StylizedAnimation;
using Velmoor.Game.Attacks.Actions;

namespace Velmoor.Game.Actors.Behaviours.Tasks;

/// <summary>Plays actions one after the other. It fails when the foe flinches, or when the target is out of range before one of them.</summary>
internal sealed class ActionTask : TaskState
{
    private string _ids = "";
    private Component? _action;
    private int _actionIndex;
    private int _endIndex;
    private Action _completed;
    private int _generation; // tells the callback of an action that was broken off that the task has moved on
    private float _castRange;
    private float _due; // when the action would have begun if time did not come in frames
    private float _launchedAt;
    private bool _hasFailed;

    public ActionTask() => _completed = CreateCallback(_generation);

    /// <returns>Whether all are done, and none has failed.</returns>
    public bool Run(string ids, float castRange, bool isRandom)
    {
        if (IsStarting)
        {
            (_ids, _castRange, _hasFailed, _due) = (ids, castRange, false, StartTime);
            var count = ids.AsSpan().Count('|') + 1;
            (_actionIndex, _endIndex) = isRandom ? DrawOne(count) : (0, count);
        }

        if (_action is null && !_hasFailed)
            StartNextAction();
        if (_hasFailed || Runner.TakingDamage)
            Finish(success: false);
        else if (_actionIndex >= _endIndex)
            return FinishWhenDue();
        return false;
    }

    public override void Stop(bool stopMovement)
    {
        base.Stop(stopMovement);
        if (_action is StylizedAnimationState_DashAttack { FallbackAction: not null }) // it hands the callback on, beyond our cancelling
            _completed = CreateCallback(++_generation);
        ClearActionCompletion();
    }

    private static bool IsInPlay(Component action) => action.Exists() && action.Object.ActiveInHierarchy;

    /// <summary>Any of those that are in play; none when none is.</summary>
    private (int Start, int End) DrawOne(int count)
    {
        var inPlay = 0;
        for (var i = 0; i < count; i++)
            inPlay += IsInPlay(ActionAt(i)) ? 1 : 0;

        var toSkip = inPlay > 0 ? Dice.Range(0, inPlay) : 0;
        for (var i = 0; i < count; i++)
        {
            if (IsInPlay(ActionAt(i)) && toSkip-- == 0)
                return (i, i + 1);
        }

        return default;
    }

    private Component ActionAt(int index)
    {
        var ids = _ids.AsSpan().Split('|');
        for (var i = 0; i <= index; i++)
            ids.MoveNext();
        return Runner.Actions.GetAlternateLookup<ReadOnlySpan<char>>()[_ids.AsSpan(ids.Current)];
    }

    private void StartNextAction()
    {
        if (_actionIndex >= _endIndex)
            return;

        _launchedAt = Time.Now;
        _hasFailed = _castRange > 0f && !Owner.IsTargetInCastRange(_castRange);
        if (!_hasFailed)
            Launch(_action = ActionAt(_actionIndex), _completed);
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

    private bool FinishWhenDue()
    {
        EndAt(_due);
        Finish(success: true);
        return true;
    }

    private Action CreateCallback(int generation) => () =>
    {
        if (generation != _generation || _action is null)
            return;

        var animation = _action as StylizedAnimationState ?? (_action as StylizedAnimationEffectListener)?.Animation;
        _due += Time.RecentOrNow(animation?.EndedAt ?? Time.Now) - _launchedAt;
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
