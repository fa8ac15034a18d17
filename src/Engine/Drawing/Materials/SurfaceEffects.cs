/*
 * Boils a material and a renderer's own block down to the few values that drawing needs. Of looks
 * each property up through Values, where the renderer's own value wins, and then merges those that
 * mean the same: two tints are multiplied, three emissions become one light, and two ways of
 * fading become one. Either source may be null.
 */
namespace Velmoor.Engine.Drawing.Materials;

/// <summary>What the properties of a renderer come to: the changes that all its parts carry.</summary>
internal readonly record struct SurfaceEffects(Color Tint, Color Overlay, Color Light, byte Fade, float Warning, byte Outline)
{
    /// <summary>
    /// A Warning of 25 becomes 1. It isn't clamped, so 50 becomes 2.
    /// </summary>
    private const float FullWarning = 25f;

    public static SurfaceEffects Of(Material? material, PropertyBlock? own)
    {
        var values = new Values(material, own);
        var tint = values.Color(MaterialProperty.BaseColor, Color.White) * values.Color(MaterialProperty.Color, Color.White);
        // The stronger of the two fades wins. Dither 0.5 on a fully covering tint gives max(0.5,
        // 0) and is stored as 127. The tint itself is then made opaque, so that its cover doesn't
        // count twice.
        var fade = MathF.Max(values.Number(MaterialProperty.Dither), 1f - tint.A / 255f);

        // A status lies over the paint so that the paint still shows; its emission is light on top.
        var status = values.Color(MaterialProperty.StatusColor, default);
        // A status colour without cover counts as none, even if it was set.
        if (status.A == 0)
            status = values.Color(MaterialProperty.MatCapColor, default);

        return new SurfaceEffects(
            tint with { A = 255 },
            status.Faded(0.5f),
            Brightest(
                Brightest(values.Color(MaterialProperty.EmissionColor, default), values.Color(MaterialProperty.Emissive, default)),
                values.Color(MaterialProperty.StatusEmission, default)),
            (byte)(Math.Clamp(fade, 0f, 1f) * 255f),
            values.Number(MaterialProperty.Warning) / FullWarning,
            (byte)values.Number(MaterialProperty.Outline));
    }

    /// <summary>
    /// Takes the higher value channel by channel, so several lights never add up past the range of
    /// a byte.
    /// </summary>
    private static Color Brightest(Color a, Color b) => new(Math.Max(a.R, b.R), Math.Max(a.G, b.G), Math.Max(a.B, b.B), Math.Max(a.A, b.A));

    /// <summary>The renderer's own value, else the material's.</summary>
    private readonly struct Values(Material? material, PropertyBlock? own)
    {
        public Color Color(MaterialProperty property, Color otherwise)
        {
            if (own is not null && own.HasColor(property))
                return own.GetColor(property);
            return material is not null && material.Has(property) ? material.GetColor(property) : otherwise;
        }

        public float Number(MaterialProperty property) =>
            own is not null && own.HasFloat(property) ? own.GetFloat(property) : material?.GetFloat(property) ?? 0f;
    }
}
