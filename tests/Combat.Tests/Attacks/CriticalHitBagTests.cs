/*
 * Draws three rounds from one bag and expects the exact number of criticals in each, so a bag that
 * has run out must start again with the same share: 30 % gives 3 in 10.
 */
using QV.Attacks;

namespace QV.Tests.Attacks;

public class CriticalHitBagTests
{
    [Theory]
    [InlineData(25f, 4, 1)]
    [InlineData(30f, 10, 3)]
    [InlineData(33.3f, 1000, 333)]
    [InlineData(0.25f, 500, 1)] // rounds to the even 0.2 %
    [InlineData(0.04f, 100, 0)]
    [InlineData(150f, 100, 100)]
    public void A_bag_gives_exactly_the_chance(float chance, int draws, int criticals)
    {
        using var game = new GameHost();
        var bag = new CriticalHitBag();
        for (var round = 0; round < 3; round++)
            Assert.Equal(criticals, Enumerable.Range(0, draws).Count(_ => bag.Draw(chance)));
    }
}
