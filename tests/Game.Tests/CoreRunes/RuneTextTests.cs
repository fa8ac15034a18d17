/*
 * Checks the texts that describe runes: which numbers are coloured, and how a support's value is
 * worded. A number keeps its sign, decimals, thousands separators and percent sign inside the
 * colour.
 */
using Velmoor.Game.CoreRunes.Texts;
using Velmoor.Game.Gear;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Tests.CoreRunes;

public class RuneTextTests
{
    /// <summary>
    /// In the expected texts, square brackets stand for the colour tags, which are put in before
    /// comparing. The digits in #123456 and 70% belong to tags and stay bare.
    /// </summary>
    [Theory]
    [InlineData("Deal +12.5% damage", "Deal [+12.5%] damage")]
    [InlineData("<color=#123456>7</color> of 1,000", "<color=#123456>7</color> of [1,000]")]
    [InlineData("<size=70%>Gold</size>", "<size=70%>Gold</size>")]
    public void Numbers_are_coloured_unless_they_belong_to_a_tag(string text, string expected) =>
        Assert.Equal(expected.Replace("[", $"<color={TextColors.Value}>").Replace("]", "</color>"), CoreRuneDisplayText.ColorizeNumbers(text));

    /// <summary>
    /// The flag decides between +9% and +9 for armor, but fire damage is a percentage even without
    /// it. An unknown key gives a fallback text instead of an exception.
    /// </summary>
    [Theory]
    [InlineData("CoreRuneSupport_Guardian_Armor", true, "+9% Armor.")]
    [InlineData("CoreRuneSupport_Guardian_Armor", false, "+9 Armor.")]
    [InlineData("CoreRuneSupport_Fire_FireDamage", false, "+9% Fire damage.")]
    [InlineData("CoreRuneSupport_Gone", false, "Effect details are unavailable.")]
    public void A_support_reads_as_it_is_counted(string key, bool isPercent, string expected)
    {
        using var game = new GameHost();
        var affix = new AffixSave { Key = key, rolledValue = 9, UsesPercentSupportCalculation = isPercent };
        Assert.Equal(expected, CoreRuneDisplayText.GetDescription(affix));
    }
}
