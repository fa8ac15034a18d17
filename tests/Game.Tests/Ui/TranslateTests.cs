using Velmoor.Game.Ui;

namespace Velmoor.Game.Tests.Ui;

public class TranslateTests
{
    [Fact]
    public void A_term_shows_its_text_or_itself()
    {
        using var game = new GameHost();
        Terms.Language = "xx"; // nobody has translated anything into it

        Assert.Equal("Mossgate", Translate.T("AreaNames/AreaName_Area0"));
        Assert.Equal("AreaNames/AreaName_Nowhere", Translate.T("AreaNames/AreaName_Nowhere", 5));
    }
}
