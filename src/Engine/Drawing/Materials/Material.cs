/*
 * Keeps a surface's named values in a PropertyBlock, beside its render queue. Each setter ends by
 * raising Version, so a renderer can compare one number with the last it saw instead of comparing
 * values. Reads go straight to the block. Copy gives a material with values of its own, while
 * Standard is one instance shared by all code on the same thread.
 */
using Velmoor.Engine.Scenes;

namespace Velmoor.Engine.Drawing.Materials;

/// <summary>How a surface takes light. Renderers share one; whoever makes a copy destroys it.</summary>
public sealed class Material : EngineObject
{
    public const int OpaqueQueue = 2000;
    public const int TransparentQueue = 3000;

    /// <summary>
    /// Each thread has its own, made on first use. An initializer here would run on one thread only
    /// and leave null on the others.
    /// </summary>
    [ThreadStatic] private static Material? _standard;

    private readonly PropertyBlock _values = new();
    private int _renderQueue = OpaqueQueue;

    public Material(string name) => Name = name;

    /// <summary>What everything wears that has no other. It knows all properties that the renderer understands.</summary>
    public static Material Standard => _standard ??= MakeStandard();

    public string Name { get; }

    /// <summary>Counts the changes, so that renderers notice them.</summary>
    internal int Version { get; private set; }

    public int RenderQueue
    {
        get => _renderQueue;
        set
        {
            _renderQueue = value;
            Version++;
        }
    }

    /// <summary>The main colour; its cover fades the surface.</summary>
    public Color Color
    {
        get => GetColor(MainColor);
        set => SetColor(MainColor, value);
    }

    /// <summary>
    /// BaseColor when both or neither are held. A material that holds only Color keeps using it, so
    /// setting the main colour adds no second tint for SurfaceEffects to multiply in.
    /// </summary>
    private MaterialProperty MainColor =>
        _values.Has(MaterialProperty.BaseColor) || !_values.Has(MaterialProperty.Color) ? MaterialProperty.BaseColor : MaterialProperty.Color;

    public bool Has(MaterialProperty property) => _values.Has(property);
    public float GetFloat(MaterialProperty property) => _values.GetFloat(property);
    public Color GetColor(MaterialProperty property) => _values.GetColor(property);

    public void SetFloat(MaterialProperty property, float value)
    {
        _values.SetFloat(property, value);
        Version++;
    }

    public void SetInt(MaterialProperty property, int value) => SetFloat(property, value);

    public void SetColor(MaterialProperty property, Color value)
    {
        _values.SetColor(property, value);
        Version++;
    }

    public Material Copy(string? name = null)
    {
        var copy = new Material(name ?? Name) { _renderQueue = _renderQueue };
        // Goes past the setters, so the copy starts at Version 0 whatever this one has reached.
        copy._values.CopyFrom(_values);
        return copy;
    }

    public void Destroy() => IsGone = true;

    public override string ToString() => Name;

    private static Material MakeStandard()
    {
        var material = new Material("Standard");
        // Even the zeros have to be written: PropertyBlock.DiffersFrom passes over what a material
        // doesn't hold, so a renderer's own Dither of 0.5 would count for nothing. The two tints
        // are white because they are multiplied.
        material.SetColor(MaterialProperty.BaseColor, Color.White);
        material.SetColor(MaterialProperty.Color, Color.White);
        material.SetColor(MaterialProperty.EmissionColor, default);
        material.SetColor(MaterialProperty.Emissive, default);
        material.SetColor(MaterialProperty.StatusColor, default);
        material.SetColor(MaterialProperty.StatusEmission, default);
        material.SetColor(MaterialProperty.MatCapColor, default);
        material.SetFloat(MaterialProperty.Dither, 0f);
        material.SetFloat(MaterialProperty.Warning, 0f);
        material.SetFloat(MaterialProperty.Outline, 0f);
        return material;
    }
}
