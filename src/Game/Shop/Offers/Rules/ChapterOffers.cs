using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Save;
using Velmoor.Game.Shop.Offers.Records;

namespace Velmoor.Game.Shop.Offers.Rules;

/// <summary>Of the chapters that the player has reached only the furthest pops up, once, and only one in a session.</summary>
internal sealed class ChapterOffers(PopupBundleManager manager)
{
    private PopupBundleData? _selectedChapterPopup;
    private bool _chapterPopupShownThisSession;

    /// <summary>True for every offer that belongs to no chapter.</summary>
    public bool MayPop(PopupBundleData data) => !data.RequireChapterWaystone || data == _selectedChapterPopup;

    public void RefreshChapterBundlePopups()
    {
        var record = PopupBundleThrottleSaveData.GetSave();
        var reached = manager.BundleDatas
            .Where(static data => data.RequireChapterWaystone && PopupBundleManager.IsMainMissionRequirementMet(data)
                && data.GetResolvedIAPData() is { IsAvailable: true })
            .OrderByDescending(static data => (data.ChapterDifficulty, AreaIDOf(data), data.ChapterWaystoneIndexInArea))
            .ThenBy(static data => data.Key, StringComparer.Ordinal)
            .ToList();

        // Earlier chapters are passed by for good; the shop still has them.
        foreach (var earlier in reached.Skip(1).Where(data => !IsHandled(data, record)))
        {
            record.HandledChapterPopupKeys.Add(earlier.Key);
            SaveHandler.Set(record);
        }

        _selectedChapterPopup = reached.Take(1).FirstOrDefault(data =>
            !_chapterPopupShownThisSession && !data.SuppressProactivePopup
            && !IsHandled(data, record) && !PopupBundleManager.IsBundleActive(data));
        manager.Popups.Drop(data => !MayPop(data));
        if (_selectedChapterPopup is not null)
            manager.Popups.TryShowProactivePopup(new ContextualPopupRequest(_selectedChapterPopup, "ChapterProgress"));
    }

    public void MarkShown(PopupBundleData data, PopupBundleThrottleSaveData record)
    {
        if (!data.RequireChapterWaystone)
            return;

        (_selectedChapterPopup, _chapterPopupShownThisSession) = (null, true);
        record.HandledChapterPopupKeys.Add(data.Key);
    }

    private static bool IsHandled(PopupBundleData data, PopupBundleThrottleSaveData record) =>
        record.HandledChapterPopupKeys.Exists(data.MatchesKey);

    private static int AreaIDOf(PopupBundleData data) => AreaData.Find(data.AreaKey)?.ID ?? -1;
}
