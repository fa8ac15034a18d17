namespace Velmoor.Game.Missions.Wanted;

/// <summary>What waits for a wanted poster: first the claim of a main mission, then, after its burst, everything else.</summary>
internal sealed class PresentationQueue(Func<bool> isPresenting)
{
    private readonly List<Action> _deferredContinuations = [];
    private readonly List<Action> _deferredMainMissionClaims = [];
    private readonly HashSet<int> _pendingMainMissionClaimIds = [];
    private readonly HashSet<int> _burstingClaimIds = [];
    private bool _waitingForMainMissionBurst;

    public bool IsBusy => _waitingForMainMissionBurst || isPresenting();

    public void Defer(Action continuation) => _deferredContinuations.Add(continuation);

    public void RegisterClaim(int missionId) => _pendingMainMissionClaimIds.Add(missionId);

    public void DeferClaim(int missionId, Action claim)
    {
        RegisterClaim(missionId);
        _deferredMainMissionClaims.Add(claim);
    }

    /// <summary>The mission is paid, and its rewards are still flying.</summary>
    public void NoteClaimed(int missionId) => _burstingClaimIds.Add(missionId);

    public void CompleteClaim(int missionId)
    {
        _burstingClaimIds.Remove(missionId);
        if (!_pendingMainMissionClaimIds.Remove(missionId))
            return;
        _waitingForMainMissionBurst = _pendingMainMissionClaimIds.Count > 0;
        ReleaseDeferredContinuations();
    }

    /// <summary>A mission can move on without a claim, as when the account is read anew. Nobody must wait for that claim.</summary>
    public void DropClaimsExcept(int? reachedMissionId)
    {
        if (_pendingMainMissionClaimIds.RemoveWhere(id => id != reachedMissionId && !_burstingClaimIds.Contains(id)) > 0)
            _waitingForMainMissionBurst &= _pendingMainMissionClaimIds.Count > 0;
        ReleaseDeferredContinuations();
    }

    /// <summary>A poster has closed.</summary>
    public void Resume()
    {
        if (isPresenting())
            return;
        _waitingForMainMissionBurst = _pendingMainMissionClaimIds.Count > 0;
        InvokeContinuations(_deferredMainMissionClaims);
        ReleaseDeferredContinuations();
    }

    private static void InvokeContinuations(List<Action> waiting)
    {
        Action[] continuations = [.. waiting];
        waiting.Clear(); // first, for they may have to wait again
        foreach (var continuation in continuations)
        {
            try
            {
                continuation();
            }
            catch (Exception failure)
            {
                Log.Warning("[MainObjectiveFeature] Deferred continuation failed: " + failure.Message);
            }
        }
    }

    private void ReleaseDeferredContinuations()
    {
        if (!IsBusy)
            InvokeContinuations(_deferredContinuations);
    }
}
