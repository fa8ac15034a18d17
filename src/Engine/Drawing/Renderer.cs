using System.Runtime.InteropServices;
using Velmoor.Engine.Drawing.Materials;
using Velmoor.Engine.Scenes;

namespace Velmoor.Engine.Drawing;

/// <summary>
/// Something that can be seen. It only says how it looks, in a game without a window, too; whoever draws reads it once
/// a frame. Switch <see cref="Component.Enabled"/> off to hide it.
/// </summary>
public abstract class Renderer : Component
{
    [ThreadStatic] private static List<Renderer>? _inPlay;

    private Material?[] _materials = [Material.Standard];
    private PropertyBlock? _block;
    private SurfaceEffects _effects;
    private int _effectsVersion = -1;
    private int _place;

    /// <summary>Every renderer that is to be seen, in no order.</summary>
    internal static ReadOnlySpan<Renderer> InPlay => CollectionsMarshal.AsSpan(_inPlay);

    /// <summary>The materials themselves, which others may wear, too.</summary>
    public IReadOnlyList<Material?> SharedMaterials
    {
        get => _materials;
        set
        {
            _materials = [.. value];
            _effectsVersion = -1;
        }
    }

    /// <summary>Among see-through things, higher ones are drawn later.</summary>
    public int SortingOrder { get; set; }

    /// <summary>Whether this renderer has values of its own instead of its materials'.</summary>
    public bool HasPropertyBlock => _block is { IsEmpty: false };

    internal ref readonly SurfaceEffects Effects
    {
        get
        {
            var material = _materials.Length > 0 ? _materials[0] : null;
            var version = material?.Version ?? 0;
            if (version != _effectsVersion)
            {
                _effects = SurfaceEffects.Of(material, _block);
                _effectsVersion = version;
            }

            return ref _effects;
        }
    }

    /// <summary>Copies this renderer's own values into a block, which is empty when there are none.</summary>
    public void GetPropertyBlock(PropertyBlock into)
    {
        if (_block is null)
            into.Clear();
        else
            into.CopyFrom(_block);
    }

    /// <summary>Takes a copy of the values. Null or an empty block gives the materials their say again.</summary>
    public void SetPropertyBlock(PropertyBlock? values)
    {
        _effectsVersion = -1;
        if (values is null || values.IsEmpty)
            _block?.Clear(); // the next flash takes it again
        else
            (_block ??= new PropertyBlock()).CopyFrom(values);
    }

    protected override void OnActivated()
    {
        _inPlay ??= [];
        _place = _inPlay.Count;
        _inPlay.Add(this);
    }

    protected override void OnDeactivated()
    {
        var last = _inPlay![^1];
        _inPlay[_place] = last;
        last._place = _place;
        _inPlay.RemoveAt(_inPlay.Count - 1);
    }
}
