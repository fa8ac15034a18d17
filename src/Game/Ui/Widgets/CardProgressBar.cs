using Velmoor.Engine.Ui;

namespace Velmoor.Game.Ui.Widgets;

/// <summary>How many cards of a skill the player holds of those that its next level takes.</summary>
public sealed class CardProgressBar : Component
{
    public required Bar Bar { get; set; }
    public required SceneObject UpgradeMarker { get; set; }

    /// <summary>Pale where the cards suffice, but the gold doesn't.</summary>
    public bool HasPaleMarker { set => UpgradeMarker.Get<Image>().Color = Color.White.WithAlpha(value ? 0.35f : 1f); }

    public void SetView(int current, int amountNeed) => Show($"{current}/{amountNeed}", (float)current / amountNeed, current >= amountNeed);

    public void SetMaxView() => Show("MAX", 1f, canUpgrade: false);

    private void Show(string text, float fill, bool canUpgrade) => (Bar.Caption.Text, Bar.Value, UpgradeMarker.Active) = (text, fill, canUpgrade);

    public static CardProgressBar Add(Pane parent, string name = "Cards")
    {
        var bar = parent.Bar(name);
        var marker = Badge.AddArrow(bar.Object, "Upgrade", 60f, Spot.Left, 12f, 6f);
        return bar.Object.Add(new CardProgressBar { Bar = bar, UpgradeMarker = marker });
    }
}
