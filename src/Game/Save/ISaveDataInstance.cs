namespace Velmoor.Game.Save;

/// <summary>
/// A record of the player's account: a plain class with <see cref="SavedInAttribute"/>, whose public fields are stored.
/// </summary>
public interface ISaveDataInstance
{
    /// <summary>Tells it from the other records of its kind. It is the name of the record's node, so it is not stored inside.</summary>
    string KEY { get; set; }
}
