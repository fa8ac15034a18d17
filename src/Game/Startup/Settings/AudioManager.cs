using Velmoor.Engine.Sound;
using Velmoor.Engine.Storage;

namespace Velmoor.Game.Startup.Settings;

/// <summary>Keeps the two volumes on the device, and sets the buses to them as soon as the loudspeaker is open.</summary>
public sealed class AudioManager : Singleton
{
    private const string MusicVolumeKey = "MusicVolume", SfxVolumeKey = "SFXVolume";
    private const float ApplySavedVolumesTimeoutSeconds = 5f;

    public static AudioManager? Instance => Newest<AudioManager>();
    public static float MusicVolume => Preferences.GetFloat(MusicVolumeKey, 1f);
    public static float SFXVolume => Preferences.GetFloat(SfxVolumeKey, 1f);

    protected override void OnActivated() => QueueApplySavedVolumes();

    public void SetMusicVolume(float volume) => SetVolume(MusicVolumeKey, volume);

    public void SetSFXVolume(float volume) => SetVolume(SfxVolumeKey, volume);

    private static bool TryApplySavedVolumes()
    {
        if (Audio.FindBus("bus:/Music") is not { } music || Audio.FindBus("bus:/SFX") is not { } effects)
            return false;
        (music.Volume, effects.Volume) = (MusicVolume, SFXVolume);
        return true;
    }

    private static IEnumerator<Wait> ApplySavedVolumesWhenReady()
    {
        for (var elapsed = 0f; !TryApplySavedVolumes(); elapsed += Time.UnscaledDelta)
        {
            if (elapsed >= ApplySavedVolumesTimeoutSeconds)
            {
                Log.Warning("[AudioManager] The audio buses were not bound within 5 seconds. Saved audio volumes were not applied yet.");
                yield break;
            }

            yield return Wait.Frame;
        }
    }

    private void SetVolume(string key, float volume)
    {
        Preferences.SetFloat(key, volume);
        Preferences.Save();
        QueueApplySavedVolumes();
    }

    private void QueueApplySavedVolumes()
    {
        StopAll();
        Start(ApplySavedVolumesWhenReady());
    }
}
