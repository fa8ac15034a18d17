using Velmoor.Engine.Storage;

namespace Velmoor.Game.Startup.Settings;

/// <summary>Whether the pad rumbles on this device. It doesn't until the player asks for it.</summary>
public static class HapticPreference
{
    private const string HapticPrefKey = "HapticEnabled";

    public static bool AreHapticsEnabled() => Preferences.GetInt(HapticPrefKey) == 1;

    public static void SetHapticsEnabled(bool enabled)
    {
        Preferences.SetInt(HapticPrefKey, enabled ? 1 : 0);
        Preferences.Save();
    }
}
