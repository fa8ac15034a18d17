/*
 * Shows an amount as a filled bar, tinted by whether it reaches the required amount. While a flash
 * runs its tween owns the colour, and SetView changes only the fill. FillBar_Seperator also draws
 * lines and sets its width from max.
 */
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;

namespace Velmoor.Game.Actors.Bars;

/// <summary>A small bar whose colour tells whether there is enough. It flashes at each full hundred.</summary>
public class FillBarBase : Component
{
    private Tween? _flash;

    public required Image FillImage { get; init; }
    public Color NotEnoughManaColor { get; set; } = Color.Hex(0x6A6478);
    public Color EnoughManaColor { get; set; } = Color.Hex(0x5FB3F2);
    public Color FlashColor { get; set; } = Color.White;
    public float FlashDuration { get; set; } = 0.5f;

    public bool IsFlashing => _flash is { IsActive: true };

    public virtual void SetView(int current, int max, int requiredAmount)
    {
        FillImage.Fill = new Fill(StatsBarBase.Share(current, max));
        if (!IsFlashing)
            FillImage.Color = current < requiredAmount ? NotEnoughManaColor : EnoughManaColor;
        // 200 of 500 starts a flash; an empty bar and a full one don't.
        if (current != max && current != 0 && current % 100 == 0)
            StartFlashing();
    }

    private void StartFlashing()
    {
        _flash?.Kill();
        // Two legs of half FlashDuration each, to FlashColor and back.
        _flash = Tween.Value(FillImage.Color, FlashColor, FlashDuration * 0.5f, color => FillImage.Color = color)
            .Repeat(2, thereAndBack: true).Unscaled().On(this).OnEnd(() => FillImage.Color = EnoughManaColor);
    }
}

public sealed class FillBar_Common : FillBarBase;

/// <summary>With a line at each hundred, and longer the more it holds.</summary>
public sealed class FillBar_Seperator : FillBarBase
{
    public required SceneObject SeperatorContainer { get; init; }
    public float MaxbarWidth { get; set; } = 160f;
    /// <summary>
    /// A divisor: at 2, a max of 100 gives a width of 50, and from 320 up it stays at 160. It must
    /// not exceed MaxbarWidth, or Math.Clamp throws.
    /// </summary>
    public float WidthPerCount { get; set; } = 2f;

    public override void SetView(int current, int max, int requiredAmount)
    {
        base.SetView(current, max, requiredAmount);
        // A max of 500 gives four lines. 100 gives 0 and anything less gives -1, and both show
        // none.
        Separators.Show(SeperatorContainer, max / 100 - 1);
        Get<Box>().Resize(width: Math.Clamp(max / WidthPerCount, WidthPerCount, MaxbarWidth));
    }
}
