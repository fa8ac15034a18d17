using Velmoor.Engine.Sprites;
using Velmoor.Engine.Ui;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Records;
using Velmoor.Game.Save;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Hud.Unlocks;

/// <summary>Announces what has opened, one thing after the other.</summary>
internal sealed class NewFunctionUnlockQueue
{
    private readonly Queue<NewFunctionUnlockPresentation> _waiting = [];
    private PopUPMenuUI_NewFunctionUnlock? _popup;
    private int _queuedInFrame;

    public bool HasWaiting => _waiting.Count > 0;

    /// <summary>Never in the frame of the unlock.</summary>
    public bool CanShow => Time.Frame > _queuedInFrame && QuietMoment.IsNow;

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

    public void Clear()
    {
        _waiting.Clear();
        _popup.OrNull()?.Object.Destroy();
    }

    public void ShowNext()
    {
        var next = _waiting.Dequeue();
        if (next.IsRelevant?.Invoke() == false)
            return;

        var layer = UIController.GetRectTransformWithLayer(UILayers.Overlays);
        _popup = TimedPopupBase.InstantiatePopup<PopUPMenuUI_NewFunctionUnlock>(Template.Named(nameof(PopUPMenuUI_NewFunctionUnlock)), layer)!;
        _popup.Initialize(next.Icon, next.Title, next.FlyTarget, next.DifficultyTier);
        if (next.Closed is { } closed)
            _popup.Closed += closed;
        if (next.DifficultyTier > 0 && LevelSaveData.OfTier(next.DifficultyTier) is { } save)
        {
            save.DifficultyUnlockPopupShown = true;
            SaveHandler.Set(save);
        }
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
