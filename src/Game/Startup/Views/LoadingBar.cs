using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Startup.Views;

/// <summary>The splash screen's bar. It follows the work at an even pace, and never runs backwards or jumps after a long frame.</summary>
public sealed class LoadingBar : Component
{
    private const float LoadingFillSpeed = 1f;
    private const float MaxLoadingFillDeltaTime = 1f / 30f;

    private float _target;

    public required Bar Bar { get; init; }
    public required WaitingNote Note { get; init; }

    public float Fill { get; private set; }

    public void AdvanceLoadingFill(float seconds)
    {
        if (Fill < _target)
            Show(MathF.Min(_target, Fill + MathF.Min(seconds, MaxLoadingFillDeltaTime) * LoadingFillSpeed));
    }

    public void FillTo(float share)
    {
        if (share <= _target)
            return;
        _target = MathF.Min(share, 1f);
        Note.Restart();
    }

    public void Empty()
    {
        _target = 0f;
        Note.Restart();
        Show(0f);
    }

    private void Show(float fill)
    {
        Fill = fill;
        Bar.Jump(fill);
    }
}
