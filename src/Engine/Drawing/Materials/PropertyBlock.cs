/*
 * Holds at most one entry for a property, in a list searched from the front; an entry is either a
 * number or a colour. Writing goes through Set, which replaces or adds, and reading through Find.
 * A Material keeps its values in such a block, and SurfaceEffects lets a renderer's own block go
 * before the material's.
 */
using System.Runtime.InteropServices;

namespace Velmoor.Engine.Drawing.Materials;

/// <summary>Numbers and colours by property: what a material holds, or what one renderer has instead of its materials' values.</summary>
public sealed class PropertyBlock
{
    private readonly List<Entry> _entries = [];

    public bool IsEmpty => _entries.Count == 0;

    /// <summary>
    /// False for a property held as a colour, although Has finds it and GetFloat then gives that
    /// entry's unused Number, 0.
    /// </summary>
    public bool HasFloat(MaterialProperty property) => Find(property) is { IsColor: false };
    public bool HasColor(MaterialProperty property) => Find(property) is { IsColor: true };
    public bool Has(MaterialProperty property) => Find(property) is not null;

    /// <summary>0 when there is none.</summary>
    public float GetFloat(MaterialProperty property) => Find(property)?.Number ?? 0f;

    /// <summary>Black without cover when there is none.</summary>
    public Color GetColor(MaterialProperty property) => Find(property)?.Color ?? default;

    /// <summary>
    /// Also replaces a colour under the same property, since Set compares only the property.
    /// </summary>
    public void SetFloat(MaterialProperty property, float value) => Set(new Entry(property, value, default, IsColor: false));
    public void SetColor(MaterialProperty property, Color value) => Set(new Entry(property, 0f, value, IsColor: true));

    public void Remove(MaterialProperty property)
    {
        for (var i = _entries.Count - 1; i >= 0; i--)
        {
            if (_entries[i].Property == property)
                _entries.RemoveAt(i);
        }
    }

    public void Clear() => _entries.Clear();

    /// <summary>Whether it says anything else than the material. What the material does not know makes no difference.</summary>
    public bool DiffersFrom(Material material)
    {
        foreach (ref readonly var entry in CollectionsMarshal.AsSpan(_entries))
        {
            // Compared as the kind that this entry has. A Dither of 0.5 differs from a material's
            // 0, but not from a material that holds no Dither.
            var isSame = entry.IsColor ? material.GetColor(entry.Property) == entry.Color : material.GetFloat(entry.Property) == entry.Number;
            if (!isSame && material.Has(entry.Property))
                return true;
        }

        return false;
    }

    public void CopyFrom(PropertyBlock other)
    {
        _entries.Clear();
        _entries.AddRange(other._entries);
    }

    private Entry? Find(MaterialProperty property)
    {
        foreach (ref readonly var entry in CollectionsMarshal.AsSpan(_entries))
        {
            if (entry.Property == property)
                return entry;
        }

        return null;
    }

    private void Set(Entry value)
    {
        // The reference points into the list's own storage, so assigning to it changes the list.
        // Adding may move that storage, which is why it waits until the loop is over.
        foreach (ref var entry in CollectionsMarshal.AsSpan(_entries))
        {
            if (entry.Property != value.Property)
                continue;
            entry = value;
            return;
        }

        _entries.Add(value);
    }

    private readonly record struct Entry(MaterialProperty Property, float Number, Color Color, bool IsColor);
}
