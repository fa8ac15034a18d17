/*
 * Keeps the gold pickups of the last WindowSeconds in a queue and shows their sum divided by the
 * age of the oldest. Count adds to the queue and to _sum as each event arrives, the frame update
 * takes expired entries out of both, and so _sum stays equal to what is queued.
 */
using Velmoor.Engine.Ui;
using Velmoor.Game.Items.Drops.Kinds;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Items.Cards;

/// <summary>Writes how much gold a second the hero has been picking up of late.</summary>
public sealed class GoldEarnPerSeconds : Component
{
    private readonly Queue<(float Time, int Amount)> _pickups = new();
    private long _sum;
    /// <summary>
    /// Starts at -1, which no rate of gains equals, so that even a first rate of 0 is written.
    /// </summary>
    private long _shownRate = -1;

    public required Label GoldPerSecText { get; set; }
    public float WindowSeconds { get; set; } = 5f;

    protected override void OnActivated() => DropItemCurrency_Gold.OnGoldItemPickedUp += Count;

    protected override void OnFrameUpdate()
    {
        while (_pickups.TryPeek(out var oldest) && oldest.Time < Time.Now - WindowSeconds)
            _sum -= _pickups.Dequeue().Amount;

        var seconds = _pickups.TryPeek(out var first) ? Time.Now - first.Time : 0f;
        // Pickups of 30 and 50 with the oldest 4 seconds old give 80 / 4 = 20/s.
        var rate = (long)MathF.Round(_sum / MathF.Max(0.001f, seconds));
        GoldPerSecText.Enabled = seconds >= 1f && !UIController.HasOpenPopup(); // over a shorter time the rate says nothing
        if (GoldPerSecText.Enabled && rate != _shownRate)
            (_shownRate, GoldPerSecText.Text) = (rate, $"{rate}/s");
    }

    protected override void OnDeactivated() => DropItemCurrency_Gold.OnGoldItemPickedUp -= Count;

    private void Count(int amount)
    {
        _pickups.Enqueue((Time.Now, amount));
        _sum += amount;
    }
}
