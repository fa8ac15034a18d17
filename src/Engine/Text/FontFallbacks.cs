using System.Collections.ObjectModel;

namespace Velmoor.Engine.Text;

/// <summary>
/// Where a character comes from that a text's font lacks: first from the fonts listed for that font, then from those
/// listed for all, at last from any font of the player's machine.
/// </summary>
public static class FontFallbacks
{
    [ThreadStatic] private static Dictionary<Font, Collection<Font>>? _byFont;
    [ThreadStatic] private static Collection<Font>? _global;

    public static IList<Font> Global => _global ??= new FallbackList();

    public static IList<Font> Of(Font font)
    {
        _byFont ??= [];
        if (!_byFont.TryGetValue(font, out var list))
            _byFont[font] = list = new FallbackList();
        return list;
    }

    internal static FontFace FaceFor(int character, Font font, int weight, bool italic)
    {
        var own = font.Face(weight, italic);
        if (own.Has(character))
            return own;

        if (_byFont is not null && _byFont.TryGetValue(font, out var list) && Find(list) is { } listed)
            return listed;
        if (_global is not null && Find(_global) is { } common)
            return common;
        return SystemFonts.WithCharacter(character)?.Face(weight, italic) ?? own; // at worst its empty box

        FontFace? Find(Collection<Font> fonts)
        {
            foreach (var candidate in fonts)
            {
                var face = candidate.Face(weight, italic);
                if (face.Has(character))
                    return face;
            }
            return null;
        }
    }

    /// <summary>Texts that were laid out before a change would keep their old letters.</summary>
    private sealed class FallbackList : Collection<Font>
    {
        protected override void InsertItem(int index, Font item)
        {
            base.InsertItem(index, item);
            TextLayout.ForgetAll();
        }

        protected override void SetItem(int index, Font item)
        {
            base.SetItem(index, item);
            TextLayout.ForgetAll();
        }

        protected override void RemoveItem(int index)
        {
            base.RemoveItem(index);
            TextLayout.ForgetAll();
        }

        protected override void ClearItems()
        {
            base.ClearItems();
            TextLayout.ForgetAll();
        }
    }
}
