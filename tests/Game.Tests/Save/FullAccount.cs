using Velmoor.Game.DevTools;
using Velmoor.Game.Gear;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Save;
using Velmoor.Services.Database;

namespace Velmoor.Game.Tests.Save;

/// <summary>An account that has no room left, which takes 8 MB of things.</summary>
internal static class FullAccount
{
    private const int LongestText = 65_000;

    /// <summary>Leaves less room than a piece of equipment takes.</summary>
    public static void Fill(GameHost game)
    {
        for (var size = 128 * LongestText; size > 50; size /= 2)
        {
            try
            {
                var texts = Enumerable.Repeat(new string('x', Math.Min(size, LongestText)), Math.Max(1, size / LongestText));
                game.Await(Shop.Account().Child($"Junk{size}").SetValueAsync(texts.ToList()));
            }
            catch (DatabaseException refusal) when (refusal.IsTooLarge)
            {
                // half of it may fit
            }
        }
    }

    /// <summary>Gives pieces that can't be stored.</summary>
    public static void Overfill(GameHost game, string piece, int amount)
    {
        Fill(game);
        for (var i = 0; i < amount; i++)
            Wardrobe.Give(piece).Edit(piece => piece.SavedAffixes = [new AffixSave { Key = new string('k', 200) }]);
        Assert.False(game.Await(SaveHandler.FlushPendingWritesAsync()).CompletedSuccessfully);
    }
}
