using System.Runtime.InteropServices;
using Velmoor.Engine.Drawing.Shapes;
using Velmoor.Engine.Scenes;
using Velmoor.Engine.Timing;

namespace Velmoor.Engine.Drawing;

/// <summary>A small light: lanterns, crystals, fires. The eight that matter most to a picture are drawn.</summary>
public sealed class Lamp : Component
{
    [ThreadStatic] private static List<Lamp>? _inPlay;

    public Color Color { get; set; } = Color.Hex(0xFFC25A);

    /// <summary>Metres to where it ends.</summary>
    public float Range { get; set; } = 5f;

    public float Strength { get; set; } = 1f;

    /// <summary>How uneasy it burns, 0 to 1.</summary>
    public float Flicker { get; set; }

    public static ReadOnlySpan<Lamp> InPlay => CollectionsMarshal.AsSpan(_inPlay);

    internal float StrengthNow
    {
        get
        {
            if (Flicker <= 0f)
                return Strength;
            var at = Time.Now * 9f;
            var step = (int)at;
            var share = at - step;
            return Strength * (1f - Flicker * (Noise.Hash(step, Id, 3) * (1f - share) + Noise.Hash(step + 1, Id, 3) * share));
        }
    }

    protected override void OnActivated() => (_inPlay ??= []).Add(this);
    protected override void OnDeactivated() => _inPlay!.Remove(this);
}
