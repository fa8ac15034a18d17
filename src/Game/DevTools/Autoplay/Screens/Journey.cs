/*
 * Opens the map from the HUD and taps through the difficulty, the act and the area's icon, the act
 * being looked up from the area key.
 */
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Levels.Views;
using Velmoor.Game.Levels.WorldMap;

namespace Velmoor.Game.DevTools.Autoplay.Screens;

/// <summary>The test player's way by the map to a waystone, in any difficulty.</summary>
internal sealed record Journey(string AreaKey, int Tier)
{
    public async Task MakeAsync(Hands hands)
    {
        var act = AreaData.Find(AreaKey)!.Act;
        // Each tap needs what the one before brought up, so the first failure ends the trip, and
        // the result is dropped.
        _ = await hands.OpenAsync("Bar/Map")
            && await hands.TapAsync($"Tiers/{(ChapterDifficulty)Tier}")
            && await hands.TapAsync(() => Scene.InPlay<ActButton>().FirstOrDefault(tab => tab.Act == act)?.Object)
            && await hands.TapAsync(() => Scene.InPlay<AreaSelectButton>().LastOrDefault(icon => icon.SourceKey == AreaKey)?.Object);
    }
}
