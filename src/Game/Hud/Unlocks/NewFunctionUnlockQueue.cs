using Velmoor.Engine.Sprites;
using Velmoor.Engine.Ui;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Records;
using Velmoor.Game.Missions;
using Velmoor.Game.Save;
using Velmoor.Game.Shop.Offers.Rounds;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Hud.Unlocks;

/// <summary>Announces what has opened, one thing after the other, once the screen is free.</summary>
internal sealed class NewFunctionUnlockQueue
{
    private readonly Queue<NewFunctionUnlockPresentation> _waiting = [];
    private PopUPMenuUI_NewFunctionUnlock? _popup;
    private Action? _closed;
    private int _queuedInFrame;

    public bool HasWaiting => _waiting.Count > 0;

    public void Add(NewFunctionUnlockPresentation presentation)
    {
        _waiting.Enqueue(presentation);
        _queuedInFrame = Time.Frame;
    }

    public void AddNewDifficulties()
    {
        for (var tier = 1; tier <= DifficultySystem.LastTier; tier++)
        {
            if (!DifficultySystem.IsUnlocked(tier) || _waiting.Any(waiting => waiting.DifficultyTier == tier))
                continue;
            DifficultySystem.EnsureUnlockedTierEntry(tier);
            if (LevelSaveData.OfTier(tier) is { } save
                && DifficultySystem.ShouldShowUnlockNotification(tier, unlocked: true, save.DifficultyUnlockPopupShown))
                Add(new NewFunctionUnlockPresentation(null, DifficultySystem.GetDisplayName(tier) + " unlocked") { DifficultyTier = tier });
        }
    }

    /// <summary>Never in the frame of the unlock: the dialogue of the same mission comes first.</summary>
    public void Update()
    {
        if (HasWaiting && _popup is null && Time.Frame > _queuedInFrame && QuietMoment.IsNow)
            ShowNext();
    }

    public void Clear()
    {
        _waiting.Clear();
        _popup.OrNull()?.Object.Destroy();
        (_popup, _closed) = (null, null);
    }

    private void ShowNext()
    {
        while (_waiting.TryPeek(out var head) && head.IsRelevant?.Invoke() == false)
            _waiting.Dequeue();
        if (PopUPMenuUI_IAPDailyReward.IsPendingOrOpen || !_waiting.TryDequeue(out var next))
            return;

        var layer = UIController.GetRectTransformWithLayer(UILayers.Overlays);
        _popup = TimedPopupBase.InstantiatePopup<PopUPMenuUI_NewFunctionUnlock>(Template.Named(nameof(PopUPMenuUI_NewFunctionUnlock)), layer)!;
        _popup.Initialize(next.Icon, next.Title, next.FlyTarget, next.DifficultyTier);
        _popup.Closed += GoOn;
        _closed = next.Closed;
        if (next.DifficultyTier > 0 && LevelSaveData.OfTier(next.DifficultyTier) is { } save)
        {
            save.DifficultyUnlockPopupShown = true;
            SaveHandler.Set(save);
        }
    }

    /// <summary>The next follows at once, unless it would cover a screen that has opened meanwhile.</summary>
    private void GoOn()
    {
        var closed = _closed;
        (_popup, _closed) = (null, null);
        closed?.Invoke();
        if (MenuButtonsManager.IsScreenFree)
            ShowNext();
    }
}

/// <summary>One announcement. Its title is translated already.</summary>
internal sealed record NewFunctionUnlockPresentation(Sprite? Icon, string Title)
{
    public Box? FlyTarget { get; init; }

    /// <summary>-1 for a function.</summary>
    public int DifficultyTier { get; init; } = -1;

    public Func<bool>? IsRelevant { get; init; }
    public Action? Closed { get; init; }
}
