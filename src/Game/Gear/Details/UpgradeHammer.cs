using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Gear.Details;

/// <summary>Strikes the card that it lies on, throws sparks and is gone after a second, also while the game is paused.</summary>
internal sealed class UpgradeHammer : Component
{
    private const float SwingSeconds = 0.12f;
    private const float LifeSeconds = 1f;
    private const int SparkCount = 8;

    public required Image Hammer { get; init; }

    protected override void OnActivated()
    {
        var group = Get<CanvasGroup>();
        new Sequence()
            .Append(Tween.Value(-25f, 85f, SwingSeconds, angle => Hammer.Transform.LocalAngles = Vector3.UnitZ * angle).With(Ease.InCubic))
            .Insert(SwingSeconds, ThrowSparks)
            .Insert(0.35f, Tween.Value(1f, 0f, 0.25f, alpha => group.Alpha = alpha))
            .Insert(LifeSeconds, Object.Destroy)
            .Unscaled().On(this);
    }

    private void ThrowSparks()
    {
        for (var i = 0; i < SparkCount; i++)
        {
            var spark = Kit.Icon(Object, "Spark", "Spark", Dice.Range(36f, 60f)).At(Spot.Center);
            spark.Color = Palette.Gold;
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / SparkCount);
            Tween.Value(Vector2.Zero, new Vector2(cos, sin) * Dice.Range(110f, 170f), 0.45f, place => spark.Box.AnchoredPosition = place)
                .With(Ease.OutQuad).Unscaled().On(spark);
        }
    }

    [Template(nameof(UpgradeHammer))]
    private static void Build(SceneObject root)
    {
        root.Add(new CanvasGroup { BlocksPointer = false });
        var hammer = Kit.Icon(root, "Hammer", "Hammer", 165f).At(Spot.Center, 105f, -45f);
        (hammer.Color, hammer.Shadow) = (Color.Hex(0x6F7A94), Palette.Dark);
        hammer.Box.Pivot = new Vector2(0.2f, 0.1f);
        root.Add(new UpgradeHammer { Hammer = hammer });
    }
}
