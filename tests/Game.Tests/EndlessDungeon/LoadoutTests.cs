using Velmoor.Game.DevTools;
using Velmoor.Game.EndlessDungeon.Loadouts;

namespace Velmoor.Game.Tests.EndlessDungeon;

public class LoadoutTests
{
    [Theory]
    [InlineData("Aldren", "BreadKnife")]
    [InlineData("Ysolde", "Clothesline")]
    public void Whoever_strikes_or_shoots_twice_as_fast_is_worth_twice_as_much_on_the_boards(string key, string weapon)
    {
        using var game = new GameHost();
        Arena.Open();
        var hero = Arena.AddHero(key, isUnlocked: true);
        Wardrobe.Wear(weapon);
        var before = LeaderboardLoadoutSnapshot.CaptureCurrent()!.CombatSnapshot!;

        hero.GetStat("AttackSpeed").SetBaseValue(100f);

        var now = LeaderboardLoadoutSnapshot.CaptureCurrent()!.CombatSnapshot!;
        Assert.Equal(2f, now.EstimatedDps / before.EstimatedDps, tolerance: 0.001f);
    }
}
