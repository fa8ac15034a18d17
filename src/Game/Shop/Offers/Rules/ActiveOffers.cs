using Velmoor.Game.Save;
using Velmoor.Game.Shop.Offers.Records;
using Velmoor.Game.Shop.Offers.Views;
using static Velmoor.Game.Shop.Offers.PopupBundleManager;

namespace Velmoor.Game.Shop.Offers.Rules;

/// <summary>The offers that have come and can still be opened, and their buttons on the HUD.</summary>
internal sealed class ActiveOffers(PopupBundleManager manager)
{
    private readonly List<PopupBundleData> _activeBundles = [];
    private readonly Dictionary<string, PopupBundleButton> _registeredButtons = [];

    /// <summary>In the order in which they came. One whose time is up stays until the next restore.</summary>
    public IReadOnlyList<PopupBundleData> Bundles => _activeBundles;

    public void RegisterButton(PopupBundleButton button) => _registeredButtons[button.Bundle.Key] = button;

    /// <summary>A newer button of the same offer stays.</summary>
    public void UnregisterButton(PopupBundleButton button)
    {
        if (FindButton(button.Bundle) == button)
            _registeredButtons.Remove(button.Bundle.Key);
    }

    public PopupBundleButton? FindButton(PopupBundleData data) => _registeredButtons.GetValueOrDefault(data.Key);

    /// <summary>Makes the list agree with the records.</summary>
    public void RestoreActiveBundles()
    {
        var active = manager.BundleDatas.RemoveAll(static data => !IsBundleActive(data) || !IsMainMissionRequirementMet(data));
        if (_activeBundles.SequenceEqual(active))
        {
            manager.Trace("RestoreActiveBundles skipped notification because the active bundle sequence did not change.");
            return;
        }

        _activeBundles.Clear();
        _activeBundles.AddRange(active);
        manager.NotifyActiveBundlesChangedSafely(nameof(RestoreActiveBundles));
    }

    /// <summary>For silent offers and those of a login, which get their button whether or not a popup follows.</summary>
    public void ActivateBundleAtOnce(PopupBundleData data, long timestamp)
    {
        MarkPopped(data, timestamp);
        manager.Trace(TryAdd(data, $"TryPopBundle:{data.Key}")
            ? $"Bundle added to activeBundles. bundleKey={data.Key}, activeCount={_activeBundles.Count}"
            : $"Bundle was already in activeBundles. bundleKey={data.Key}, activeCount={_activeBundles.Count}");
        RefreshButton(data);
    }

    /// <summary>An offer that is still active keeps its times.</summary>
    public void ActivateBundleAfterPopupOpened(PopupBundleData data, long timestamp, string source)
    {
        if (!IsBundleActive(data))
            MarkPopped(data, timestamp);
        TryAdd(data, $"PopupOpened:{source}:{data.Key}");
        RefreshButton(data);
    }

    /// <returns>False when it is in the list already.</returns>
    public bool TryAdd(PopupBundleData data, string source)
    {
        if (_activeBundles.Exists(active => active.MatchesKey(data.Key)))
            return false;

        _activeBundles.Add(data);
        manager.NotifyActiveBundlesChangedSafely(source);
        return true;
    }

    /// <summary>Records from before buttons had a countdown of their own begin it now.</summary>
    public void BackfillMenuButtonStartTimes()
    {
        foreach (var data in manager.BundleDatas)
        {
            if (string.IsNullOrWhiteSpace(data.MenuButtonTimerGameDataKey) || ResolveSaveData(data) is not { MenuButtonStartTime: < 1 } save)
                continue;

            save.MenuButtonStartTime = ResolveProactivePopupTimestamp();
            SaveHandler.Set(save);
            manager.Trace($"Backfilled menu-button start time. bundleKey={data.Key}, timestamp={save.MenuButtonStartTime}");
        }
    }

    private void MarkPopped(PopupBundleData data, long timestamp)
    {
        var save = ResolveSaveData(data);
        (save ?? new PopupBundleSaveData { KEY = data.Key }).MarkPopped(timestamp);
        manager.Trace($"Bundle marked popped. bundleKey={data.Key}, timestamp={timestamp}, hadExistingSave={save is not null}");
    }

    /// <summary>An offer that comes again may still be in the list, with a button that hid itself when its time was up.</summary>
    private void RefreshButton(PopupBundleData data)
    {
        if (FindButton(data) is not { } button)
        {
            manager.Trace($"No registered bundle button found. bundleKey={data.Key}");
            return;
        }

        try
        {
            button.RefreshButton();
            manager.Trace($"Registered bundle button refreshed. bundleKey={data.Key}");
        }
        catch (Exception failure) // the offer has come all the same, and must still be counted
        {
            Log.Error($"[PopupBundleManager] Error refreshing button: {failure.Message}");
        }
    }
}
