namespace Velmoor.Game.CampCombat.Records;

/// <summary>The player's camp in one season, as the player's record remembers it.</summary>
public sealed class CampSeasonSelection
{
    public long SeasonKey;
    public string CampKey = "";

    /// <summary>Of the membership.</summary>
    public int Revision;

    /// <summary>How often the player has changed camps in that season.</summary>
    public int SwitchCount;
}
