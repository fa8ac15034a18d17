using Velmoor.Engine.Ui;

namespace Velmoor.Game.Ui;

/// <summary>Good news that closes by itself. It lies on a layer without being one of the popups that the back key closes.</summary>
public abstract class TimedPopupBase : Component
{
    private Routine? _life;
    private bool _isClosing;

    /// <summary>Comes once, just before it is destroyed.</summary>
    public event Action? Closed;

    /// <summary>In real time, before it begins to leave. What another popup covers is not seen, and stays.</summary>
    public float VisibleDurationSeconds { get; set; } = 1.5f;

    public float FadeDurationSeconds { get; set; } = 0.25f;
    public required CanvasGroup CanvasGroup { get; set; }
    public required Button CloseButton { get; set; }

    /// <returns>Null when there is nothing to show: one that switches itself off while it wakes is taken away again.</returns>
    public static T? InstantiatePopup<T>(Template? template, SceneObject? layer) where T : TimedPopupBase
    {
        if (template is null || layer is null)
            return null;
        var copy = template.Instantiate(layer);
        if (copy.Active && copy.Find<T>() is { } popup)
            return popup;
        copy.Destroy();
        return null;
    }

    public void CloseImmediately()
    {
        if (_isClosing)
            return;
        OnImmediateClose();
        CanvasGroup.Alpha = 0f;
        PutOutOfReach();
        CompleteClose();
    }

    protected override void OnActivated()
    {
        _isClosing = false;
        CloseButton.OnClick.Add(CloseImmediately);
        OnPopupOpened();
        _life = Start(Live());
    }

    protected override void OnDeactivated()
    {
        CloseButton.OnClick.Remove(CloseImmediately);
        _life?.Stop();
        OnPopupDisabled();
    }

    protected virtual void OnPopupOpened() { }
    protected virtual void OnPopupDisabled() { }

    /// <summary>The player did not wait for its end.</summary>
    protected virtual void OnImmediateClose() { }

    protected virtual void OnBeforeClose() { }

    /// <summary>How it leaves: it fades.</summary>
    protected virtual IEnumerator<Wait> PlayExit()
    {
        PutOutOfReach();
        var start = CanvasGroup.Alpha;
        for (var elapsed = 0f; elapsed < FadeDurationSeconds;)
        {
            elapsed += Time.UnscaledDelta;
            CanvasGroup.Alpha = start * (1f - Math.Clamp(elapsed / FadeDurationSeconds, 0f, 1f));
            yield return Wait.Frame;
        }
    }

    protected void PutOutOfReach() => (CanvasGroup.Interactable, CanvasGroup.BlocksPointer) = (false, false);

    private IEnumerator<Wait> Live()
    {
        for (var seen = 0f; seen < VisibleDurationSeconds; seen += UIController.IsCoveredByOpenPopup(Object) ? 0f : Time.UnscaledDelta)
            yield return Wait.Frame;
        yield return Wait.For(PlayExit());
        CompleteClose();
    }

    private void CompleteClose()
    {
        if (_isClosing)
            return;
        _isClosing = true;
        OnBeforeClose();
        Closed?.Invoke();
        Object.Destroy();
    }
}
