using SkiaSharp;
using Svg.Skia;
using Velmoor.Engine.Assets;

namespace Velmoor.Engine.Tests.Text;

public sealed class IconTests
{
    [Fact]
    public void Every_icon_can_be_drawn_and_stays_inside_its_box()
    {
        var spoilt = Content.List("icons", ".svg").Where(file => !FitsItsBox(Content.Text(file)!));

        Assert.Empty(spoilt);
    }

    private static bool FitsItsBox(string svg)
    {
        using var drawing = SKSvg.CreateFromSvg(svg);
        if (drawing.Picture is not { CullRect: { Width: 40f, Height: 40f } })
            return false;

        using var paper = new SKBitmap(60, 60);
        using var canvas = new SKCanvas(paper);
        canvas.Translate(10f, 10f);
        canvas.DrawPicture(drawing.Picture);
        var ink = paper.Pixels.Index().Where(spot => spot.Item.Alpha > 40).Select(spot => spot.Index).ToList();
        return ink.Count > 100 && ink.All(spot => spot % 60 is >= 10 and < 50 && spot / 60 is >= 10 and < 50);
    }
}
