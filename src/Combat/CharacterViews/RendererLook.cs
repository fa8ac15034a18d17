using Velmoor.Engine.Drawing;
using Velmoor.Engine.Drawing.Materials;

namespace QV.CharacterViews;

/// <summary>What a character view changes about one renderer, and the way back.</summary>
internal sealed class RendererLook(Renderer renderer)
{
    private const int TransparentMode = 5;

    private static readonly MaterialProperty RenderingMode = new("_RenderingMode");

    /// <summary>Materials differ in what they call their colours.</summary>
    private static readonly MaterialProperty[] FlashingColors =
        [MaterialProperty.BaseColor, MaterialProperty.Color, new("_Albedo_Color"), MaterialProperty.EmissionColor, new("_Emission_color")];

    private readonly IReadOnlyList<Material?> _ownMaterials = renderer.SharedMaterials;
    private readonly PropertyBlock _values = new();
    private readonly List<FadeCopy> _fadeCopies = [];
    private Material? _flashing;

    public Renderer Renderer => renderer;

    /// <summary>The alpha of the first layer as the character's maker chose it, where the material has one.</summary>
    public float? Layer1Alpha { get; } = renderer.SharedMaterials is [{ } first, ..] && first.Has(CharacterViewBase.Layer1AlphaProperty)
        ? first.GetFloat(CharacterViewBase.Layer1AlphaProperty)
        : null;

    /// <summary>The renderer's present values. Hand them back with <see cref="Apply"/>.</summary>
    public PropertyBlock TakeValues()
    {
        renderer.GetPropertyBlock(_values);
        return _values;
    }

    /// <summary>A renderer carries values of its own only while they differ from its materials.</summary>
    public void Apply(PropertyBlock values)
    {
        var materials = renderer.SharedMaterials;
        for (var i = 0; i < materials.Count; i++)
        {
            if (materials[i] is not { } material || !values.DiffersFrom(material))
                continue;
            renderer.SetPropertyBlock(values);
            return;
        }

        values.Clear();
        renderer.SetPropertyBlock(null);
    }

    public void Set(MaterialProperty property, float value)
    {
        var values = TakeValues();
        values.SetFloat(property, value);
        Apply(values);
    }

    public void Set(MaterialProperty property, Color value)
    {
        var values = TakeValues();
        values.SetColor(property, value);
        Apply(values);
    }

    /// <summary>Drops the override, so that the materials' own value shows.</summary>
    public void Restore(MaterialProperty property)
    {
        var values = TakeValues();
        values.Remove(property);
        Apply(values);
    }

    public void Flash(Color color)
    {
        _flashing = FindFlashing();
        if (_flashing is null)
            return;
        var values = TakeValues();
        foreach (var property in FlashingColors)
        {
            if (_flashing.Has(property))
                values.SetColor(property, color);
        }

        Apply(values);
    }

    public void EndFlash()
    {
        if (_flashing is null)
            return;
        foreach (var property in FlashingColors)
        {
            if (_flashing.Has(property))
                Restore(property);
        }

        _flashing = null;
    }

    public void RestoreMaterials() => renderer.SharedMaterials = _ownMaterials;

    public void SetAllMaterials(Material material) =>
        renderer.SharedMaterials = renderer.SharedMaterials.Select(_ => material).ToArray();

    /// <summary>Gives the renderer copies of its materials that can fade. A second time it keeps those and fades them from where they are.</summary>
    public void BeginFade()
    {
        if (_fadeCopies.Count == 0)
        {
            foreach (var source in renderer.SharedMaterials)
            {
                if (source is not null)
                    _fadeCopies.Add(new FadeCopy(source, source.Copy(source.Name + " (Character Fade)")));
            }

            SwapMaterials(copy => copy.Source, copy => copy.Material);
        }

        foreach (var copy in _fadeCopies)
        {
            copy.Material.RenderQueue = Material.TransparentQueue;
            copy.Material.SetInt(RenderingMode, TransparentMode);
            copy.Start = copy.Material.Color;
        }
    }

    /// <param name="left">The share of its first alpha that is left, 1 to 0.</param>
    public void Fade(float left)
    {
        foreach (var copy in _fadeCopies)
            copy.Material.Color = copy.Start.Faded(left);
    }

    public void EndFade()
    {
        if (_fadeCopies.Count == 0)
            return;
        if (renderer.Exists())
            SwapMaterials(copy => copy.Material, copy => copy.Source);
        foreach (var copy in _fadeCopies)
            copy.Material.Destroy();
        _fadeCopies.Clear();
    }

    private void SwapMaterials(Func<FadeCopy, Material> from, Func<FadeCopy, Material> to) =>
        renderer.SharedMaterials = renderer.SharedMaterials
            .Select(material => _fadeCopies.Find(copy => from(copy) == material) is { } found ? to(found) : material)
            .ToArray();

    /// <summary>The first material with a base colour, else the last one.</summary>
    private Material? FindFlashing()
    {
        Material? last = null;
        var materials = renderer.SharedMaterials;
        for (var i = 0; i < materials.Count && last?.Has(MaterialProperty.BaseColor) != true; i++)
            last = materials[i] ?? last;
        return last;
    }

    private sealed record FadeCopy(Material Source, Material Material)
    {
        public Color Start { get; set; }
    }
}
