using Velmoor.Game.DevTools.Buttons;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Items.Drops;

/// <summary>The buttons with which a tester makes all drops more or less likely.</summary>
public sealed class DebugDropRate : Component
{
    private const float MinDebugDropRateMultiplier = 0.01f;
    private const float MaxDebugDropRateMultiplier = 100f;

    [ThreadStatic] private static float? _multiplier;

    public static float Multiplier => _multiplier ?? 1f;
    public static string DebugDropRateMultiplierLabel => $"{Multiplier:0.##}x";

    public static void SetDebugDropRateMultiplier(float multiplier)
    {
        _multiplier = Math.Clamp(multiplier, MinDebugDropRateMultiplier, MaxDebugDropRateMultiplier);
        HintViewManager.PlayRawMessage("Drop rate " + DebugDropRateMultiplierLabel);
    }

    [Button("More drops")]
    public void IncreaseDebugDropRateMultiplier() => SetDebugDropRateMultiplier(Multiplier * 2f);

    [Button("Fewer drops")]
    public void DecreaseDebugDropRateMultiplier() => SetDebugDropRateMultiplier(Multiplier * 0.5f);

    [Button("Usual drops")]
    public void ResetDebugDropRateMultiplier() => SetDebugDropRateMultiplier(1f);
}
