namespace Velmoor.Engine.Tests;

public sealed class ColorTests
{
    [Theory]
    [InlineData("#B43D3D", true, "#B43D3D")]
    [InlineData("#fa0", true, "#FFAA00")]
    [InlineData("#11223344", true, "#11223344")]
    [InlineData("rgb(201, 201, 201)", false, "#FFFFFF")]
    [InlineData("#12345", false, "#FFFFFF")]
    [InlineData("", false, "#FFFFFF")]
    public void Colours_are_read_as_designers_write_them(string text, bool reads, string color)
    {
        Assert.Equal(reads, Color.TryParse(text, out var read));
        Assert.Equal(color, read.ToString());
    }
}
