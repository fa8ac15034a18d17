using Velmoor.Engine.Assets;

namespace Velmoor.Game.DevTools.WaysIn;

/// <summary>What a usual player has from one main mission on: a row of <c>content/settings/Purse.json</c>.</summary>
/// <param name="Weapon">Its tier and its level.</param>
/// <param name="Pieces">Tier and level of all else that is worn.</param>
/// <param name="Skills">Their levels, by rarity.</param>
/// <param name="Ranks">The levels of the stat upgrades, by their ID.</param>
internal sealed record Purse(int FromMission, int FoeLevel, int HeroLevel, int[] Weapon, int[] Pieces, int[] Skills, int[] Ranks)
{
    public static Purse At(int missionID) => Assets.Load<Purse[]>(nameof(Purse))!.Last(row => row.FromMission <= missionID);
}
