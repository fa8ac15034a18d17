/*
 * Ticks a snapshot of the actor's buffs and removes those that run out. A buff with its own timer
 * goes at once, while for shared timers only the key is noted and settled after all have ticked,
 * so three stacks ending together cause one expiry.
 */
using QV.Buffs;
using Velmoor.Game.Abilities.Rows;

namespace Velmoor.Game.Actors.Grants;

/// <summary>Lets time pass for an actor's buffs. Stacks that share a timer run out as their row says: all at once, or one by one.</summary>
internal sealed class BuffTicker(BuffContainer container)
{
    private readonly List<Buff> _snapshot = [];
    private readonly List<string> _expiredKeys = [];
    /// <summary>
    /// Turns away a nested call, which would otherwise add to the snapshot and clear it under the
    /// outer loop.
    /// </summary>
    private bool _isTicking;

    public void Tick(float deltaTime)
    {
        var buffs = container.ActiveBuffs;
        if (_isTicking || buffs.Count == 0)
            return;

        _isTicking = true;
        try
        {
            for (var i = 0; i < buffs.Count; i++)
                _snapshot.Add(buffs[i]); // what is granted meanwhile waits for the next frame
            for (var i = _snapshot.Count - 1; i >= 0; i--)
                Tick(_snapshot[i], deltaTime);
            foreach (var key in _expiredKeys)
                ExpireTogether(key);
        }
        finally
        {
            _snapshot.Clear();
            _expiredKeys.Clear();
            _isTicking = false;
        }
    }

    private void Tick(Buff buff, float deltaTime)
    {
        if (!buff.Tick(deltaTime))
            return;

        if (buff.RootBuffData is not KivBuffData { SharesTimer: true })
            container.RemoveInstance(buff);
        else if (!_expiredKeys.Contains(buff.BuffKey))
            _expiredKeys.Add(buff.BuffKey);
    }

    /// <summary>
    /// Searches again, because an earlier expiry may have removed or renewed the stacks.
    /// </summary>
    private void ExpireTogether(string key)
    {
        if (FindExpired(key) is not { RootBuffData: KivBuffData row } expired)
            return; // granted again meanwhile

        if (row.OnDurationExpired == "RemoveBuff")
        {
            container.Remove(key);
        }
        else if (row.RemoveExpiryStack?.Invoke() == true)
        {
            expired.ResetDuration();
        }
        else
        {
            // Read before the removal, so that this cannot alter the answer. With no
            // RemoveExpiryStack, three buffs at zero become two with fresh timers; if it exists
            // but returned false, the others keep theirs.
            var holdsOwnStacks = row.RemoveExpiryStack is not null;
            container.RemoveInstance(expired);
            if (!holdsOwnStacks)
                RestartTimers(key);
        }
    }

    private Buff? FindExpired(string key)
    {
        var buffs = container.ActiveBuffs;
        for (var i = 0; i < buffs.Count; i++)
        {
            if (buffs[i] is { HasDuration: true, RemainingDuration: <= 0f } buff && buff.BuffKey == key)
                return buff;
        }

        return null;
    }

    /// <summary>
    /// Uses the snapshot, so stacks granted during this tick are not restarted.
    /// </summary>
    private void RestartTimers(string key)
    {
        foreach (var buff in _snapshot)
        {
            if (buff.RootBuffData?.Key == key)
                buff.ResetDuration();
        }
    }
}
