namespace Velmoor.Game.Save;

/// <summary>A record of the player's account.</summary>
public interface ISaveDataInstance
{
    /// <summary>Tells it from the other records of its kind.</summary>
    string KEY { get; set; }
}
