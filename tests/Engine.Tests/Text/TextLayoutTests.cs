using Velmoor.Engine.Text;

namespace Velmoor.Engine.Tests.Text;

public sealed class TextLayoutTests
{
    private static readonly TextStyle Style = new() { Size = 40f };

    [Theory]
    [InlineData("Level up", 700)]
    [InlineData("AVATAR To We Ty. 1,250 gold", 900)]
    [InlineData("Größe: Äpfel, Übung – “nein”", 500)]
    [InlineData("Офис", 700)]
    public void Latin_text_is_as_wide_as_a_full_shaper_makes_it(string text, int weight)
    {
        using var shaper = new HarfBuzzShaper();
        var shaped = new List<ShapedGlyph>();
        shaper.Shape(Font.Roboto.Face(weight), text, false, shaped);

        var width = TextLayout.Measure(text, new TextStyle { Weight = weight, Size = 56f }).X;

        Assert.Equal(shaped.Sum(glyph => glyph.Advance) * 56f, width, 1f);
    }

    [Theory]
    [InlineData("one two three", 180f, "one two |three")]
    [InlineData("one two   three", 180f, "one two   |three")] // blanks hang over the end
    [InlineData("a\n\nb", 180f, "a||b")]
    [InlineData("Donaudampfschiff", 180f, "Donauda|mpfschiff")] // a word too long for any line
    [InlineData("well-known", 120f, "well-|known")]
    [InlineData("我們走吧，朋友", 170f, "我們走|吧，朋友")] // no line begins with a comma
    [InlineData("<sprite name=\"Gold\">1,250 gold", 160f, "\uFFFC1,250 |gold")]
    public void Lines_break_where_a_reader_expects_it(string text, float width, string lines)
    {
        var layout = TextLayout.Of(text, Style, width);

        Assert.Equal(lines, string.Join('|', layout.Lines.ToArray().Select(line => layout.Text.Substring(line.Start, line.Length))));
        Assert.True(layout.Size.X <= width);
    }

    [Theory]
    [InlineData("<b>a</b>&lt;b&gt; 1 < 2 <3>", "a<b> 1 < 2 <3>")]
    [InlineData("<color=#B43D3D>5</color>/<size=70%>9</size><br>x", "5/9\nx")]
    [InlineData("<color=red>no colour we know</i>", "<color=red>no colour we know")]
    public void Tags_vanish_and_all_else_stays(string text, string plain) => Assert.Equal(plain, TextLayout.Of(text, Style).Text);

    [Fact]
    public void Overlapping_tags_act_on_their_own_stretch()
    {
        var layout = TextLayout.Of("<size=20>a<color=#FF0000>b</size>c</color>d", Style);

        Assert.Equal([(20f, null), (20f, Color.Hex(0xFF0000)), (40f, Color.Hex(0xFF0000)), (40f, (Color?)null)],
            layout.Glyphs.ToArray().Select(glyph => (glyph.Size, glyph.Color)));
    }

    [Fact]
    public void A_text_shrinks_until_it_fits_and_ends_in_dots_when_it_cannot()
    {
        var style = Style with { MinSize = 24f, Overflow = TextOverflow.Ellipsis };
        const string text = "A rather long name for a button";

        var roomy = TextLayout.Of(text, style, 1000f, 60f);
        var tight = TextLayout.Of(text, style, 400f, 60f);
        var hopeless = TextLayout.Of(text, style, 200f, 40f);

        Assert.Equal((40f, false), (roomy.FontSize, roomy.IsCut));
        Assert.InRange(tight.FontSize, 24f, 39f);
        Assert.False(tight.IsCut);
        Assert.True(hopeless.IsCut);
        Assert.Equal(24f, hopeless.FontSize);
        Assert.InRange(hopeless.Size.X, 100f, 200f);
        Assert.False(hopeless.Characters[^1].IsVisible);
    }

    [Theory]
    [InlineData("abc אבג 12 דה!", false, "abc הד 12 גבא!")]
    [InlineData("אבג abc (12%) ד", false, "ד abc (12%) גבא")]
    [InlineData("1٬215٫5K", false, "1٬215٫5K")]
    [InlineData("abc: 5", true, "abc: 5")]
    [InlineData("abc!", true, "!abc")]
    public void Words_from_right_to_left_stand_in_their_order(string text, bool isRight, string fromLeft)
    {
        var layout = TextLayout.Of(text, Style with { RightToLeft = isRight ? true : null });

        var order = Enumerable.Range(0, text.Length).OrderBy(i => layout.Characters[i].Left).Select(i => text[i]);
        Assert.Equal(fromLeft, string.Concat(order));
    }

    [Fact]
    public void A_caret_goes_where_it_is_tapped()
    {
        const string text = "ab cd\nאב\n";
        var layout = TextLayout.Of(text, Style, 300f);

        for (var i = 0; i <= text.Length; i++)
        {
            var caret = layout.CaretAt(i);
            Assert.Equal(i, layout.IndexAt(caret.Corner + new Vector2(0.1f, 1f)));
        }
        Assert.Equal(300f, layout.CaretAt(6).X); // a paragraph from right to left begins at the right
        Assert.Equal(3, layout.Lines.Length);
    }

    [Fact]
    public void A_missing_letter_comes_from_a_font_of_the_machine()
    {
        var glyphs = TextLayout.Of("a中", Style).Glyphs;

        Assert.Equal("Roboto", glyphs[0].Face!.Family);
        Assert.True(glyphs[1].Face!.Has('中'));
    }

    [Fact]
    public void An_emoji_that_no_font_can_draw_leaves_no_box() => // few machines have an outline of so new a one
        Assert.Equal(TextLayout.Measure("Mira", Style), TextLayout.Measure("Mira\U0001FAE8", Style));

    [Fact]
    public void French_thousands_need_no_other_font() =>
        Assert.All(TextLayout.Of("1\u202F215", Style).Glyphs.ToArray(), glyph => Assert.True(glyph is { Glyph: > 0, Face.Family: "Roboto" }));
}
