/*
 * Loads the game's tables together: nothing may throw, and the callback must run 26 times.
 */
using Velmoor.Game.Data;

namespace Velmoor.Game.Tests.Data;

public class ShippedTablesTests
{
    [Fact]
    public void All_tables_load_and_fit_each_other()
    {
        using var game = new GameHost();
        var steps = 0;
        new GameDataManager().LoadAll(() => steps++);
        Assert.Equal(26, steps);
    }
}
