namespace Velmoor.Game.Attacks.Feel;

/// <summary>Whether hits are felt, and how strongly in each of the three channels: 0 to 2, 1 as designed.</summary>
public static class CombatFeelSettings
{
    private const float Strongest = 2f;

    [ThreadStatic] private static bool _isOff;
    [ThreadStatic] private static (float Body, float Camera, float HitStop)? _channels;

    [field: ThreadStatic]
    public static event Action<bool>? EnabledChanged;

    /// <summary>With the mean of the channels.</summary>
    [field: ThreadStatic]
    public static event Action<float>? IntensityChanged;

    public static bool Enabled
    {
        get => !_isOff;
        set
        {
            if (value == Enabled)
                return;

            _isOff = !value;
            if (value && Intensity <= 0f)
                SetChannelIntensities(1f, 1f, 1f);
            EnabledChanged?.Invoke(value);
        }
    }

    /// <summary>The mean of the channels. Setting it sets all three, and 0 switches the feel off.</summary>
    public static float Intensity
    {
        get => (Channels.Body + Channels.Camera + Channels.HitStop) / 3f;
        set
        {
            SetChannelIntensities(value, value, value);
            Enabled = value > 0f;
        }
    }

    public static float BodyFeedbackIntensity
    {
        get => Channels.Body;
        set => SetChannelIntensities(value, Channels.Camera, Channels.HitStop);
    }

    public static float CameraShakeIntensity
    {
        get => Channels.Camera;
        set => SetChannelIntensities(Channels.Body, value, Channels.HitStop);
    }

    public static float HitStopIntensity
    {
        get => Channels.HitStop;
        set => SetChannelIntensities(Channels.Body, Channels.Camera, value);
    }

    private static (float Body, float Camera, float HitStop) Channels => _channels ?? (1f, 1f, 1f);

    public static void SetChannelIntensities(float body, float cameraShake, float hitStop)
    {
        var channels = (Math.Clamp(body, 0f, Strongest), Math.Clamp(cameraShake, 0f, Strongest), Math.Clamp(hitStop, 0f, Strongest));
        if (channels == Channels)
            return;

        _channels = channels;
        IntensityChanged?.Invoke(Intensity);
    }

    public static void ResetRuntimeState() => (_isOff, _channels, EnabledChanged, IntensityChanged) = (false, null, null, null);
}
