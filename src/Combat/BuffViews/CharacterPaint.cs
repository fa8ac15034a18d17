/*
 * Overrides single material values on the renderers of one character through their property
 * blocks. Each public method hands its value and a static write function to Change, which fetches
 * each renderer's block, writes to it and applies it again. Restoring removes the entry from the
 * block, so the material's own value counts again.
 */
using QV.CharacterViews;
using Velmoor.Engine;
using Velmoor.Engine.Drawing;
using Velmoor.Engine.Drawing.Materials;

namespace QV.BuffViews;

/// <summary>Lays values over the materials of a whole character. Without a view there is nothing to paint.</summary>
internal readonly struct CharacterPaint(CharacterViewBase? view)
{
    private static readonly MaterialProperty Layer1Alpha = new("_Layer1Alpha");

    public void Set(MaterialProperty property, Color color) =>
        Change((property, color), static (values, change) => values.SetColor(change.property, change.color));

    public void Set(MaterialProperty property, float number) =>
        Change((property, number), static (values, change) => values.SetFloat(change.property, change.number));

    /// <summary>Only where the material has such a layer.</summary>
    public void SetLayer1Alpha(float alpha)
    {
        // A lambda in a struct can't capture a primary constructor parameter, so it captures this
        // copy.
        var character = view;
        Change(alpha, static (values, alpha) => values.SetFloat(Layer1Alpha, alpha), renderer => character!.TryGetOriginalLayer1Alpha(renderer, out _));
    }

    public void ResetLayer1Alpha() => Restore(Layer1Alpha);

    /// <summary>Lets the materials decide again.</summary>
    public void Restore(MaterialProperty property) => Change(property, static (values, property) => values.Remove(property));

    private void Change<T>(T change, Action<PropertyBlock, T> write, Func<Renderer, bool>? isMeant = null)
    {
        // Without a view the count is null and the comparison false, so the loop ends before view!
        // is reached.
        for (var i = 0; i < view.OrNull()?.Renderers.Count; i++)
        {
            var renderer = view!.Renderers[i];
            // Without a test the comparison is null == false, which is false, so the renderer is
            // painted.
            if (view.GetRendererPropertyBlock(renderer) is not { } values || isMeant?.Invoke(renderer) == false)
                continue;
            write(values, change);
            view.ApplyRendererPropertyBlock(renderer, values);
        }
    }
}
