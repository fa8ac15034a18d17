/*
 * Takes a lease on a buff when the state is entered and gives it back when the state is left or
 * cleaned up. Rebinding passes a new source on to the lease in hand.
 */
using Velmoor.Game.Actors;
using Velmoor.Game.Gear;

namespace Velmoor.Game.Abilities.Calls;

/// <summary>Holds a buff on the owner while the conditions hold.</summary>
internal sealed class MaintainedBuff(string key, string sourceKey) : AbilityEffect
{
    private BuffGrantLease? _applied;
    private bool _isActive;

    public override bool IsStateful => true;

    public override void Rebind(GameActor source, AffixSave? save) => _applied?.Rebind(source, save);
    public override void ExitState(AbilityContext context) => CleanupState();

    public override void CleanupState()
    {
        // The fields are cleared before the lease is disposed, so a call that comes back here
        // finds nothing to dispose again.
        var lease = _applied;
        (_applied, _isActive) = (null, false);
        lease?.Dispose();
    }

    protected override void EnterState(AbilityContext context)
    {
        // Must be set before the buff is acquired: if granting it triggers CleanupState, the flag
        // is false again and the new lease is given back at once.
        _isActive = true;
        var lease = context.Owner.AcquireBuff(key, context.SourceActor, sourceKey, context.Save, reportExecution: false);
        if (_isActive && _applied is null)
            _applied = lease;
        else
            lease.Dispose(); // the grant itself has ended the state
    }
}
