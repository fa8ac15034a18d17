/*
 * Checks how a table cell is split at semicolons and commas: entries are trimmed, and blank ones
 * dropped.
 */
using Velmoor.Game.Data;

namespace Velmoor.Game.Tests.Data;

public class DelimitedStringParserTests
{
    /// <summary>
    /// Separators within brackets don't split. A bracket never closed holds the rest together,
    /// while a stray closing one changes nothing.
    /// </summary>
    [Theory]
    [InlineData(null, "")]
    [InlineData("  ", "")]
    [InlineData("Fire; MATK", "Fire|MATK")]
    [InlineData("Wolf(1, 2); Bat,", "Wolf(1, 2)|Bat")]
    [InlineData(";a,;b;", "a|b")]
    [InlineData("a(b;c", "a(b;c")]
    [InlineData("a);b", "a)|b")]
    public void Entries_part_outside_of_brackets(string? cell, string expected) =>
        Assert.Equal(expected, string.Join('|', DelimitedStringParser.SplitEntries(cell)));
}
