namespace Velmoor.Game.Attacks.Looks;

/// <summary>Turns its object, anew from where it was built each time it comes into play.</summary>
public sealed class Spinner : Component
{
    private float _startedAt;

    public Vector3 DegreesPerSecond { get; set; }

    /// <summary>For how long it turns; 0 never stops.</summary>
    public float Seconds { get; set; }

    protected override void OnActivated()
    {
        _startedAt = Time.Now;
        Transform.LocalRotation = Quaternion.Identity;
    }

    protected override void OnFrameUpdate()
    {
        var age = Time.Now - _startedAt;
        Transform.LocalAngles = DegreesPerSecond * (Seconds > 0f ? MathF.Min(age, Seconds) : age);
    }
}
