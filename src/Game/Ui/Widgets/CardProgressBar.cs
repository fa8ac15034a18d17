using Velmoor.Engine.Ui;

namespace Velmoor.Game.Ui.Widgets;

/// <summary>How many cards of a skill the player holds of those that its next level takes.</summary>
public sealed class CardProgressBar : Component
{
    public required Bar Bar { get; set; }
    public required SceneObject UpgradeMarker { get; set; }

    public void SetView(int current, int amountNeed) => Show($"{current}/{amountNeed}", (float)current / amountNeed, current >= amountNeed);

    public void SetMaxView() => Show("MAX", 1f, canUpgrade: false);

    private void Show(string text, float fill, bool canUpgrade) => (Bar.Caption.Text, Bar.Value, UpgradeMarker.Active) = (text, fill, canUpgrade);

    public static CardProgressBar Add(Pane parent, string name = "Cards")
    {
        var bar = parent.Bar(name);
        var marker = Kit.Icon(bar.Object, "Upgrade", "UpgradeArrow", 60f).At(Spot.Left, 12f, 6f).Object;
        Box.Of(marker).Pivot = new Vector2(0.5f);
        marker.Transform.LocalRotation = Angle.Around(Vector3.UnitZ, 90f); // the picture points right
        marker.Active = false;
        return bar.Object.Add(new CardProgressBar { Bar = bar, UpgradeMarker = marker });
    }
}
