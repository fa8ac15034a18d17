/*
 * Holds one global switch and one switch for each supported pass and month. The constructor loads
 * them from the device's preferences, and Confirm replaces those for which a database snapshot has
 * a readable value, writing each back to the preferences. IsOnFor looks only at the month switches
 * and not at IsOn, so a caller that needs both must ask both.
 */
using Velmoor.Engine.Storage;
using Velmoor.Services.Database;

namespace Velmoor.Game.Shop.Passes;

/// <summary>The last confirmed value of every switch of the passes. The device keeps them for starts without a network.</summary>
internal sealed class PassSwitches
{
    private const int MonthCount = 12;
    private const string CachedValuePlayerPrefsKey = "KIV_REMOTE_FEATURE_BATTLE_PASS_ENABLED";
    private const string CachedPassValuePlayerPrefsKeyPrefix = "KIV_REMOTE_FEATURE_BATTLE_PASS_ENABLED_PASS_";
    /// <summary>
    /// Relative to the snapshot given to Confirm, as are the paths from PathOf.
    /// </summary>
    private const string GlobalPath = "BattlePassEnabled";
    private const string GlobalNodeWarning = "[BattlePassFeatureGate] Firebase node 'FeatureFlags/BattlePassEnabled'";

    /// <summary>
    /// Must stay above Paths: static fields are initialised in the order they are written, and
    /// Paths reads this list.
    /// </summary>
    public static readonly IReadOnlyList<string> SupportedPassKeys =
        [BattlePassManager.DefaultPassKey, BattlePassManager.UniversalMaterialPassKey, BattlePassManager.UpgradeMaterialPassKey];

    /// <summary>Where operators write each switch.</summary>
    public static readonly IReadOnlyList<string> Paths =
        [GlobalPath, .. SupportedPassKeys.SelectMany(static pass => Enumerable.Range(1, MonthCount).Select(month => PathOf(pass, month)))];

    /// <summary>
    /// Each array has the months from index 0, so March is at index 2. Pass keys match without
    /// regard to case.
    /// </summary>
    private readonly Dictionary<string, bool[]> _passMonthEnabled = new(StringComparer.OrdinalIgnoreCase);

    public bool IsOn { get; private set; } = LoadCachedValue(CachedValuePlayerPrefsKey);

    public PassSwitches()
    {
        foreach (var pass in SupportedPassKeys)
            _passMonthEnabled[pass] = [.. Enumerable.Range(1, MonthCount).Select(month => LoadCachedValue(PreferenceOf(pass, month)))];
    }

    /// <summary>Operators may write a boolean, 0 or 1, or one of the two words. Null for all else.</summary>
    public static bool? ParseRemoteValue(object? remoteValue) => remoteValue switch
    {
        bool isOn => isOn,
        0L => false,
        1L => true,
        string text when bool.TryParse(text, out var isOn) => isOn,
        _ => null,
    };

    /// <summary>What has no switch is on.</summary>
    public bool IsOnFor(string passKey, int month) =>
        month is < 1 or > MonthCount || !_passMonthEnabled.TryGetValue(passKey, out var months) || months[month - 1];

    public void Confirm(DatabaseSnapshot flags)
    {
        if (!flags.Exists)
        {
            Log.Warning($"{GlobalNodeWarning} is missing. Keeping the last confirmed value.");
            return;
        }

        var global = flags.Child(GlobalPath);
        // An unreadable value is not taken as false, since a typing error would then switch all
        // passes off.
        if (ParseRemoteValue(global.Value) is { } isOn)
            IsOn = Cache(CachedValuePlayerPrefsKey, isOn);
        else
            Log.Warning($"{GlobalNodeWarning} {(global.Exists ? "must be a boolean" : "is missing")}. Keeping the last confirmed global value.");

        ConfirmMonths(flags);
        // One save after all values are set, rather than one for each switch.
        Preferences.Save();
    }

    /// <summary>
    /// The month has two digits, so March is 03 here and in the preference key.
    /// </summary>
    private static string PathOf(string pass, int month) => $"BattlePassEnabledByPass/{pass}/{month:D2}";

    private static string PreferenceOf(string passKey, int month) => $"{CachedPassValuePlayerPrefsKeyPrefix}{passKey}_MONTH_{month:D2}";

    /// <summary>
    /// A switch that was never cached reads as 1, so it is on until a snapshot turns it off.
    /// </summary>
    private static bool LoadCachedValue(string preference) => Preferences.GetInt(preference, otherwise: 1) != 0;

    /// <summary>
    /// Hands the value back so that the caller can store and assign it in one step.
    /// </summary>
    private static bool Cache(string preference, bool isOn)
    {
        Preferences.SetInt(preference, isOn ? 1 : 0);
        return isOn;
    }

    private void ConfirmMonths(DatabaseSnapshot flags)
    {
        // Counted so that many missing months give one warning and not a line each.
        var misses = 0;
        foreach (var (pass, months) in _passMonthEnabled)
        {
            for (var month = 1; month <= MonthCount; month++)
            {
                // Only an array element changes, not the dictionary, so the loop over it stays
                // valid.
                if (ParseRemoteValue(flags.Child(PathOf(pass, month)).Value) is { } isOn)
                    months[month - 1] = Cache(PreferenceOf(pass, month), isOn);
                else
                    misses++;
            }
        }

        if (misses > 0)
        {
            Log.Warning($"[BattlePassFeatureGate] {misses} Pass/month Firebase switch value(s) under "
                + "'FeatureFlags/BattlePassEnabledByPass' are missing or malformed. Keeping their last confirmed values.");
        }
    }
}
