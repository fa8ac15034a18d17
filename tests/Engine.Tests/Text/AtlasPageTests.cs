using Velmoor.Engine.Sprites;

namespace Velmoor.Engine.Tests.Text;

public class AtlasPageTests
{
    [Fact]
    public void Pictures_lie_apart_and_leave_little_room_between_them()
    {
        var sizes = new Random(1);
        using var page = new AtlasPage();
        var pictures = new List<Rect>();
        while (page.TryAdd(sizes.Next(4, 60), sizes.Next(4, 60), static _ => { }, out var made))
            pictures.Add(new Rect(made.X, made.Y, made.Width + 1f, made.Height + 1f)); // with an empty pixel behind it

        Assert.DoesNotContain(pictures.Index(), one => pictures.Take(one.Index).Any(other => !other.Overlap(one.Item).IsEmpty));
        Assert.True(pictures.Sum(static picture => picture.Width * picture.Height) > 0.7f * AtlasPage.Side * AtlasPage.Side);
    }
}
