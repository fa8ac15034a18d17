namespace Velmoor.Game.Attacks.Flights;

/// <summary>Lies still and goes off once, after a delay.</summary>
public sealed class BulletDelayAttack : Bullet
{
    private float? _dueTime;

    public EventList OnDelayedEvents { get; } = new();
    public float DelayTime { get; set; }

    protected override void OnFrameUpdate()
    {
        base.OnFrameUpdate();
        if (!CanHit || _dueTime is not { } due || Time.Now < due)
            return;

        _dueTime = null;
        OnDelayedEvents.Invoke();
    }

    protected override void InitializeFlight(Vector3 position, Vector3 direction) => _dueTime = Time.Now + DelayTime;
}
