using Velmoor.Engine.Ui;

namespace Velmoor.Game.Ui.Motion;

/// <summary>Keeps a list that fits into its window from being dragged around.</summary>
public sealed class ScrollRectAutoLock : Component
{
    private bool _defaultVertical;
    private bool _defaultHorizontal;

    /// <summary>So much may stick out before it scrolls.</summary>
    public float UnlockPadding { get; set; } = 1f;

    public bool ForceDisableHorizontal { get; set; } = true;

    /// <summary>Measures again, after the list was filled.</summary>
    public void RefreshNow()
    {
        var scroll = Get<ScrollView>();
        if (scroll.Content is not { } content)
            return;
        var fits = content.Height <= (scroll.Viewport ?? scroll.Box).Height + MathF.Max(0f, UnlockPadding);
        scroll.Vertical = _defaultVertical && !fits;
        scroll.Horizontal = _defaultHorizontal && !ForceDisableHorizontal;
        if (fits)
            scroll.VerticalPosition = 1f;
    }

    protected override void OnCreated()
    {
        var scroll = Get<ScrollView>();
        (_defaultVertical, _defaultHorizontal) = (scroll.Vertical, scroll.Horizontal);
    }

    protected override void OnActivated() => RefreshNow();
}
