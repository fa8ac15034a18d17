using Velmoor.Engine.Drawing.Cameras;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks.Rows;

namespace Velmoor.Game.Attacks.Feel;

/// <summary>Jolts the camera and stops time for a moment at a hit. Cooldowns in real time keep a flurry from becoming one long shake.</summary>
public sealed class CombatFeelDirector : Singleton
{
    private const float MetresPerAmplitude = 0.9f;

    private static readonly Vector3 JoltDirection = new(0.78f, 0.56f, 0.34f);

    private readonly Cooldown _camera = new(seconds: 0.055f, prioritySeconds: 0.025f);
    private readonly Cooldown _hitStop = new(seconds: 0.075f, prioritySeconds: 0.04f);
    private float _hitStopEndsAt;

    public static CombatFeelDirector? Instance => Newest<CombatFeelDirector>();

    /// <summary>A hit holds time in this frame. That is no pause: the player goes on playing.</summary>
    public bool StopsTime => Time.UnscaledNow - Time.UnscaledDelta < _hitStopEndsAt;

    protected override void OnCreated()
    {
        if (Instance is not null)
            Log.Warning("More than one CombatFeelDirector is active. The newest instance will be used.");
        base.OnCreated();
    }

    protected override void OnActivated() => CombatFeelSettings.EnabledChanged += StopUnlessEnabled;

    protected override void OnFrameUpdate()
    {
        if (Time.UnscaledNow >= _hitStopEndsAt)
            TimeScale.Release(this); // only our own hold: a popup's pause goes on
    }

    protected override void OnDeactivated()
    {
        CombatFeelSettings.EnabledChanged -= StopUnlessEnabled;
        TimeScale.Release(this);
    }

    public static float ResolveCameraStrength(CombatFeelImpactProfile profile, AttackData? attack) =>
        attack is { CameraShakeAmplitude: > 0 }
            ? Math.Clamp(MathF.Max(profile.CameraStrength, attack.CameraShakeAmplitude / 1000f), 0.04f, 0.75f)
            : profile.CameraStrength;

    public static float ResolveCameraDuration(CombatFeelImpactProfile profile, AttackData? attack) =>
        attack is { CameraShakeDuration: > 0 }
            ? Math.Clamp(float.Lerp(profile.CameraDuration, attack.CameraShakeDuration / 1000f, 0.65f), 0.075f, 0.2f)
            : profile.CameraDuration;

    public void PlayImpact(AttackMessage hit, GameActor receiver, bool killingBlow)
    {
        var profile = CombatFeelImpactRules.Resolve(hit, receiver, killingBlow);
        if (!profile.AllowGlobalFeedback)
            return;

        if (CombatFeelSettings.CameraShakeIntensity > 0f && _camera.TryBegin(profile.Priority))
            PlayCameraImpact(ResolveCameraStrength(profile, hit.attackData), ResolveCameraDuration(profile, hit.attackData));
        if (CombatFeelSettings.HitStopIntensity > 0f && _hitStop.TryBegin(profile.Priority))
            PlayHitStop(profile.HitStopDuration);
    }

    /// <summary>A block jolts the camera and never stops time.</summary>
    public void PlayBlock(GameActor receiver)
    {
        var isHero = receiver is HeroPlayer;
        if (CombatFeelSettings.Enabled && CombatFeelSettings.CameraShakeIntensity > 0f && _camera.TryBegin(isHero))
            PlayCameraImpact(isHero ? 0.2f : 0.1f, isHero ? 0.11f : 0.085f);
    }

    /// <summary>The jolt is the same wherever it comes from.</summary>
    public void PlayCameraImpact(float amplitude, float duration)
    {
        var intensity = CombatFeelSettings.CameraShakeIntensity;
        if (!CombatFeelSettings.Enabled || intensity <= 0f)
            return;

        var metres = Math.Clamp(intensity * amplitude, 0.035f, 0.35f) * MetresPerAmplitude;
        CameraImpulse.Play(JoltDirection * metres, Math.Clamp(intensity * duration, 0.075f, 0.2f));
    }

    public void PlayHitStop(float duration)
    {
        var intensity = CombatFeelSettings.HitStopIntensity;
        if (!CombatFeelSettings.Enabled || intensity <= 0f)
            return;

        _hitStopEndsAt = MathF.Max(_hitStopEndsAt, Time.UnscaledNow + Math.Clamp(intensity * duration, 0.025f, 0.11f));
        TimeScale.Hold(this, 0f);
    }

    private void StopUnlessEnabled(bool isEnabled)
    {
        if (isEnabled)
            return;

        CameraImpulse.StopAll();
        TimeScale.Release(this);
    }

    /// <summary>An ordinary impact waits for every impact before it, one with priority only for its like.</summary>
    private sealed class Cooldown(float seconds, float prioritySeconds)
    {
        private float _nextTime;
        private float _nextPriorityTime;

        public bool TryBegin(bool hasPriority)
        {
            var now = Time.UnscaledNow;
            if (now < (hasPriority ? _nextPriorityTime : _nextTime))
                return false;

            _nextTime = now + seconds;
            if (hasPriority)
                _nextPriorityTime = now + prioritySeconds;
            return true;
        }
    }
}
