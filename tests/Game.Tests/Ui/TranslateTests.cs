/*
 * Checks which text a term shows: that of the current language, else the English one, else the
 * term itself. A term that is missing altogether is also logged as an error, which the next
 * game.Step throws.
 */
using System.Globalization;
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
        Assert.Contains("AreaName_Nowhere", Assert.Throws<LoggedErrorException>(() => game.Step()).Message); // so tests find typos
    }

    /// <summary>
    /// Both Chinese cultures lead to the same texts, and Portuguese, which has none, to English.
    /// </summary>
    [Theory]
    [InlineData("zh-TW", "重試")]
    [InlineData("zh-CN", "重試")]
    [InlineData("pt-BR", "Retry")]
    public void Players_read_their_own_language_where_there_is_one(string machine, string retry)
    {
        using var game = new GameHost();
        Terms.Language = Terms.LanguageFor(CultureInfo.GetCultureInfo(machine));
        Assert.Equal(retry, Translate.T("RegionContent/Retry"));
        Assert.Equal("Mossgate", Translate.T("AreaNames/AreaName_Area0")); // English stands in
    }
}
