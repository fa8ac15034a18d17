/*
 * Steps registered projectiles once per Tick, going through a list of numbered entries. Unregister
 * only takes the number away and leaves the entry, so a step may end any flight without shifting
 * the list under the loop. Entries whose number no longer matches are passed over and removed once
 * the loop is done.
 */
namespace QV.Bullets;

/// <summary>
/// Steps many flights together. They may come and go while it does: each registration has a number, and only the entry
/// with the present number counts.
/// </summary>
public sealed class ProjectileScheduler<TProjectile> where TProjectile : Component
{
    private readonly List<Flight> _flights = new(256);
    private readonly Dictionary<TProjectile, ulong> _registrations = new(256);
    private readonly Func<TProjectile, bool> _isActive;
    private readonly Action<TProjectile, float> _step;
    private ulong _lastRegistration;
    private bool _isTicking;

    /// <param name="isActive">Whether a projectile still flies; one that does not is dropped.</param>
    public ProjectileScheduler(Func<TProjectile, bool> isActive, Action<TProjectile, float> step)
    {
        ArgumentNullException.ThrowIfNull(isActive);
        ArgumentNullException.ThrowIfNull(step);
        _isActive = isActive;
        _step = step;
    }

    /// <summary>
    /// Counts registrations, since _flights may hold outdated entries until a tick ends.
    /// </summary>
    public int ActiveCount => _registrations.Count;

    /// <summary>It is first stepped in the next tick.</summary>
    public void Register(TProjectile projectile)
    {
        // A new number outdates the earlier entry: if a projectile has entries 5 and 6, only 6 is
        // stepped, so it never moves twice.
        _registrations[projectile] = ++_lastRegistration;
        _flights.Add(new Flight(projectile, _lastRegistration));
    }

    public void Unregister(TProjectile? projectile)
    {
        if (projectile is not null)
            _registrations.Remove(projectile);
    }

    public void Clear()
    {
        _flights.Clear();
        _registrations.Clear();
    }

    public void Tick(float deltaTime)
    {
        if (deltaTime <= 0f || _isTicking)
            return;

        _isTicking = true;
        try
        {
            // Taken before the loop, so that entries which a step appends behind these wait for
            // the next tick.
            var count = _flights.Count;
            for (var i = 0; i < count && i < _flights.Count; i++) // a step may clear all
                Step(_flights[i], deltaTime);
        }
        finally
        {
            _isTicking = false;
            DropOldEntries();
        }
    }

    private void Step(Flight flight, float deltaTime)
    {
        if (!IsCurrent(flight))
            return;
        if (!_isActive(flight.Projectile))
        {
            _registrations.Remove(flight.Projectile);
            return;
        }

        try
        {
            _step(flight.Projectile, deltaTime);
        }
        catch (Exception failure)
        {
            // One failing step does not keep the others from theirs. The projectile stays
            // registered and is stepped again next tick.
            Log.Exception(failure, flight.Projectile);
        }
    }

    private bool IsCurrent(Flight flight)
    {
        if (flight.Projectile.Exists())
            return _registrations.TryGetValue(flight.Projectile, out var registration) && registration == flight.Registration;
        _registrations.Remove(flight.Projectile);
        return false;
    }

    private void DropOldEntries()
    {
        for (var i = _flights.Count - 1; i >= 0; i--)
        {
            if (IsCurrent(_flights[i]))
                continue;
            // The last entry fills the gap, which avoids shifting the rest but changes the order
            // of steps. Going backwards, that entry has already been checked: in A, B, C with B
            // outdated, C moves to B's place.
            _flights[i] = _flights[^1];
            _flights.RemoveAt(_flights.Count - 1);
        }
    }

    private readonly record struct Flight(TProjectile Projectile, ulong Registration);
}
